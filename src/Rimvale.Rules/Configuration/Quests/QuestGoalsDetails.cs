/*
 * Reads a row of the goals table into a record with one target per court and a condition.
 */
namespace Rimvale.Rules;

/// <summary>The goal of a quest.</summary>
public sealed record QuestGoalsDetails
{
    public string Goalid { get; set; } = "";

    /// <summary>The goals on the courts 1 to 10, in this order.</summary>
    public List<int> Court_Value { get; set; } = [];

    public QuestEventConditionType Event_Condition1 { get; set; }
    public string ConditionValue1 { get; set; } = "";

    /// <summary>
    /// A missing, empty or non-text cell gives 0 or "", so Court_Value gets ten entries, with court
    /// 3 at index 2.
    /// </summary>
    internal static QuestGoalsDetails Read(ConfigEntry row) => new()
    {
        Goalid = row.Defaulted("Goalid", ""),
        Court_Value = [.. Enumerable.Range(1, 10).Select(court => row.Defaulted($"Court_{court}_Value", 0))],
        Event_Condition1 = (QuestEventConditionType)row.Defaulted("Event_Condition1", 0),
        ConditionValue1 = row.Defaulted("ConditionValue1", ""),
    };
}
