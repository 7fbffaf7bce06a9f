namespace Rimvale.Rules;

/// <summary>The lessons that the player has finished, and how often those in a match failed.</summary>
public record TutorialProgress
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
}
