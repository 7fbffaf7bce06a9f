namespace Rimvale.Game;

/// <summary>What lies above what in the interface. Everything else has the order 0, and in the same order what came later lies above.</summary>
public static class CanvasOrder
{
    public const int PlayButton = 3;

    /// <summary>The steps between Play and the match, for which the menu makes room.</summary>
    public const int PlaySteps = 4;

    /// <summary>The details of a card or box while a lesson speaks of them.</summary>
    public const int LessonDetails = 5;

    /// <summary>Popups, and controls that a lesson lifts out of its dimming.</summary>
    public const int Popups = 10;

    /// <summary>What holds all touches back but those on alerts, which must always be answered.</summary>
    public const int HeldTouches = 11;

    public const int Alerts = 12;
}
