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
