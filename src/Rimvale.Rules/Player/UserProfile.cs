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

    /// <summary>The IANA name of the player's time zone; empty until a game has sent it.</summary>
    [Since("1.1")]
    public string time_zone { get; set; } = "";

    public bool music { get; set; } = true;
    public bool sounds { get; set; } = true;
    public bool haptic { get; set; } = true;
    public bool push_notification { get; set; }
    public int selected_deck { get; set; }
    public HUDInfo scores { get; set; } = new();
    public Stats stats { get; set; } = new();
    public List<ChallengeSessionInfo> challenges { get; set; } = [];

    /// <summary>The player is in an event against others, and in which run of it.</summary>
    public bool PVPEventStarted { get; set; }
    public string PVPEventId { get; set; } = "";
    public List<PVPEventRewardClaimed> PVPEventRewardClaimed { get; set; } = [];

    /// <summary>Lets the player into an event against others, from its first step on.</summary>
    public void JoinEvent(RGStreak streak)
    {
        (PVPEventStarted, PVPEventId) = (true, streak.RunId);
        (stats.total_events_won, stats.total_event_lost) = (0, 0);
        PVPEventRewardClaimed =
            [.. streak.mileStones.Select(static prize => new PVPEventRewardClaimed { RewardIndex = prize.milestoneNumber })];
    }

    public bool IsIn(RGStreak streak) => PVPEventStarted && PVPEventId == streak.RunId;

    /// <summary>Whether enough matches of the event are won for a prize that the player hasn't taken yet.</summary>
    public bool CanClaim(RGStreak streak, StreakMileStone prize) => IsIn(streak) && CanClaim(prize.milestoneNumber);

    /// <summary>The same for a prize of the event that the player is in.</summary>
    /// <param name="wins">The wins that it takes.</param>
    public bool CanClaim(long wins) =>
        stats.total_events_won >= wins && PVPEventRewardClaimed.Exists(reward => reward.RewardIndex == wins && !reward.claimed);

    /// <summary>Notes that a prize of the event was taken. With the last one the event is over, and can be joined anew.</summary>
    /// <param name="wins">The wins that it takes.</param>
    public void Claim(long wins)
    {
        PVPEventRewardClaimed.Find(reward => reward.RewardIndex == wins)!.claimed = true;
        if (!PVPEventRewardClaimed.TrueForAll(static reward => reward.claimed)) return;
        (PVPEventStarted, PVPEventRewardClaimed) = (false, []);
        (stats.total_events_won, stats.total_event_lost) = (0, 0);
    }
}
