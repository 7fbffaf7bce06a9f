using System.Text.Json.Serialization;
using Rimvale.Rules;

namespace Rimvale.Game;

/// <summary>A quest of the player. The server keeps how far it is; the rest comes from the configuration.</summary>
public sealed record UserQuests
{
    public string quest_id { get; set; } = "";
    public long progress { get; set; }
    public long goal { get; set; }
    public long end_time { get; set; }
    public bool claim_status { get; set; }
    public string reward_id { get; set; } = "";
    public string court_id { get; set; } = "";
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
