namespace Rimvale.Shared;

/// <summary>
/// A component of screens and panels that keeps the button that opened them busy until they close. They count as closed as soon as they
/// ignore touches.
/// </summary>
public sealed class BusyWhileOpen : Component, IPending
{
    public bool IsDone => !IsActiveInHierarchy || IsClosing;

    bool IsClosing
    {
        get
        {
            for (var at = Object; at is not null; at = at.Parent)
                if (at.Find<Area>() is { SubtreeIgnoresTouches: true })
                    return true;
            return false;
        }
    }

    protected override void OnSwitchedOn() => Host.CurrentAction?.Await(this);
}
