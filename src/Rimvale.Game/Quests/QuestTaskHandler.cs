namespace Rimvale.Game;

/// <summary>Moves the player's quests on by what happens in the game. There are no quests yet.</summary>
public abstract class QuestTaskHandler
{
    /// <param name="objectID">The qualified code of the thing that it happened with, if there is one.</param>
    /// <param name="rarityCode">The qualified code of that thing's rarity.</param>
    /// <param name="triggerAllAtNoCondition">Whether only quests hear it that count everything of this kind.</param>
    /// <param name="triggeraAtOnlyCondition">Whether only quests hear it that count certain things.</param>
    public abstract void UpdateQuest(
        QuestEventType questEventType,
        QuestEventConditionType condition,
        long progressValue,
        string objectID = "",
        string rarityCode = "",
        bool triggerAllAtNoCondition = false,
        bool triggeraAtOnlyCondition = false);
}
