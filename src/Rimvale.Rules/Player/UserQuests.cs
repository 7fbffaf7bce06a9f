using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>One of the player's quests: its progress, which the server saves, and its configuration.</summary>
public sealed record UserQuests
{
    public string quest_id { get; set; } = "";
    public long progress { get; set; }
    public long goal { get; set; }

    /// <summary>
    /// When the quest ends, in seconds of the server's time, or 0 if it has no end. It also distinguishes today's quest from that of an
    /// earlier day.
    /// </summary>
    public long end_time { get; set; }

    public bool claim_status { get; set; }

    /// <summary>The rewards, joined by ",", such as "oc2-o1-100" for 100 coins.</summary>
    public string reward_id { get; set; } = "";

    /// <summary>The number of the court, from 1, that decided the goal and the reward.</summary>
    public string court_id { get; set; } = "";

    // These values come from the configuration, so they aren't sent.
    [JsonIgnore] public QuestMainDetails Details { get; set; } = new();
    [JsonIgnore] public QuestGoalsDetails Condition { get; set; } = new();
    [JsonIgnore] public QuestBucketDetails Bucket { get; set; } = new();

    [JsonIgnore] public QuestCatagory Category => Bucket.Category;

    /// <summary>Whether the player has reached the goal. The reward may already be claimed.</summary>
    [JsonIgnore] public bool IsFinished => goal > 0 && progress >= goal;

    [JsonIgnore] public bool IsReadyToClaim => IsFinished && !claim_status;

    /// <summary>Whether the quest is still shown after its reward was claimed. In a chain of quests, only the last one is.</summary>
    [JsonIgnore] public bool isToDisplay => !Bucket.questMainDetails.Exists(quest => quest.requiredQuestID == quest_id);

    /// <summary>The progress towards the goal, from 0 to 1.</summary>
    [JsonIgnore] public float CompletedFraction => goal == 0 ? 0 : Math.Min(1, (float)progress / goal);
}

/// <summary>The player's quests, and when they change.</summary>
[SessionPart("getQuestsInfo")]
public sealed record QuestsInfo
{
    public List<UserQuests> quest { get; set; } = [];

    /// <summary>When the daily quests are replaced, in seconds of the server's time.</summary>
    public long daily_end { get; set; }

    /// <summary>When quests are added or removed next, in seconds of the server's time.</summary>
    public long quests_due { get; set; }
}
