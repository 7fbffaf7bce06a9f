/*
 * Turns the quest table into records and defines the kinds of events and conditions. ReadTable
 * filters the rows and passes the rest to Read. RG_VDDataRefiner.Fill sorts the result before it
 * reads the quest buckets, which look for their quests there.
 */
namespace Rimvale.Rules;

/// <summary>
/// Read casts the configured number to this type, so the order is part of the format: 5 is
/// COLLECT_BALL.
/// </summary>
public enum QuestEventType
{
    NONE, WIN_GAME, COMPLETE_GAMES, WIN_CURRENCY, OBTAIN_CURRENCY, COLLECT_BALL, UPGRADE_BALL, UNLOCK_COURT, COLLECT_CARD, UPGRADE_CARD,
    PURCHASE_ITEM, OPEN_BOX, UNLOCK_ITEM, SPEND_CURRENCY, PLAY_CARD, SCORE_POINT, CARD_BREAKER, COMPLETE_ALL, GET_CROWNS,
}

/// <summary>
/// QuestGoalsDetails.Read casts numbers to this type, so positions matter here too: 4 is BALLS.
/// </summary>
public enum QuestEventConditionType
{
    NONE, CURRENCIES, ITEM_TYPE, BOX_TYPE, BALLS, CARDS, MODE, RARITY, UPGRADE_LEVEL, POINT_RANGE, STORE_ID,
}

/// <summary>A quest. Its reward can depend on the court that the player has reached.</summary>
public sealed record QuestMainDetails
{
    public string questName { get; set; } = "";
    public string questAnalyticName { get; set; } = "";
    public string QuestId { get; set; } = "";
    public string questBucketID { get; set; } = "";
    public QuestEventType eventType { get; set; }

    /// <summary>The quest that must be claimed first. It only has an effect in buckets of achievements.</summary>
    public string requiredQuestID { get; set; } = "";

    /// <summary>The rewards on the courts 1 to 10, in order.</summary>
    public List<string> Court_Reward { get; set; } = [];
    public string GoalID { get; set; } = "";
    /// <summary>
    /// Quests with equal numbers keep their table order, because OrderBy is stable.
    /// </summary>
    public int sequence { get; set; }
    public long startDate { get; set; }
    public long endDate { get; set; }
    public int cooldown { get; set; }
    public int Duration { get; set; }

    /// <summary>
    /// A row without "Enabled" counts as 0 and is dropped before its other cells are parsed, so
    /// only enabled rows can fail there.
    /// </summary>
    internal static List<QuestMainDetails> ReadTable(ConfigEntry table) =>
        [.. table.Rows("questmaindetails").Where(row => row.Defaulted("Enabled", 0) != 0).Select(Read)];

    /// <summary>
    /// Both names come from keys that are spelled differently, Display_Text and
    /// Analytics_Display_Text.
    /// </summary>
    static QuestMainDetails Read(ConfigEntry row) => new()
    {
        questBucketID = row.Defaulted("questBucketID", ""),
        QuestId = row.Defaulted("QuestId", ""),
        eventType = (QuestEventType)row.Defaulted("eventType", 0),
        requiredQuestID = row.Defaulted("requiredQuestID", ""),
        Court_Reward = [.. Enumerable.Range(1, 10).Select(court => row.Defaulted($"Court_{court}_Reward", ""))],
        GoalID = row.Defaulted("GoalID", ""),
        sequence = row.Defaulted("sequence", 0),
        startDate = row.Defaulted("startDate", 0L),
        endDate = row.Defaulted("endDate", 0L),
        cooldown = row.Defaulted("cooldown", 0),
        Duration = row.Defaulted("Duration", 0),
        questName = row.Defaulted("Display_Text", ""),
        questAnalyticName = row.Defaulted("Analytics_Display_Text", ""),
    };
}
