using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>A quest of the player: how far it is, which the server keeps, and what the configuration tells of it.</summary>
public sealed record UserQuests
{
    public string quest_id { get; set; } = "";
    public long progress { get; set; }
    public long goal { get; set; }
    public long end_time { get; set; }
    public bool claim_status { get; set; }
    public string reward_id { get; set; } = "";
    public string court_id { get; set; } = "";

    // What the configuration tells doesn't travel.
    [JsonIgnore] public QuestEventType eventType { get; set; }
    [JsonIgnore] public string QuestBucketId { get; set; } = "";
    [JsonIgnore] public QuestCatagory Category { get; set; }
    [JsonIgnore] public QuestEventConditionType questEventConditionType { get; set; }
    [JsonIgnore] public string ConditionValue1 { get; set; } = "";
    [JsonIgnore] public bool skippable { get; set; }
    [JsonIgnore] public string questName { get; set; } = "";
    [JsonIgnore] public string questAnalyticName { get; set; } = "";
    [JsonIgnore] public bool isToDisplay { get; set; }

    [JsonIgnore]
    public float ProgressPercent => progress == 0 ? 0 : Math.Min(100, (float)progress / goal * 100);

    [JsonIgnore]
    public bool IsReadyToClaim => ProgressPercent >= 100;
}

[SessionPart("getQuestsInfo")]
public sealed record QuestsInfo(List<UserQuests> quest);
