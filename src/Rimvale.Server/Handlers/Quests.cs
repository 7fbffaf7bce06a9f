namespace Rimvale.Server;

/// <summary>The progress and rewards of players' quests. The configuration says what each quest asks for and gives.</summary>
static class Quests
{
    [GameStateQuery]
    static UpdateResult Count(RequestContext context, Player player, QuestProgressRequest request)
    {
        foreach (var told in request.quest_data.questsList)
        {
            if (Find(player, told.quest_id, told.end_time) is not { } quest) player.deeds.SetLateReportedProgress(told);
            else if (!quest.claim_status && FindDeed(context, quest) is { } deed)
                player.deeds.SetReportedProgress(quest, deed, told.progress);
        }
        return new();
    }

    [GameStateQuery]
    static UpdateResult Claim(RequestContext context, Player player, ClaimQuestRequest request)
    {
        if (Find(player, request.quest_id, request.end_time) is not { claim_status: false } quest) return new Granted("");
        if (!quest.IsFinished) return UpdateResult.Refused;

        var rewards = player.Unpack(context.Game, quest.reward_id);
        new QuestOffers(context.Game, player, context.Now).Claim(quest);
        // The lesson about quests ends with the first claim. The game reports its end too, but may be closed before it can.
        player.tutorial.Finish(TutorialType.QUESTS);
        player.ApplyDue(context.Game, context.Now);
        return Rewards.Grant(player, rewards);
    }

    /// <summary>
    /// Updates the progress of the player's quests, also of those that have ended. This runs after every successful update of the player.
    /// </summary>
    public static void UpdateProgress(RequestContext context, Player player)
    {
        if (player.deeds.late is not []) UpdateLateQuests(context, player);
        foreach (var quest in player.quests.quest)
            if (!quest.IsFinished && FindDeed(context, quest) is { } deed)
                quest.progress = player.deeds.FindProgress(quest, deed);
        QuestBucketDetails.UpdateCompleteAllProgress(context.Game.questBucketDetails, player.quests.quest);
    }

    static void UpdateLateQuests(RequestContext context, Player player)
    {
        var late = player.deeds.late;
        var current = from quest in player.quests.quest let deed = FindDeed(context, quest) where deed is not null select (quest,
            deed.Value);
        foreach (var quest in player.deeds.UpdateLateQuests([.. current]))
            Endings.Close(player, new(quest.end_time, () =>
            {
                late.RemoveAll(known => known.quest == quest);
                return [new(OwedFor.Quest, quest.reward_id, quest.goal, quest.quest_id)];
            }));
    }

    static QuestEventType? FindDeed(RequestContext context, UserQuests quest) =>
        context.Game.questMainDetails.Find(known => known.QuestId == quest.quest_id)?.eventType;

    /// <summary>
    /// Returns the player's quest with this id, or null if the player no longer has it. A daily quest has the same id every day: if the
    /// given end is earlier than that of the player's quest, the game means an earlier day's quest. A later end means today's quest, and
    /// was sent while the clock was ahead.
    /// </summary>
    static UserQuests? Find(Player player, string id, long end) =>
        player.quests.quest.Find(quest => quest.quest_id == id && (end is 0 || end >= quest.end_time));
}
