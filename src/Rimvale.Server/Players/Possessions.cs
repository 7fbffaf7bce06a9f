namespace Rimvale.Server;

/// <summary>What the player did on a court.</summary>
sealed record RoomRecord
{
    public required string room_id { get; init; }
    public long trophies_won { get; set; }
    public long trophies_lost { get; set; }
    public long games_won { get; set; }
    public long games_lost { get; set; }
}

/// <summary>A reward box, with what is in it. Cards and balls are codes with counts: "o5-2,o7-1".</summary>
sealed record Box
{
    /// <summary>The court that gave it.</summary>
    public string entity_id { get; set; } = "";
    public string box_type { get; set; } = "";
    public string slot_number { get; set; } = "";

    /// <summary>When its countdown began, in seconds since 1970; empty before.</summary>
    public string start_time { get; set; } = "";
    public string unlock_duration { get; set; } = "";
    public int coins { get; set; }
    public int gems { get; set; }
    public string cards { get; set; } = "";
    public string balls { get; set; } = "";
}

sealed record Deck
{
    public int deck_id { get; set; }

    /// <summary>The cards of its slots, joined by ",".</summary>
    public string deck { get; set; } = "";
}

sealed record DailyDeal
{
    public string entity_id { get; set; } = "";
    public string category_id { get; set; } = "";
    public int purchase_count { get; set; }
    public bool is_claimed { get; set; }
}

sealed record BoughtOffer(string entity_id);

sealed record Quest
{
    public string quest_id { get; set; } = "";
    public long progress { get; set; }
    public long goal { get; set; }
    public long end_time { get; set; }
    public bool claim_status { get; set; }
    public string reward_id { get; set; } = "";
    public string court_id { get; set; } = "";
}

/// <summary>One run of a challenge that is open to the player.</summary>
sealed record ChallengeRun
{
    public string unique_id { get; set; } = "";
    public int challenge_id { get; set; }
    public long start_time { get; set; }
    public long end_time { get; set; }
}
