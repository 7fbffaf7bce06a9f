using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>Counters of win streaks, rewarded videos, tickets and the league. Times are seconds since 1970, as text.</summary>
[SessionPart("getSpecialStats")]
public sealed record SpecialStats : WinStreakProgress
{
    public int streak_win_count { get; set; }

    /// <summary>The rewarded videos that are left for the day that began then.</summary>
    public int available_video_ads { get; set; }
    public string video_reward_start_time { get; set; } = "";

    /// <summary>A video was watched for something that wasn't done since. The next thing of that kind needs no other one.</summary>
    public bool has_unused_video { get; set; }

    public int challenge_tickets { get; set; }
    public string leagueId { get; set; } = "";

    /// <summary>The points that the player has lately made in a match second; 0 as long as nobody knows.</summary>
    public float avgBallPerSec { get; set; } = 0.11f;

    /// <summary>The boxes that each cycle has given.</summary>
    public List<RewardCycleDetails> cycles { get; set; } = [];

    /// <summary>The same as older games ask for it.</summary>
    [JsonIgnore]
    public string cycle_details => JsonSerializer.Serialize(cycles);

    /// <summary>The reward for linking the account was claimed.</summary>
    public bool fb_login_reward { get; set; }
}
