namespace Rimvale.Game;

/// <summary>
/// What lies above what in the interface. Everything else has the order 0, and in the same order what came later lies above.
/// </summary>
public static class CanvasOrder
{
    /// <summary>The steps between Play and the match, for which the menu makes room.</summary>
    public const int PlaySteps = 4;

    public const int Popups = 10;

    /// <summary>What friends let the player know. It can be answered in a panel, too.</summary>
    public const int Notices = 11;

    /// <summary>What darkens all but the control at which a lesson points.</summary>
    public const int Lessons = 12;

    /// <summary>What holds all touches back but those on alerts, which must always be answered.</summary>
    public const int HeldTouches = 13;

    public const int Alerts = 14;
}
