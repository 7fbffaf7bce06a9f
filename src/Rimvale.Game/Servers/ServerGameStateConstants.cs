namespace Rimvale.Game;

/// <summary>The names of the parts that the game-state server sends back, spelt as it spells them.</summary>
public static class ServerGameStateConstants
{
    public const string UNIQUE_AD_ID = "uniqueAdId";
    public const string LEADERBOARD_INFO = "leaderboardInfo";
    public const string VALIDATION_RESULT = "validationResult";
    public const string VERSION = "version";
    public const string REWARD_DETAILS = "rewardDetails";
    public const string START_TIME = "startTime";
    public const string MATCH_ID = "matchId";
    public const string AVG_BALL_PER_SEC = "avgBallPerSec";
    public const string MAIN_WIN_STREAK_PROGRESS = "mainWinStreakProgress";
    public const string MAIN_WIN_STREAK_START_TIME = "mainWinStreakStartTime";
    public const string IS_CARRY_FORWARD_WIN_STREAK = "isCarryForwardWinStreak";
    public const string PVP_MATCH_MAKING = "pvpMatchMaking";
    public const string STATUS = "status";
    public const string COST = "cost";
    public const string FRIENDS_PROFILE = "fbFriendsProfile";
}
