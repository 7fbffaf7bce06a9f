namespace Rimvale.Game;

/// <summary>
/// The player's quests, with their details from the configuration. The server adds and removes quests, and the game reloads them when such
/// a change is due.
/// </summary>
public sealed class RVQuestDataManager
{
    /// <summary>The id of a new player's first quest. Until the lesson about quests starts, the player sees no other quest.</summary>
    public const string First = "quest_v01_fixed_completegames";

    readonly MainGameHandler _game;
    readonly LocalNotes<QuestNotes> _notes;
    List<UserQuests> _quests = [];

    public RVQuestDataManager(MainGameHandler game)
    {
        (_game, _notes) = (game, new(game, "Quests"));
        game.SessionParts.Register<QuestsInfo>(ApplyServerData);
    }

    /// <summary>Raised when the quests, their progress or the quest in the main menu have changed.</summary>
    public Signal<Action> OnQuestDataUpdated { get; } = new();

    /// <summary>The daily quests that the player sees.</summary>
    public IEnumerable<UserQuests> Daily => Seen.Where(static quest => quest.Category == QuestCatagory.DAILY);

    /// <summary>The visible quests that aren't daily ones. Of a chain of quests, only one is visible.</summary>
    public IEnumerable<UserQuests> AllTime =>
        Seen.Where(static quest =>
            quest.Category is not (QuestCatagory.DAILY or QuestCatagory.NONE) && (!quest.claim_status || quest.isToDisplay));

    public int ReadyToClaim => Seen.Count(static quest => quest.IsReadyToClaim);

    /// <summary>
    /// The quest that the main menu shows: the one that the player has chosen, or else the first unfinished one, daily quests first. Null
    /// if all quests are finished.
    /// </summary>
    public UserQuests? Tracked => Seen.Where(static quest => !quest.IsFinished)
        .OrderBy(quest => quest.quest_id != _notes.Known.trackingQuestId)
        .ThenBy(static quest => quest.Category != QuestCatagory.DAILY)
        .FirstOrDefault();

    /// <summary>When the daily quests are replaced by new ones, in seconds of the server's time.</summary>
    public long DailyEnd { get; private set; }

    IEnumerable<UserQuests> Seen =>
        _quests.Where(quest => !_game.IsLessonPending(TutorialType.QUESTS) || IsLearning || quest.quest_id == First);

    /// <summary>Whether the lesson about quests is running.</summary>
    bool IsLearning => _game.tutorialManager?.currentTutorialType == TutorialType.QUESTS;

    /// <summary>Returns the seconds until the daily quests are replaced by new ones.</summary>
    public long GetEndTimerForQuest() => _game.serverTimer.RemainingTime(DailyEnd);

    /// <summary>Returns all quests that the player has, including claimed ones.</summary>
    public IReadOnlyList<UserQuests> GetLocalUserQuests() => _quests;

    /// <summary>Whether a quest's time is up. Such a quest stays in the list until the server has sent the new quests.</summary>
    public bool IsOver(UserQuests quest) => quest.end_time > 0 && quest.end_time <= _game.serverTimer.ServerTimeStamp;

    /// <summary>Whether a quest is visible to the player. Before the lesson about quests, only the first one is.</summary>
    public bool IsSeen(UserQuests quest) => Seen.Any(seen => ReferenceEquals(seen, quest));

    /// <summary>Chooses the quest that the main menu shows.</summary>
    public void Track(UserQuests quest)
    {
        _notes.Known.trackingQuestId = quest.quest_id;
        _notes.Save();
        OnQuestDataUpdated.Listeners?.Invoke();
    }

    /// <summary>Claims the reward of a finished quest, and shows it.</summary>
    /// <param name="answered">Called once, with whether the reward was claimed.</param>
    public void Claim(UserQuests quest, Action<bool> answered) =>
        _game.serverGameState.SendAndWait(new ClaimQuestRequest(quest.quest_id, quest.end_time),
            answer => ApplyServerData(quest, answer), answered);

    internal void TellProgress()
    {
        QuestBucketDetails.UpdateCompleteAllProgress(_game.rgVDDataHolder.questBucketDetails, _quests);
        OnQuestDataUpdated.Listeners?.Invoke();
    }

    void ApplyServerData(UserQuests quest, Granted answer)
    {
        quest.claim_status = true;
        _game.metaAnalyticsManager.TriggerQuestEvent(quest);
        if (_game.IsLessonPending(TutorialType.QUESTS)) _game.tutorialManager!.UpdateTutorialLevelStatus(TutorialType.QUESTS);
        // If the quest's time was up just before the claim, this response has no rewards. The player gets them through OwedRewards.
        if (SessionReader.ReadRewards(answer.rewardDetails) is { } rewards)
            RewardScreen.Give(_game, rewards, "quest_claim", boxSource: "Quest");
        // New quests may have replaced the claimed one.
        _game.serverGameState.Refresh<QuestsInfo>();
        OnQuestDataUpdated.Listeners?.Invoke();
    }

    /// <summary>Replaces the quests with those that the server has sent.</summary>
    public void ApplyServerData(QuestsInfo info)
    {
        var game = _game.rgVDDataHolder;
        foreach (var quest in info.quest)
        {
            quest.Details = game.questMainDetails.Find(known => known.QuestId == quest.quest_id) ?? new();
            quest.Bucket = game.questBucketDetails.Find(known => known.QuestBucketId == quest.Details.questBucketID) ?? new();
            quest.Condition = game.questGoalsInfo.Find(known => known.Goalid == quest.Details.GoalID) ?? new();
        }
        // Hide quests that aren't in this configuration. They appear once the game has a newer one.
        (_quests, DailyEnd) = (info.quest.FindAll(static quest => quest.Details.QuestId is not ""), info.daily_end);
        _game.serverGameState.RefreshAt<QuestsInfo>(info.quests_due is 0 ? null : info.quests_due);
        OnQuestDataUpdated.Listeners?.Invoke();
    }
}

/// <summary>The saved choice of the quest that the main menu shows.</summary>
public sealed record QuestNotes
{
    public string trackingQuestId { get; set; } = "";
}
