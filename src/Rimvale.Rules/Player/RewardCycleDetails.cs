namespace Rimvale.Rules;

/// <summary>The number of boxes that the player has won from a reward cycle.</summary>
public sealed record RewardCycleDetails
{
    /// <summary>The number of the reward cycle, as text.</summary>
    public string cycle_id { get; set; } = "";

    public int win_count { get; set; }
}
