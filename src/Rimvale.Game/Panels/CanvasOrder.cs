namespace Rimvale.Game;

/// <summary>
/// The order of the interface's layers: a higher one covers a lower one. The menu's own screens have order 0. Within one order, what was
/// added later is on top.
/// </summary>
public static class CanvasOrder
{
    /// <summary>The layer for the screens between the Play button and the match. The menu hides its controls while one is open.</summary>
    public const int PlaySteps = 4;

    public const int Popups = 10;

    /// <summary>The layer for notices from friends. The player can answer these even while a popup is open.</summary>
    public const int Notices = 11;

    /// <summary>The layer that darkens everything but the control at which a lesson points.</summary>
    public const int Lessons = 12;

    /// <summary>The layer that blocks all touches, except on alerts: the player must always be able to answer those.</summary>
    public const int HeldTouches = 13;

    public const int Alerts = 14;
}
