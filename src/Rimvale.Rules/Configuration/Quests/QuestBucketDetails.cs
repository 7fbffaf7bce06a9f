using System.Globalization;

namespace Rimvale.Rules;

public enum QuestCatagory { NONE, DAILY, ACHIEVEMENT, LIVE_EVENT, WINSTREAK }

/// <summary>A group of quests that is offered on the days of its schedule.</summary>
public sealed record QuestBucketDetails
{
    public string QuestBucketId { get; set; } = "";
    public QuestCatagory Category { get; set; }
    public string ScheduleProfileID { get; set; } = "";
    public int questsPerDay { get; set; }
    public int questCap { get; set; }
    public long BucketDuration { get; set; }
    public long BucketCooldown { get; set; }
    public int sequence { get; set; }
    public List<QuestMainDetails> questMainDetails { get; set; } = [];

    /// <summary>
    /// Updates the quests whose goal is to finish all other quests. Their progress is the number of finished quests in the same bucket or,
    /// for a daily quest, in all daily buckets.
    /// </summary>
    /// <param name="quests">All quests of the player.</param>
    public static void UpdateCompleteAllProgress(IReadOnlyCollection<QuestBucketDetails> buckets, IReadOnlyCollection<UserQuests> quests)
    {
        foreach (var bucket in buckets)
            foreach (var details in bucket.questMainDetails.Where(static details => details.eventType == QuestEventType.COMPLETE_ALL))
                if (quests.FirstOrDefault(quest => quest.quest_id == details.QuestId) is { claim_status: false } all)
                    all.progress = Math.Min(all.goal, quests.Count(quest =>
                        quest != all && quest.IsFinished
                        && buckets.Any(other =>
                            other.CountsTogetherWith(bucket) && other.questMainDetails.Exists(known => known.QuestId == quest.quest_id))));
    }

    /// <summary>Whether a quest of one bucket can count the quests of the other: both are the same bucket, or both are daily.</summary>
    public bool CountsTogetherWith(QuestBucketDetails other) =>
        this == other || Category == QuestCatagory.DAILY && other.Category == QuestCatagory.DAILY;

    internal static List<QuestBucketDetails> ReadTable(ConfigEntry table, RG_VDDataHolder holder) =>
        [.. table.Rows("questbucketdetails").Select(row => Read(row, holder)).OfType<QuestBucketDetails>()];

    /// <summary>Returns the bucket with its quests, or null if it has no quests or no schedule.</summary>
    static QuestBucketDetails? Read(ConfigEntry row, RG_VDDataHolder holder)
    {
        var id = row.Defaulted("QuestBucketId", "");
        var schedule = row.Defaulted("ScheduleProfileID", "");
        var quests = holder.GetQuestMainDetails(id);
        if (quests is [] || holder.GetQuestScheduleDetails(schedule) is null)
            return null;
        return new()
        {
            QuestBucketId = id,
            Category = (QuestCatagory)row.Defaulted("Category", 0),
            ScheduleProfileID = schedule,
            questsPerDay = Math.Min(row.Defaulted("questsPerDay", 0), quests.Count),
            questCap = Math.Min(row.Defaulted("questCap", 0), quests.Count),
            BucketDuration = row.Defaulted("BucketDuration", 0L),
            BucketCooldown = row.Defaulted("BucketCooldown", 0L),
            sequence = row.Defaulted("sequence", 0),
            questMainDetails = quests,
        };
    }
}

/// <summary>The times at which a quest bucket is open.</summary>
public sealed record QuestScheduleProfileInfo
{
    /// <summary>The qualified code, by which buckets refer to their schedule.</summary>
    public string scheduleID { get; set; } = "";

    public long starttime { get; set; }
    public long endtime { get; set; }
    public int availabledays { get; set; }
    public int repeatcycle { get; set; }

    /// <summary>
    /// Whether buckets with this schedule offer their quests on a day of the week. The digits of <see cref="availabledays"/> are weekdays,
    /// from 0 for Sunday. -1 means every day.
    /// </summary>
    public bool IsOpenOn(DayOfWeek day) =>
        availabledays == -1 || availabledays.ToString(CultureInfo.InvariantCulture).Contains((char)('0' + day));

    internal static QuestScheduleProfileInfo Read(ConfigEntry profile) => new()
    {
        scheduleID = $"{VDConstants.QUEST_SCHEDULE_PROFILE}-{profile.Defaulted("code", "")}",
        starttime = profile.Defaulted("starttime", 0L),
        endtime = profile.Defaulted("endtime", 0L),
        availabledays = profile.Defaulted("availabledays", 0),
        repeatcycle = profile.Defaulted("repeatcycle", 0),
    };
}
