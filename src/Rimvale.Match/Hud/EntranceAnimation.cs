namespace Rimvale.Match;

/// <summary>The animation that reveals the court when the match begins.</summary>
public abstract class EntranceAnimation : Component
{
    public abstract void Play(Action then);
}
