namespace Rimvale.Rules;

/// <summary>The tutorial lessons that the player has finished, and how often they failed the lessons that are matches.</summary>
[SessionPart("getTutorialInfo")]
public sealed record TutorialProgress
{
    const int FailuresBeforeGoingBack = 2;

    public bool sling_shot { get; set; }

    /// <summary>
    /// The practice match without an opponent. It counts as finished unless the player fails twice against the first opponent.
    /// </summary>
    public bool scoring { get; set; } = true;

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

    /// <summary>The progress of a player who has finished every lesson.</summary>
    public static TutorialProgress All => new()
    {
        sling_shot = true, first_opponent = true, power_card = true, card_upgrade = true, win_streak = true,
        weekly_leagues = true, quests = true,
        profile_name = true, post_match = true, open_shoe_box = true, open_rookie_box = true, bot_game_one = true,
        bot_game_two = true, first_pvp = true,
        events = true, second_opponent = true,
    };

    /// <summary>Whether a lesson is finished. <see cref="TutorialType.ALL"/> stands for all of a new player's first lessons.</summary>
    public bool IsFinished(TutorialType lesson) => lesson switch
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

    /// <summary>Whether a lesson can still begin. Some lessons come long after the first ones.</summary>
    public bool HasLessonsLeft() => !IsFinished(TutorialType.ALL) || !first_pvp || !quests || !weekly_leagues;

    /// <summary>Marks a lesson as finished, together with the earlier lessons that lead to it.</summary>
    public void Finish(TutorialType lesson)
    {
        switch (lesson)
        {
            case TutorialType.SLINGSHOT: sling_shot = true; break;
            case TutorialType.SCORING_TIMER: sling_shot = scoring = true; break;
            case TutorialType.FIRST_OPPONENT: sling_shot = scoring = first_opponent = true; break;
            case TutorialType.POST_MATCH: sling_shot = first_opponent = post_match = true; break;
            case TutorialType.OPEN_SHOE_BOX: sling_shot = first_opponent = post_match = open_shoe_box = true; break;
            case TutorialType.BOT_GAME: sling_shot = first_opponent = post_match = open_shoe_box = bot_game_one = true; break;
            case TutorialType.POWER_CARD:
                sling_shot = first_opponent = second_opponent = open_shoe_box = bot_game_one = power_card = true;
                break;
            case TutorialType.FIRST_PVP: first_pvp = true; break;
            case TutorialType.WEEKLY_LEAGUES: weekly_leagues = true; break;
            case TutorialType.QUESTS: quests = true; break;
        }
    }

    /// <summary>Counts a failed attempt at a lesson that is a match.</summary>
    /// <returns>The lesson that follows: the same lesson again or, after two failures, the previous lesson.</returns>
    public TutorialType Fail(TutorialType lesson)
    {
        switch (lesson)
        {
            case TutorialType.SCORING_TIMER when ++scoring_timer_fails == FailuresBeforeGoingBack:
                (scoring_timer_fails, sling_shot) = (0, false);
                return TutorialType.SLINGSHOT;
            case TutorialType.FIRST_OPPONENT when ++first_opponent_fails == FailuresBeforeGoingBack:
                (first_opponent_fails, scoring) = (0, false);
                return TutorialType.SCORING_TIMER;
            case TutorialType.POWER_CARD when ++power_card_fails == FailuresBeforeGoingBack:
                (power_card_fails, first_opponent) = (0, false);
                return TutorialType.FIRST_OPPONENT;
            default: return lesson;
        }
    }
}
