namespace Rimvale.Game;

/// <summary>
/// The receiver of all game events that count for quests. It updates the quests' progress and sends it to the server at once.
/// </summary>
public class QuestTaskHandler(MainGameHandler game)
{
    readonly List<QuestMove> _changed = [];
    bool _isGathering;

    /// <summary>Updates all quests that count an event.</summary>
    /// <param name="progressValue">How often the event has happened, or its amount, such as the coins that were won.</param>
    /// <param name="objectID">What the event is about, such as the code of a card with its category, or the number of a zone. Empty if
    /// there is nothing.</param>
    /// <param name="rarityCode">The code of that thing's rarity, with its category.</param>
    /// <param name="triggerAllAtNoCondition">Whether to update only quests that count all events of this kind.</param>
    /// <param name="triggeraAtOnlyCondition">Whether to update only quests that count events about certain things.</param>
    public virtual void UpdateQuest(
        QuestEventType questEventType,
        QuestEventConditionType condition,
        long progressValue,
        string objectID = "",
        string rarityCode = "",
        bool triggerAllAtNoCondition = false,
        bool triggeraAtOnlyCondition = false)
    {
        if (progressValue <= 0 || !IsHeard(questEventType)) return;
        foreach (var quest in game.quests.GetLocalUserQuests())
        {
            if (quest.IsFinished || quest.Details.eventType != questEventType || game.quests.IsOver(quest) || !Counts(quest.Condition))
                continue;
            if (!_changed.Exists(known => ReferenceEquals(known.Quest, quest))) _changed.Add(new(quest, quest.progress));
            quest.progress = Math.Min(quest.goal, quest.progress + progressValue);
        }
        if (!_isGathering) Send();

        bool Counts(QuestGoalsDetails asked) =>
            (asked.Event_Condition1 == QuestEventConditionType.NONE || asked.Event_Condition1 == condition)
                && (asked.ConditionValue1 is ""
                    ? !triggeraAtOnlyCondition
                    : !triggerAllAtNoCondition && (asked.ConditionValue1 == objectID || asked.ConditionValue1 == rarityCode));
    }

    /// <summary>Updates the quests that count matches, also those that count only matches with a certain ball.</summary>
    public void ReportBall(QuestEventType type, string ball) => UpdateQuest(
        type,
        QuestEventConditionType.BALLS,
        1,
        Codes.Qualify(VDConstants.BALLS_CATEORY, ball),
        Codes.Qualify(VDConstants.BALLS_UPGRADEINFO_CATEGORY, game.rgVDDataHolder.GetBallItemWithID(ball)?.type ?? ""));

    /// <summary>Combines several updates into one request to the server.</summary>
    /// <param name="tell">Calls <see cref="UpdateQuest"/> for each event.</param>
    /// <returns>The quests that have progressed.</returns>
    public IReadOnlyList<QuestMove> UpdateQuests(Action tell)
    {
        _isGathering = true;
        try
        {
            tell();
            return [.. _changed];
        }
        finally
        {
            _isGathering = false;
            Send();
        }
    }

    /// <summary>
    /// Whether quests count events of this type. If quests are disabled, only completed matches count, because the first quest requires
    /// them.
    /// </summary>
    bool IsHeard(QuestEventType type) => type == QuestEventType.COMPLETE_GAMES || game.rgVDDataHolder.RGMasterValues.EnableQuest >= 1;

    void Send()
    {
        if (_changed is []) return;
        var progress = new QuestDataList(
            _changed.ConvertAll(static move => new ProgressedQuestInfo(move.Quest.quest_id, move.Quest.progress, move.Quest.end_time)));
        game.serverGameState.UpdateGameState(new QuestProgressRequest(progress));
        _changed.ForEach(move => game.metaAnalyticsManager.TriggerQuestEvent(move.Quest));
        _changed.Clear();
        game.quests.TellProgress();
    }
}
