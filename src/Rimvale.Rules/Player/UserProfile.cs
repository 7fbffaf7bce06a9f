namespace Rimvale.Rules;

/// <summary>Who the player is, how they like to play, and what they have and did.</summary>
[SessionPart("getUserProfile")]
public sealed record UserProfile
{
    /// <summary>The name that the game shows.</summary>
    public string name { get; set; } = "";

    /// <summary>The name from the platform's sign-in.</summary>
    public string social_name { get; set; } = "";

    /// <summary>The id at the social network to which the account is linked; empty without one.</summary>
    public string facebook_id { get; set; } = "";

    public string profile_pic { get; set; } = "";

    /// <summary>The place of the player's colour among the ten profile colours.</summary>
    public int profile_pic_colour { get; set; }

    public string country_name { get; set; } = "";
    public string device_name { get; set; } = "";
    public string device_model { get; set; } = "";
    public string os_version { get; set; } = "";
    public string app_version { get; set; } = "";
    public bool music { get; set; } = true;
    public bool sounds { get; set; } = true;
    public bool haptic { get; set; } = true;
    public bool push_notification { get; set; }
    public int selected_deck { get; set; }
    public HUDInfo scores { get; set; } = new();
    public Stats stats { get; set; } = new();
    public List<ChallengeSessionInfo> challenges { get; set; } = [];
    public bool PVPEventStarted { get; set; }
    public List<PVPEventRewardClaimed> PVPEventRewardClaimed { get; set; } = [];
}
