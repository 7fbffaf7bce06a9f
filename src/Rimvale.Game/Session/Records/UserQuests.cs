using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>A quest of the player: how far it is, which the server keeps, and what the configuration tells of it.</summary>
public sealed record UserQuests : QuestProgress
{
    public QuestEventType eventType { get; set; }
    public string QuestBucketId { get; set; } = "";
    public QuestCatagory Category { get; set; }
    public QuestEventConditionType questEventConditionType { get; set; }
    public string ConditionValue1 { get; set; } = "";
    public bool skippable { get; set; }
    public string questName { get; set; } = "";
    public string questAnalyticName { get; set; } = "";
    public bool isToDisplay { get; set; }

    [JsonIgnore]
    public float ProgressPercent => progress == 0 ? 0 : Math.Min(100, (float)progress / goal * 100);

    [JsonIgnore]
    public bool IsReadyToClaim => ProgressPercent >= 100;
}
