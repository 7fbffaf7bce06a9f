namespace Rimvale.Rules;

/// <summary>Tells how far quests are by now.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.BULK_UPDATE_QUEST, "bulkUpdateQuest")]
public sealed record QuestProgressRequest(QuestDataList quest_data) : UpdateRequest;

public sealed record QuestDataList(List<ProgressedQuestInfo> questsList);

/// <param name="progress">All that is done, not only what is new.</param>
/// <param name="end_time">The end of the quest that is meant. The one that has its place by now may be another day's.</param>
public sealed record ProgressedQuestInfo(string quest_id, long progress, long end_time);

/// <summary>Claims the reward of a finished quest, which the server knows.</summary>
/// <param name="end_time">The end of the quest that is meant.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.QUEST_CLAIM, "onQuestClaim")]
public sealed record ClaimQuestRequest(string quest_id, long end_time) : UpdateRequest<Granted>;
