namespace Rimvale.Game;

/// <summary>The quests in their buckets, with their goals and their times.</summary>
public sealed class RVQuestDataManager(
    List<QuestBucketDetails> buckets, List<QuestGoalsDetails> goals, List<QuestScheduleProfileInfo> schedules)
{
    public List<QuestBucketDetails> QuestBucketDetailsList { get; } = buckets;

    public List<QuestGoalsDetails> QuestGoalsDetailsList { get; } = goals;

    public List<QuestScheduleProfileInfo> QuestScheduleProfileInfoList { get; } = schedules;
}
