namespace Rimvale.Match;

/// <summary>Opens the view on the court.</summary>
public abstract class EntranceAnimation : Component
{
    public abstract void Play(Action then);
}
