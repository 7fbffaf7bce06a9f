namespace Rimvale.Game;

/// <summary>Who the player is, what they have and how they play.</summary>
public sealed record UserProfile
{
    public string device_name { get; set; } = "";

    /// <summary>The name from the platform's sign-in.</summary>
    public string social_name { get; set; } = "";

    /// <summary>The name that the game shows.</summary>
    public string name { get; set; } = "";

    public string facebook_id { get; set; } = "";
    public HUDInfo scores { get; set; } = new();
    public Stats stats { get; set; } = new();
    public string profile_pic { get; set; } = "";
    public string app_version { get; set; } = "";
    public string country_name { get; set; } = "";
    public bool music { get; set; } = true;
    public bool sounds { get; set; } = true;
    public bool push_notification { get; set; }
    public bool haptic { get; set; } = true;
    public int selected_deck { get; set; }

    /// <summary>The place of the player's colour among the profile colours.</summary>
    public int profile_pic_colour { get; set; }

    public bool PVPEventStarted { get; set; }
    public List<PVPEventRewardClaimed> PVPEventRewardClaimed { get; set; } = [];
    public List<ChallengeSessionInfo> challenges { get; set; } = [];
}

/// <summary>The player's currencies.</summary>
public sealed record HUDInfo
{
    /// <summary>The gems.</summary>
    public long cash { get; set; }

    public long coins { get; set; }
    public long level_number { get; set; }
    public long trophies { get; set; }
}

/// <summary>The matches of the player's life, and the ball chosen for the next one.</summary>
public sealed record Stats
{
    public long matches_won { get; set; }
    public long matches_lost { get; set; }
    public long matches_drawn { get; set; }
    public long total_game_points { get; set; }
    public long best_game_points { get; set; }
    public int continuous_games_won { get; set; }
    public int continuous_games_lost { get; set; }
    public long games_won_with_out_booster_cards { get; set; }
    public long total_booster_cards_used { get; set; }
    public long total_events_won { get; set; }
    public long total_event_lost { get; set; }

    // The shots from the three zones, thrown and made.
    public long pt1_total_goals { get; set; }
    public long pt2_total_goals { get; set; }
    public long pt3_total_goals { get; set; }
    public long pt1_success_goals { get; set; }
    public long pt2_success_goals { get; set; }
    public long pt3_success_goals { get; set; }

    public long actual_streak { get; set; }
    public string selected_ball_id { get; set; } = "";
}
