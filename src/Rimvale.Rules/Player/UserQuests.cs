using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>A quest of the player: how far it is, which the server keeps, and what the configuration tells of it.</summary>
public sealed record UserQuests
{
    public string quest_id { get; set; } = "";
    public long progress { get; set; }
    public long goal { get; set; }

    /// <summary>When it is gone, in seconds of the server's time; 0 when it stays. It tells today's quest from yesterday's.</summary>
    public long end_time { get; set; }

    public bool claim_status { get; set; }

    /// <summary>What it gives: "oc2-o1-100" for coins, several joined by ",".</summary>
    public string reward_id { get; set; } = "";

    /// <summary>The number of the court, from 1, by which goal and reward were chosen.</summary>
    public string court_id { get; set; } = "";

    // What the configuration tells doesn't travel.
    [JsonIgnore] public QuestMainDetails Details { get; set; } = new();
    [JsonIgnore] public QuestGoalsDetails Condition { get; set; } = new();
    [JsonIgnore] public QuestBucketDetails Bucket { get; set; } = new();

    [JsonIgnore] public QuestCatagory Category => Bucket.Category;

    /// <summary>Whether the player did what it asks for, claimed or not.</summary>
    [JsonIgnore] public bool IsFinished => goal > 0 && progress >= goal;

    [JsonIgnore] public bool IsReadyToClaim => IsFinished && !claim_status;

    /// <summary>Whether it is seen once it is claimed: in a chain, only the last one is.</summary>
    [JsonIgnore] public bool isToDisplay => !Bucket.questMainDetails.Exists(quest => quest.requiredQuestID == quest_id);

    /// <summary>How much of it is done, from 0 to 1.</summary>
    [JsonIgnore] public float CompletedFraction => goal == 0 ? 0 : Math.Min(1, (float)progress / goal);
}

/// <summary>The quests that a player has, and when there are others.</summary>
[SessionPart("getQuestsInfo")]
public sealed record QuestsInfo
{
    public List<UserQuests> quest { get; set; } = [];

    /// <summary>When the daily quests give way to others, in seconds of the server's time.</summary>
    public long daily_end { get; set; }

    /// <summary>When quests come or go next.</summary>
    public long quests_due { get; set; }
}
