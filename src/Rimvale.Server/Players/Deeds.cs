using static Rimvale.Rules.QuestEventType;

namespace Rimvale.Server;

/// <summary>
/// What a player did of all that quests ask for, as the server has booked it. The game counts for them, for it knows more of each match, and tells how
/// far they are. That holds as far as there are deeds behind it, also when it comes before these.
/// </summary>
sealed record Deeds
{
    /// <summary>How often each was done.</summary>
    public Dictionary<QuestEventType, long> done { get; set; } = [];

    /// <summary>What the game told of each quest.</summary>
    public Dictionary<string, ToldQuest> told { get; set; } = [];

    public void Add(QuestEventType deed, long times = 1) => done[deed] = CountOf(deed) + times;

    /// <summary>Notes a quest that begins now.</summary>
    public void Begin(UserQuests quest, QuestEventType deed) => told[quest.quest_id] = new(CountOf(deed) - quest.progress, quest.progress);

    /// <summary>Notes how far a quest is as the game says.</summary>
    public void Tell(UserQuests quest, QuestEventType deed, long progress)
    {
        progress = Math.Min(progress, quest.goal);
        // Nobody has counted for those that an older server offered.
        var known = told.GetValueOrDefault(quest.quest_id) ?? new(CountOf(deed) - progress, 0);
        told[quest.quest_id] = known with { progress = Math.Max(known.progress, progress) };
    }

    /// <summary>How far a quest is.</summary>
    public long FindProgress(UserQuests quest, QuestEventType deed)
    {
        if (told.GetValueOrDefault(quest.quest_id) is not { } known) return quest.progress;
        // Money comes and goes in many ways, often both at once, so the game alone counts it.
        var most = deed is OBTAIN_CURRENCY or SPEND_CURRENCY ? known.progress : CountOf(deed) - known.since;
        return Math.Max(quest.progress, Math.Min(known.progress, most));
    }

    long CountOf(QuestEventType deed) => done.GetValueOrDefault(deed switch
    {
        WIN_GAME or COMPLETE_GAMES or WIN_CURRENCY or GET_CROWNS or UNLOCK_COURT or COLLECT_BALL or COLLECT_CARD or UNLOCK_ITEM or UPGRADE_BALL or UPGRADE_CARD
            or PURCHASE_ITEM or OPEN_BOX => deed,
        // All else is done in matches, with no more balls than there was time for.
        _ => SCORE_POINT,
    });
}

/// <param name="since">What was done before the quest began.</param>
/// <param name="progress">How far it is, as the game says.</param>
sealed record ToldQuest(long since, long progress);
