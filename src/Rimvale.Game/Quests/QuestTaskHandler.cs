namespace Rimvale.Game;

/// <summary>Hears what happens in the game, and moves those quests on that count it. The server hears of them at once.</summary>
public class QuestTaskHandler(MainGameHandler game)
{
    readonly List<QuestMove> _changed = [];
    bool _isGathering;

    /// <summary>Tells what happened.</summary>
    /// <param name="progressValue">How often, or how much of it.</param>
    /// <param name="objectID">The qualified code of the thing that it happened with, if there is one.</param>
    /// <param name="rarityCode">The qualified code of that thing's rarity.</param>
    /// <param name="triggerAllAtNoCondition">Whether only quests hear it that count everything of this kind.</param>
    /// <param name="triggeraAtOnlyCondition">Whether only quests hear it that count certain things.</param>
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

    /// <summary>Tells of a match that was played with a ball.</summary>
    public void ReportBall(QuestEventType type, string ball) => UpdateQuest(
        type,
        QuestEventConditionType.BALLS,
        1,
        Codes.Qualify(VDConstants.BALLS_CATEORY, ball),
        Codes.Qualify(VDConstants.BALLS_UPGRADEINFO_CATEGORY, game.rgVDDataHolder.GetBallItemWithID(ball)?.type ?? ""));

    /// <summary>Lets the server hear of several things in one update.</summary>
    /// <param name="tell">Tells them.</param>
    /// <returns>The quests that went on.</returns>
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

    /// <summary>Where quests are switched off, only matches count, which the first one asks for.</summary>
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
