namespace Rimvale.Game;

/// <summary>Which lessons the player has finished, and how often those in a match failed.</summary>
public sealed record TutorialInfo
{
    public bool sling_shot { get; set; }
    public bool scoring { get; set; }
    public bool first_opponent { get; set; }
    public bool power_card { get; set; }
    public bool card_upgrade { get; set; }
    public bool win_streak { get; set; }
    public bool weekly_leagues { get; set; }
    public bool quests { get; set; }
    public bool profile_name { get; set; }
    public bool post_match { get; set; }
    public bool open_shoe_box { get; set; }
    public bool open_rookie_box { get; set; }
    public bool bot_game_one { get; set; }
    public bool bot_game_two { get; set; }
    public bool first_pvp { get; set; }
    public bool events { get; set; }
    public bool second_opponent { get; set; }
    public int scoring_timer_fails { get; set; }
    public int first_opponent_fails { get; set; }
    public int power_card_fails { get; set; }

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
