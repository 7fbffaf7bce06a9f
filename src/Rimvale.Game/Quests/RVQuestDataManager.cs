namespace Rimvale.Game;

/// <summary>
/// The player's quests, with what the configuration tells of them. The server lets them come and go; when it is time for that, they are
/// read anew.
/// </summary>
public sealed class RVQuestDataManager
{
    /// <summary>The quest with which players learn what quests are. Until then they see no other.</summary>
    public const string First = "quest_v01_fixed_completegames";

    readonly MainGameHandler _game;
    readonly LocalNotes<QuestNotes> _notes;
    List<UserQuests> _quests = [];

    public RVQuestDataManager(MainGameHandler game)
    {
        (_game, _notes) = (game, new(game, "Quests"));
        game.SessionParts.Register<QuestsInfo>(ApplyServerData);
    }

    /// <summary>Quests came or went, moved on or were claimed.</summary>
    public Signal<Action> OnQuestDataUpdated { get; } = new();

    /// <summary>The daily quests that the player sees.</summary>
    public IEnumerable<UserQuests> Daily => Seen.Where(static quest => quest.Category == QuestCatagory.DAILY);

    /// <summary>Those that stay until they are done. Of a chain, only one is seen.</summary>
    public IEnumerable<UserQuests> AllTime =>
        Seen.Where(static quest =>
            quest.Category is not (QuestCatagory.DAILY or QuestCatagory.NONE) && (!quest.claim_status || quest.isToDisplay));

    public int ReadyToClaim => Seen.Count(static quest => quest.IsReadyToClaim);

    /// <summary>
    /// The quest that the player wants to see at home, or else the first that isn't done, today's before those that stay. When all are,
    /// there is none.
    /// </summary>
    public UserQuests? Tracked => Seen.Where(static quest => !quest.IsFinished)
        .OrderBy(quest => quest.quest_id != _notes.Known.trackingQuestId)
        .ThenBy(static quest => quest.Category != QuestCatagory.DAILY)
        .FirstOrDefault();

    /// <summary>When there are other daily quests, in seconds of the server's time.</summary>
    public long DailyEnd { get; private set; }

    IEnumerable<UserQuests> Seen =>
        _quests.Where(quest => !_game.IsLessonPending(TutorialType.QUESTS) || IsLearning || quest.quest_id == First);

    /// <summary>Whether the coach just shows what quests are.</summary>
    bool IsLearning => _game.tutorialManager?.currentTutorialType == TutorialType.QUESTS;

    /// <summary>The seconds until there are other daily quests.</summary>
    public long GetEndTimerForQuest() => _game.serverTimer.RemainingTime(DailyEnd);

    /// <summary>All quests that the player has, also claimed ones.</summary>
    public IReadOnlyList<UserQuests> GetLocalUserQuests() => _quests;

    /// <summary>Whether a quest's time is up. The server hasn't told yet what comes in its place.</summary>
    public bool IsOver(UserQuests quest) => quest.end_time > 0 && quest.end_time <= _game.serverTimer.ServerTimeStamp;

    /// <summary>Whether the player knows of a quest by now.</summary>
    public bool IsSeen(UserQuests quest) => Seen.Any(seen => ReferenceEquals(seen, quest));

    /// <summary>Keeps a quest on the home page.</summary>
    public void Track(UserQuests quest)
    {
        _notes.Known.trackingQuestId = quest.quest_id;
        _notes.Save();
        OnQuestDataUpdated.Tell?.Invoke();
    }

    /// <summary>Gives the player what a finished quest brings, and shows it.</summary>
    /// <param name="answered">Hears once whether it was claimed.</param>
    public void Claim(UserQuests quest, Action<bool> answered) =>
        _game.serverGameState.SendAndWait(new ClaimQuestRequest(quest.quest_id, quest.end_time),
            answer => ApplyServerData(quest, answer), answered);

    internal void TellProgress()
    {
        QuestBucketDetails.UpdateCompleteAllProgress(_game.rgVDDataHolder.questBucketDetails, _quests);
        OnQuestDataUpdated.Tell?.Invoke();
    }

    void ApplyServerData(UserQuests quest, Granted answer)
    {
        quest.claim_status = true;
        _game.metaAnalyticsManager.TriggerQuestEvent(quest);
        if (_game.IsLessonPending(TutorialType.QUESTS)) _game.tutorialManager!.UpdateTutorialLevelStatus(TutorialType.QUESTS);
        // If its time was up a moment before, the prize is among those that the player is owed.
        if (SessionReader.ReadRewards(answer.rewardDetails) is { } rewards)
            RewardScreen.Give(_game, rewards, "quest_claim", boxSource: "Quest");
        // Others may have come in its place.
        _game.serverGameState.Refresh<QuestsInfo>();
        OnQuestDataUpdated.Tell?.Invoke();
    }

    /// <summary>Takes the quests over as the server has them.</summary>
    public void ApplyServerData(QuestsInfo info)
    {
        var game = _game.rgVDDataHolder;
        foreach (var quest in info.quest)
        {
            quest.Details = game.questMainDetails.Find(known => known.QuestId == quest.quest_id) ?? new();
            quest.Bucket = game.questBucketDetails.Find(known => known.QuestBucketId == quest.Details.questBucketID) ?? new();
            quest.Condition = game.questGoalsInfo.Find(known => known.Goalid == quest.Details.GoalID) ?? new();
        }
        // What this configuration doesn't know waits for one that does.
        (_quests, DailyEnd) = (info.quest.FindAll(static quest => quest.Details.QuestId is not ""), info.daily_end);
        _game.serverGameState.RefreshAt<QuestsInfo>(info.quests_due is 0 ? null : info.quests_due);
        OnQuestDataUpdated.Tell?.Invoke();
    }
}

/// <summary>Which quest the player keeps on the home page.</summary>
public sealed record QuestNotes
{
    public string trackingQuestId { get; set; } = "";
}
