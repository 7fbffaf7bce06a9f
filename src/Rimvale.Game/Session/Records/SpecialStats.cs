namespace Rimvale.Game;

/// <summary>Counters of win streaks, rewarded videos, tickets and the league.</summary>
public sealed record SpecialStats : WinStreakProgress
{
    public int main_win_streak_revive_count { get; set; }
    public int available_video_ads { get; set; }
    public int challenge_tickets { get; set; }

    /// <summary>The reward cycles as they travel: a list in JSON, as text.</summary>
    public string cycle_details { get; set; } = "";

    /// <summary>What the player has lately scored in a second.</summary>
    public float avgBallPerSec { get; set; } = 0.11f;

    public int streak_win_count { get; set; }
    public string video_reward_start_time { get; set; } = "";
    public string leagueId { get; set; } = "";
    public bool fb_login_reward { get; set; }
    public List<RewardCycleDetails> cycleDetails { get; set; } = [];
}
