namespace Rimvale.Shared;

/// <summary>Keeps the button that opened a screen or a panel busy until that closes, which is when it stops taking touches.</summary>
public sealed class Opened : Component, IPending
{
    public bool IsDone => !IsActiveInHierarchy || IsClosing;

    bool IsClosing
    {
        get
        {
            for (var at = Object; at is not null; at = at.Parent)
                if (at.Find<Area>() is { IgnoresTouches: true })
                    return true;
            return false;
        }
    }

    protected override void OnSwitchedOn() => Host.CurrentAction?.Await(this);
}
