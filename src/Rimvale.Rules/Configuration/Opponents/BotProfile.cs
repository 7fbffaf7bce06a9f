/*
 * Describes simulated opponents: how a bot plays, and which cards and balls it can have on a
 * court. The records only hold data, which their Read methods take from configuration rows. A
 * BotCourtWiseData groups the load-outs of one court and has each row read by BotUserCourtData.
 */
namespace Rimvale.Rules;

/// <summary>The profile of a bot: how well it plays.</summary>
public sealed record BotProfile
{
    /// <summary>
    /// Lower-cased when read, whereas MatchMakingCriteriaModel keeps its bot_profile as configured.
    /// Comparing the two must therefore ignore case.
    /// </summary>
    public string Bot_Profile_ID { get; set; } = "";

    /// <summary>The names of the bots with this profile.</summary>
    public List<string> Bot_Names { get; set; } = [];

    public int Scoring_threshold_Min { get; set; }
    public int Scoring_threshold_Max { get; set; }
    public int Value_Type { get; set; }
    public List<string> Load_out_Id { get; set; } = [];
    public int Max_Score_Limit { get; set; }
    public int Court_Range { get; set; }
    public float card_Expertise { get; set; }
    public float Min_Score_Limit { get; set; }
    public float Min_Throw_Time { get; set; }
    public float Max_Throw_Time { get; set; }
    public float cardDelay { get; set; }
    public int maxCards { get; set; }

    /// <summary>
    /// The id is the one value without a fallback: if it can't be read as text, the row is rejected
    /// with an error. The numbers pass 0 as their fallback instead. Names are split at commas and
    /// empty parts dropped, but spaces stay, so "Ann,,Bob" gives two names and "Ann, Bob" gives
    /// "Ann" and " Bob".
    /// </summary>
    internal static BotProfile Read(ConfigEntry row) => new()
    {
        Bot_Profile_ID = row.Text("Bot_Profile_ID")?.ToLowerInvariant() ?? throw row.Error("Bot_Profile_ID", "must be a text"),
        Bot_Names = [.. row.Defaulted("Bot_Names", "").Split(',', StringSplitOptions.RemoveEmptyEntries)],
        Scoring_threshold_Min = row.Lenient("Scoring_threshold_Min", 0),
        Scoring_threshold_Max = row.Lenient("Scoring_threshold_Max", 0),
        Value_Type = row.Lenient("Value_Type", 0),
        Load_out_Id = row.List("Load_out_Id"),
        Max_Score_Limit = row.Lenient("Max_Score_Limit", 0),
        Court_Range = row.Lenient("Court_Range", 0),
        card_Expertise = row.Lenient("card_Expertise", 0f),
        Min_Score_Limit = row.Lenient("Min_Score_Limit", 0f),
        Min_Throw_Time = row.Lenient("Min_Throw_Time", 0f),
        Max_Throw_Time = row.Lenient("Max_Throw_Time", 0f),
        cardDelay = row.Lenient("Card_Delay", 0f),
        maxCards = row.Lenient("Max_Cards", 0),
    };
}

/// <summary>The load-outs that bots can have on one court.</summary>
public sealed record BotCourtWiseData
{
    /// <summary>The id of the court.</summary>
    public string? Id { get; set; }

    public List<BotUserCourtData> LoadOuts { get; set; } = [];

    /// <summary>
    /// Unlike a profile's id, a court id that can't be read as text doesn't stop the reading. Id is
    /// then null, so code that looks up a court must expect that.
    /// </summary>
    internal static BotCourtWiseData Read(ConfigEntry entity) => new()
    {
        Id = entity.Text("courtId"),
        LoadOuts = [.. entity.Rows("courtdata").Select(BotUserCourtData.Read)],
    };
}

/// <summary>The cards and balls that a bot can have, given by codes or rarities.</summary>
public sealed record BotUserCourtData
{
    public string? Load_out_Id { get; set; }
    public List<string> cards_rarity { get; set; } = [];
    public List<string> balls_rarity { get; set; } = [];
    public List<string> balls { get; set; } = [];
    public List<string> cards { get; set; } = [];
    public List<string> Excluded_Cards { get; set; } = [];
    public List<string> card_Upgrades { get; set; } = [];

    /// <summary>The ids of the rooms whose cards the bot can have.</summary>
    public List<string> court_range { get; set; } = [];

    /// <summary>
    /// Each entry of court_range is reduced to the part after its dash, so compare it with bare
    /// room ids and not with qualified codes. The other lists keep their entries as List returns
    /// them.
    /// </summary>
    internal static BotUserCourtData Read(ConfigEntry row) => new()
    {
        Load_out_Id = row.Text("Load_out_Id"),
        cards_rarity = row.List("cards_rarity"),
        balls_rarity = row.List("balls_rarity"),
        balls = row.List("balls"),
        cards = row.List("cards"),
        Excluded_Cards = row.List("Excluded_Cards"),
        card_Upgrades = row.List("Card_Upgrades"),
        court_range = [.. row.List("court_range").Select(Codes.GetSecondPartOfCodeSeperatedByDash)],
    };
}
