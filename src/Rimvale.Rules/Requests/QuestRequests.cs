namespace Rimvale.Rules;

/// <summary>A request that reports the progress of quests.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.BULK_UPDATE_QUEST, "bulkUpdateQuest")]
public sealed record QuestProgressRequest(QuestDataList quest_data) : UpdateRequest;

public sealed record QuestDataList(List<ProgressedQuestInfo> questsList);

/// <param name="progress">The total progress, not only what is new.</param>
/// <param name="end_time">When the quest ends. It distinguishes the quest from one with the same id on another day.</param>
public sealed record ProgressedQuestInfo(string quest_id, long progress, long end_time);

/// <summary>A request for the reward of a finished quest. The server looks up what the reward is.</summary>
/// <param name="end_time">When the quest ends. It distinguishes the quest from one with the same id on another day.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.QUEST_CLAIM, "onQuestClaim")]
public sealed record ClaimQuestRequest(string quest_id, long end_time) : UpdateRequest<Granted>;
