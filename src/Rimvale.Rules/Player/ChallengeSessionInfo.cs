using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>How far the player is in one run of a challenge.</summary>
public sealed record ChallengeSessionInfo
{
    public int points { get; set; }
    public int challenge_id { get; set; }
    public int free_tickets { get; set; }

    /// <summary>The places of the milestones whose reward was claimed, joined by ",".</summary>
    public string reward_progress { get; set; } = "";

    public long start_time { get; set; }
    public long end_time { get; set; }
    public string unique_id { get; set; } = "";

    [JsonIgnore]
    public IEnumerable<int> MilestoneIndexes => reward_progress.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse);
}

/// <summary>Whether one of the rewards of an event against other players was claimed.</summary>
public sealed record PVPEventRewardClaimed
{
    public int RewardIndex { get; set; }
    public bool claimed { get; set; }
}
