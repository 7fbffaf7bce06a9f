namespace Rimvale.Game;

/// <summary>Tells the panels that one of them closes.</summary>
public sealed class BackButtonCallBacks
{
    /// <summary>Called with the name of the panel from which the other one had been opened.</summary>
    public Signal<Action<string>> OnBack { get; } = new();

    /// <summary>
    /// Called with the name of the panel, and of the one from which it had been opened. Others may still want to go back to it.
    /// </summary>
    internal Signal<Action<string, string>> OnGone { get; } = new();
}
