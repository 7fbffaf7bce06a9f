namespace Rimvale.Game;

/// <summary>What the game asks of the player's lessons.</summary>
public sealed record TutorialInfo : TutorialProgress
{
    /// <summary>Whether a lesson is finished; for <see cref="TutorialType.ALL"/>, whether a new player's first steps are.</summary>
    public bool IsFinished(TutorialType tutorial) => tutorial switch
    {
        TutorialType.SLINGSHOT => sling_shot,
        TutorialType.SCORING_TIMER => scoring,
        TutorialType.FIRST_OPPONENT => first_opponent,
        TutorialType.POWER_CARD => power_card,
        TutorialType.POST_MATCH => post_match,
        TutorialType.OPEN_SHOE_BOX => open_shoe_box,
        TutorialType.CARD_UPGRADE => card_upgrade,
        TutorialType.BOT_GAME => bot_game_one,
        TutorialType.OPEN_ROOKIE_BOX => open_rookie_box,
        TutorialType.FIRST_PVP => first_pvp,
        TutorialType.WIN_STREAK => win_streak,
        TutorialType.WEEKLY_LEAGUES => weekly_leagues,
        TutorialType.QUESTS => quests,
        TutorialType.PROFILE_NAME => profile_name,
        TutorialType.SECOND_OPPONENT => second_opponent,
        TutorialType.ALL => sling_shot && first_opponent && open_shoe_box && bot_game_one && power_card,
        _ => false,
    };
}
