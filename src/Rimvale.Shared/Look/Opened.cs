namespace Rimvale.Shared;

/// <summary>Lets the errand that opened a screen or a panel last until that is closed.</summary>
sealed class Opened : Component, IPending
{
    public bool IsDone => !IsLive;

    protected override void OnSwitchedOn() => Host.Errand?.Await(this);
}
