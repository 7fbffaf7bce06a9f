using static Rimvale.Rules.QuestEventType;

namespace Rimvale.Server;

/// <summary>
/// The deeds of a player that quests ask for, as the server has counted them, and the quest progress that the game reports. The game knows
/// more about each match, so its reports decide, but only as far as the counted deeds allow them. A report can arrive before the server has
/// counted the deeds.
/// </summary>
sealed record Deeds
{
    /// <summary>
    /// The maximum number of quests in <see cref="late"/>. A game never has as many quests at a time. So any further ones began while the
    /// player was away, and can be dropped.
    /// </summary>
    const int MaxLate = 20;

    /// <summary>How often the player did each deed, or how much it brought, such as the coins from wins.</summary>
    public Dictionary<QuestEventType, long> done { get; set; } = [];

    /// <summary>The progress that the game has reported for each current quest, by the quest's id.</summary>
    public Dictionary<string, ToldQuest> told { get; set; } = [];

    /// <summary>
    /// The quests that were unfinished when they ended. The player may have finished them in time while the game had no connection. The
    /// game reports that progress once it is connected again.
    /// </summary>
    public List<LateQuest> late { get; set; } = [];

    public void Add(QuestEventType deed, long times = 1) => done[deed] = CountOf(deed) + times;

    /// <summary>Begins to track the progress of a quest that begins now.</summary>
    public void Begin(UserQuests quest, QuestEventType deed, long now) =>
        told[quest.quest_id] = new(CountOf(deed) - quest.progress, quest.progress, now);

    /// <summary>Stops tracking a quest that ends now. If it is unfinished, adds it to <see cref="late"/>.</summary>
    /// <param name="deed">The deed that the quest asks for, or null if the configuration no longer has the quest.</param>
    public void End(UserQuests quest, QuestEventType? deed)
    {
        if (told.Remove(quest.quest_id, out var known) && deed is { } asked && !quest.IsFinished && late.Count < MaxLate)
            late.Add(new(quest, asked, known));
    }

    /// <summary>Saves the progress that the game reports for a quest.</summary>
    public void SetReportedProgress(UserQuests quest, QuestEventType deed, long progress)
    {
        progress = Math.Min(progress, quest.goal);
        // Older servers didn't save a count when they offered a quest, so accept the reported progress.
        var known = told.GetValueOrDefault(quest.quest_id) ?? new(CountOf(deed) - progress, 0);
        told[quest.quest_id] = known with { progress = Math.Max(known.progress, progress) };
    }

    /// <summary>Saves the progress that the game reports for a quest that has already ended. The player made it before the end.</summary>
    public void SetLateReportedProgress(ProgressedQuestInfo report)
    {
        var place = late.FindIndex(known => (known.quest.quest_id, known.quest.end_time) == (report.quest_id, report.end_time));
        if (place < 0) return;
        var (quest, deed, told) = late[place];
        late[place] = new(quest, deed, told with { progress = Math.Max(told.progress, Math.Min(report.progress, quest.goal)) });
    }

    /// <summary>Returns the quest's progress: what the game has reported, as far as the counted deeds allow it.</summary>
    public long FindProgress(UserQuests quest, QuestEventType deed) =>
        told.GetValueOrDefault(quest.quest_id) is { } known ? FindProgress(quest, deed, known) : quest.progress;

    /// <summary>Updates the progress of the quests that have ended unfinished, from the game's late reports.</summary>
    /// <param name="current">The player's current quests, each with the deed that it asks for.</param>
    /// <returns>The quests in <see cref="late"/> that are now finished.</returns>
    public List<UserQuests> UpdateLateQuests(IReadOnlyCollection<(UserQuests Quest, QuestEventType Deed)> current)
    {
        for (var place = 0; place < late.Count; place++)
        {
            var (quest, deed, known) = late[place];
            if (deed == COMPLETE_ALL || FindProgress(quest, deed, known) is var progress && progress == quest.progress) continue;
            quest.progress = progress;
            // Each deed counts for one day only, or late reports would finish the quests of several days with the deeds of one.
            foreach (var (next, asked) in current)
                if (IsSameCounter(asked) && told.GetValueOrDefault(next.quest_id) is { } later && later.begun >= quest.end_time)
                    told[next.quest_id] = Spend(later);
            for (var i = 0; i < late.Count; i++)
                if (IsSameCounter(late[i].deed) && (late[i].told.begun >= quest.end_time || known.begun >= late[i].quest.end_time))
                    late[i] = late[i] with { told = Spend(late[i].told) };
            if (!quest.IsFinished) continue;
            foreach (var all in late)
                if (all.deed == COMPLETE_ALL && all.quest.end_time == quest.end_time)
                    all.quest.progress++;

            bool IsSameCounter(QuestEventType other) => !IsCountedByGame(deed) && CounterOf(other) == CounterOf(deed);

            ToldQuest Spend(ToldQuest other) => other with { since = Math.Max(other.since, known.since + progress) };
        }
        return [.. late.Where(static quest => quest.quest.IsFinished).Select(static quest => quest.quest)];
    }

    long FindProgress(UserQuests quest, QuestEventType deed, ToldQuest known)
    {
        var most = IsCountedByGame(deed) ? known.progress : CountOf(deed) - known.since;
        return Math.Max(quest.progress, Math.Min(known.progress, most));
    }

    long CountOf(QuestEventType deed) => done.GetValueOrDefault(CounterOf(deed));

    /// <summary>
    /// Whether only the game counts this deed. Currency is obtained and spent in many ways, often both at once, so the server doesn't count
    /// that.
    /// </summary>
    static bool IsCountedByGame(QuestEventType deed) => deed is OBTAIN_CURRENCY or SPEND_CURRENCY;

    /// <summary>Returns the deed whose count limits the progress of quests that ask for the given deed.</summary>
    static QuestEventType CounterOf(QuestEventType deed) => deed switch
    {
        WIN_GAME or COMPLETE_GAMES or WIN_CURRENCY or GET_CROWNS or UNLOCK_COURT or COLLECT_BALL or COLLECT_CARD or UNLOCK_ITEM
            or UPGRADE_BALL or UPGRADE_CARD
            or PURCHASE_ITEM or OPEN_BOX => deed,
        // Deeds in matches. Their limit is the number of balls that the player had time to throw, which is counted as SCORE_POINT. The
        // remaining types, such as SPEND_CURRENCY, have no limit.
        _ => SCORE_POINT,
    };
}

/// <param name="since">
/// How many of the player's deeds don't count for the quest, because they were done before it began or were counted for another one.
/// </param>
/// <param name="progress">The progress that the game has reported.</param>
/// <param name="begun">When the quest began, in seconds since 1970; 0 if an older server offered it.</param>
sealed record ToldQuest(long since, long progress, long begun = 0);

/// <summary>A quest that has ended unfinished, as far as the server knows.</summary>
/// <param name="deed">The deed that the quest asks for.</param>
sealed record LateQuest(UserQuests quest, QuestEventType deed, ToldQuest told);
