using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>Counters of win streaks, rewarded videos, tickets and the league. Times are seconds since 1970, as text.</summary>
[SessionPart("getSpecialStats")]
public sealed record SpecialStats : WinStreakProgress
{
    public int streak_win_count { get; set; }

    /// <summary>The rewarded videos that are left for the day that began at <see cref="video_reward_start_time"/>.</summary>
    public int available_video_ads { get; set; }
    public string video_reward_start_time { get; set; } = "";

    /// <summary>
    /// Whether the player has watched a video that hasn't paid for anything yet. The video pays for the next thing that can cost one, such
    /// as the entry to a match.
    /// </summary>
    public bool has_unused_video { get; set; }

    public int challenge_tickets { get; set; }
    public string leagueId { get; set; } = "";

    /// <summary>The player's average points per match second in recent matches, or 0 if it isn't known.</summary>
    public float avgBallPerSec { get; set; } = 0.11f;

    /// <summary>How many boxes the player has won from each reward cycle.</summary>
    public List<RewardCycleDetails> cycles { get; set; } = [];

    /// <summary>The same as <see cref="cycles"/>, as JSON text. Older versions of the game request it in this form.</summary>
    [JsonIgnore]
    public string cycle_details => JsonSerializer.Serialize(cycles);

    /// <summary>Whether the reward for linking a social account was claimed.</summary>
    public bool fb_login_reward { get; set; }
}
