namespace Rimvale.Rules;

/// <summary>One run of a challenge that is open to the player.</summary>
public sealed record ActiveEventInfo
{
    public long start_time { get; set; }
    public long end_time { get; set; }
    public int challenge_id { get; set; }
    public string unique_id { get; set; } = "";
}

/// <summary>A deal of the day that the player has claimed or bought.</summary>
public sealed record DailyRewardsSessionItem
{
    public string entity_id { get; set; } = "";
    public string category_id { get; set; } = "";
    public int purchase_count { get; set; }
    public bool is_claimed { get; set; }
}

/// <summary>The player's deals of the day.</summary>
[SessionPart("getDailyRewards")]
public sealed record DailyRewardsModel(List<DailyRewardsSessionItem> dailyrewards);

/// <summary>An offer of the store that the player has bought.</summary>
public sealed record BoughtOffer(string entity_id);

[SessionPart("getOfferData")]
public sealed record OffersInfo(List<BoughtOffer> offer);

[SessionPart("getEventsInfo")]
public sealed record EventsInfo(List<ActiveEventInfo> events);
