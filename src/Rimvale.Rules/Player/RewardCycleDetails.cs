namespace Rimvale.Rules;

/// <summary>How many boxes a cycle has given the player.</summary>
public sealed record RewardCycleDetails
{
    /// <summary>The cycle's number.</summary>
    public string cycle_id { get; set; } = "";

    public int win_count { get; set; }
}
