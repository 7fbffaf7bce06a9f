namespace Rimvale.Game;

/// <summary>The names of the parts that the game-state server sends back, spelt as it spells them.</summary>
public static class ServerGameStateConstants
{
    public const string UNIQUE_AD_ID = "uniqueAdId";
    public const string LEADERBOARD_INFO = "leaderboardInfo";
    public const string VALIDATION_RESULT = "validationResult";
    public const string REWARD_DETAILS = "rewardDetails";
    public const string PVP_MATCH_MAKING = "pvpMatchMaking";
    public const string STATUS = "status";
}
