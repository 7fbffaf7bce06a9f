namespace Rimvale.Game;

/// <summary>The analytics data of an opened box.</summary>
public sealed record BoxDataForAnalyticsModel
{
    public string box_type { get; init; } = "";
    public string box_source { get; init; } = "";
    public string unlock_time { get; init; } = "";
    public string unlock_time_left { get; init; } = "";
    public string unlock_cost { get; init; } = "";
    public string slot { get; init; } = "";
    public string num_empty_slots { get; init; } = "";

    /// <summary>Gems.</summary>
    public string hard_currency_received { get; init; } = "";

    /// <summary>Coins.</summary>
    public string soft_currency_received { get; init; } = "";

    public int challenge_points_spent { get; init; }

    /// <summary>The ids of the cards, joined by ",".</summary>
    public string cardsReceived { get; init; } = "";

    /// <summary>The ids of the balls, joined by ",".</summary>
    public string ballsReceived { get; init; } = "";
}
