namespace Rimvale.Game;

/// <summary>The events that notify all panels when one of them closes.</summary>
public sealed class BackButtonCallBacks
{
    /// <summary>
    /// Raised with the name of the panel or menu page from which the closed panel had been opened, or "" if there was none.
    /// </summary>
    public Signal<Action<string>> OnBack { get; } = new();

    /// <summary>
    /// Raised with the names of the closed panel and of its origin, the panel or menu page from which it had been opened. Panels that were
    /// opened from the closed panel lead back to that origin from now on.
    /// </summary>
    internal Signal<Action<string, string>> OnGone { get; } = new();
}
