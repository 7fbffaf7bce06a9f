namespace Rimvale.Rules;

/// <summary>The lessons of the tutorial.</summary>
public enum TutorialType
{
    NONE = -1,
    SLINGSHOT, SCORING_TIMER, FIRST_OPPONENT, POWER_CARD, POST_MATCH, OPEN_SHOE_BOX, CARD_UPGRADE, BOT_GAME, BOT_GAME_ONE_REWARD, BOT_GAME2,
    OPEN_ROOKIE_BOX, FIRST_PVP, EVENTS, WIN_STREAK, WEEKLY_LEAGUES, QUESTS, PROFILE_NAME, BOX_SPEEDUP, SECOND_OPPONENT, POWERCARDREWARDS,
    POST_POWER_CARD, POST_FTUE_BOT,

    /// <summary>All of a new player's first lessons together.</summary>
    ALL,
}
