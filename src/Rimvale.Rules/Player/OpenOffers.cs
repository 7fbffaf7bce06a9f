namespace Rimvale.Rules;

/// <summary>A run of a challenge that is open or announced.</summary>
public sealed record ActiveEventInfo
{
    public long start_time { get; set; }
    public long end_time { get; set; }
    public int challenge_id { get; set; }
    public string unique_id { get; set; } = "";
}

/// <summary>A deal that the store offers the player today.</summary>
public sealed record DailyRewardsSessionItem
{
    /// <summary>The item that is sold: a card such as "oc1-12", a ball such as "oc3-82", or a currency.</summary>
    public string entity_id { get; set; } = "";

    /// <summary>The row of the configured deals from which this deal was picked.</summary>
    public string category_id { get; set; } = "";

    /// <summary>How often the player has bought the deal. For a gift of a card or ball, the number of copies that they got.</summary>
    public int purchase_count { get; set; }

    public bool is_claimed { get; set; }
}

/// <summary>The deals that were last picked for the player.</summary>
[SessionPart("getDailyRewards")]
public sealed record DailyRewardsModel(List<DailyRewardsSessionItem> dailyrewards)
{
    /// <summary>The day that the deals are for, as <see cref="StoreDay"/> counts it.</summary>
    public int day { get; set; }
}

/// <summary>A store bundle that the player has bought, or whose time is up.</summary>
/// <param name="run">The start of the season in which this happened, in seconds since 1970. 0 if the bundle isn't seasonal.</param>
public sealed record BoughtOffer(string entity_id, long run = 0);

[SessionPart("getOfferData")]
public sealed record OffersInfo(List<BoughtOffer> offer);

/// <summary>The challenges that are open or announced.</summary>
[SessionPart("getEventsInfo")]
public sealed record EventsInfo(List<ActiveEventInfo> events)
{
    /// <summary>When the list changes next, in seconds since 1970, or 0 if no change is planned.</summary>
    public long events_due { get; set; }
}
