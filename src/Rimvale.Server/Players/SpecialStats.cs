namespace Rimvale.Server;

/// <summary>Counters of win streaks, rewarded videos, tickets and the league. Times are seconds since 1970, as text.</summary>
sealed record SpecialStats
{
    public int main_win_streak_progress { get; set; }
    public int main_win_streak_claim_index { get; set; }
    public int main_win_streak_revive_count { get; set; }
    public string main_win_streak_start_time { get; set; } = "";
    public bool main_win_streak_day_reward { get; set; }

    /// <summary>The seconds that a streak may take.</summary>
    public string winStreakDuration { get; set; } = "86400";
    public bool is_cf_ws { get; set; }
    public int streak_win_count { get; set; }

    /// <summary>The rewarded videos that are left for the day that began then.</summary>
    public int available_video_ads { get; set; }
    public string video_reward_start_time { get; set; } = "";

    public int challenge_tickets { get; set; }
    public string leagueId { get; set; } = "";

    /// <summary>The points that the player makes in a second.</summary>
    public float avgBallPerSec { get; set; } = 0.11f;

    /// <summary>The wins in each cycle of boxes, as JSON.</summary>
    public string cycle_details { get; set; } = """[{"cycle_id":"","win_count":0}]""";

    /// <summary>The reward for linking the account was claimed.</summary>
    public bool fb_login_reward { get; set; }
}
