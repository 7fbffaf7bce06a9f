namespace Rimvale.Match;

public enum PVPType { None, Live, Bot }

/// <summary>The session with another player, which outlives the match's scene.</summary>
public abstract class PlayerVsPlayer : Component
{
    public PVPType type { get; set; }

    /// <summary>Whether the opponent is ready to play.</summary>
    public abstract bool CanPlayGame();

    /// <summary>The match is there, and the opponent may know that this side is ready.</summary>
    public abstract void OnGameLoad();

    public abstract void handleGameOver(bool won);
}

/// <summary>The match that is played with another player.</summary>
public abstract class MultiplayerMatch
{
    public List<MultiplayerCardData>? enemyCards { get; set; }

    public abstract void GameSceneDidLoad();

    public abstract void GameDidBegin();
}
