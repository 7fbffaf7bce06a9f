namespace Rimvale.Game;

/// <summary>What the server granted for a match, a league's end or a quest.</summary>
public sealed record MatchRewards
{
    public int coins { get; set; }
    public int gems { get; set; }

    /// <summary>The cards, each a code and a count joined by "-", joined by ",".</summary>
    public string cards { get; set; } = "";

    public string balls { get; set; } = "";
    public string box { get; set; } = "";
    public string boxType { get; set; } = "";
    public string unlockDuration { get; set; } = "";
    public string matchId { get; set; } = "";
}

/// <summary>Copies of a card that the player is given.</summary>
public sealed record CardsRewardsList(string ID, int Count);

/// <summary>Copies of a ball that the player is given.</summary>
public sealed record BallsRewardsList(string ID, int Count);
