namespace Rimvale.Rules;

/// <summary>The player's name and accounts, settings, balances and statistics.</summary>
[SessionPart("getUserProfile")]
public sealed record UserProfile
{
    /// <summary>The name that the game shows.</summary>
    public string name { get; set; } = "";

    /// <summary>The name of the player's social account.</summary>
    public string social_name { get; set; } = "";

    /// <summary>The id of the social account that the game is linked to. Empty without one.</summary>
    public string facebook_id { get; set; } = "";

    public string profile_pic { get; set; } = "";

    /// <summary>The index of the player's colour in the list of ten profile colours.</summary>
    public int profile_pic_colour { get; set; }

    /// <summary>The two-letter code of the player's country. Only the player's own game knows it.</summary>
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

    /// <summary>Whether the player is in an event against other players.</summary>
    public bool PVPEventStarted { get; set; }

    /// <summary>The id of the event run that the player has joined: its <see cref="RGStreak.RunId"/>.</summary>
    public string PVPEventId { get; set; } = "";
    public List<PVPEventRewardClaimed> PVPEventRewardClaimed { get; set; } = [];

    /// <summary>Enters the player into an event against other players, with no wins yet.</summary>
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

    /// <summary>Whether the player can claim a prize of the event that they have joined.</summary>
    /// <param name="wins">The number of wins that the prize requires.</param>
    public bool CanClaim(long wins) =>
        stats.total_events_won >= wins && PVPEventRewardClaimed.Exists(reward => reward.RewardIndex == wins && !reward.claimed);

    /// <summary>
    /// Marks a prize of the event as claimed. After the last prize, the event ends for the player, who can then join it again.
    /// </summary>
    /// <param name="wins">The number of wins that the prize requires.</param>
    public void Claim(long wins)
    {
        PVPEventRewardClaimed.Find(reward => reward.RewardIndex == wins)!.claimed = true;
        if (!PVPEventRewardClaimed.TrueForAll(static reward => reward.claimed)) return;
        (PVPEventStarted, PVPEventRewardClaimed) = (false, []);
        (stats.total_events_won, stats.total_event_lost) = (0, 0);
    }
}
