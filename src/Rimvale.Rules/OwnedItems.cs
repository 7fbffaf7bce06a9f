namespace Rimvale.Rules;

/// <summary>A card that a player owns.</summary>
public sealed record CardsSessionInfo
{
    public string card_id { get; set; } = "";

    /// <summary>The copies that upgrades have not used up.</summary>
    public int cards_count { get; set; }

    public int level { get; set; } = 1;
    public int used_count { get; set; }
}

/// <summary>A ball that a player owns.</summary>
public sealed record BallsSessionInfo
{
    public string ball_id { get; set; } = "";
    public int level { get; set; }
    public int balls_count { get; set; }
}
