namespace Rimvale.Game;

/// <summary>The special events by their codes, and the way into them. Of two with one code, the later counts.</summary>
public sealed class SpecialEventsManager
{
    /// <summary>An event that ends sooner has no poster any more, in seconds.</summary>
    const long ShortestTime = 5;

    readonly MainGameHandler _game;
    readonly LocalNotes<EventNotes> _notes;
    (RGStreak Streak, int Wins)? _left;

    public SpecialEventsManager(List<RGStreak> events, MainGameHandler game)
    {
        (_game, _notes) = (game, new(game, "Events"));
        foreach (var streak in events)
            if (streak.code is { } code)
                Events[code] = streak;
    }

    public OrderedDictionary<string, RGStreak> Events { get; } = [];

    /// <summary>Those that are on.</summary>
    public IEnumerable<RGStreak> OpenEvents =>
        Events.Values.Where(streak => streak.IsOpen(_game.serverTimer.ServerTimeStamp) && GetTimeLeft(streak) >= ShortestTime);

    /// <summary>The one that is on or begins next, if it is known.</summary>
    public RGStreak? Next =>
        Events.Values.Where(streak => GetTimeLeft(streak) >= ShortestTime).MinBy(static streak => streak.startUTCTimeStamp);

    public long GetTimeLeft(RGStreak streak) => streak.endUTCTimeStamp - _game.serverTimer.ServerTimeStamp;

    /// <summary>The scenery of the court that an event is played on.</summary>
    public string SceneryOf(RGStreak streak) => _game.rgVDDataHolder.GetCourtModelWithID(streak.courtId ?? "")?.assetBundleName ?? "";

    /// <summary>Whether the player has paid for an event against others, and goes on in it.</summary>
    public bool HasJoined(RGStreak streak) => _game.gameSessionManager.UserProfile.IsIn(streak);

    /// <summary>The gems that the next match of an event costs. One that was paid and never began, since the game was closed before the server answered, is still good.</summary>
    public int GetFee(RGStreak streak) => HasJoined(streak) || HasUnplayedMatch(streak) ? 0 : streak.cost;

    /// <summary>The screen that leads into an event. Prizes of the last match are taken first, for the next one begins from nothing.</summary>
    public CourtPanel MakeScreen(RGStreak streak) =>
        streak.IsAgainstOthers
            ? new EventDuelsScreen(streak, SceneryOf(streak))
            : MakeLeftPrizes() ?? new SpecialEventStartScreen(streak, SceneryOf(streak));

    /// <summary>The event that the player left for a match, with how it stood then. They are taken to be back there, from now on.</summary>
    public CourtPanel? TakeReturn()
    {
        var left = _left;
        _left = null;
        if (left is not var (streak, wins)) return null;
        // If it ended during the match, its prizes are among those that the player is owed.
        return GetTimeLeft(streak) > 0 ? new EventDuelsScreen(streak, SceneryOf(streak)) { WinsBefore = wins } : null;
    }

    /// <summary>Pays for an event against others. From then on its matches cost nothing.</summary>
    public void Join(RGStreak streak, Action<bool> answered) => _game.serverGameState.SendAndWait(
        new EventEntryRequest(_game.gameSessionManager.selectedBallID, event_id: streak.code, gems: streak.cost),
        answer =>
        {
            _game.gameSessionManager.UserProfile.JoinEvent(streak);
            Pay(streak, answer.cost);
        },
        answered);

    /// <summary>Looks for an opponent on the court of an event.</summary>
    public void FindOpponent(RGStreak streak)
    {
        var court = _game.rgVDDataHolder.itemListInfo.Find(court => court.courtID == streak.courtId)
            ?? _game.rgVDDataHolder.itemListInfo[0];
        new MatchPreparation(_game).PrepareDuel(RGStreak.MakeCourt(court), GetGameStartParametersForKey(streak.code!));
        _left = (streak, (int)_game.gameSessionManager.UserProfile.stats.total_events_won);
        _game.LoadScene(RVConstants.SCENE.VERSES_SCENE);
    }

    /// <summary>What the last match has brought and the player hasn't taken yet.</summary>
    public CourtPanel? MakeLeftPrizes()
    {
        var run = _game.events.Run;
        if (!Events.TryGetValue(run.event_id, out var streak) || !Enumerable.Range(0, streak.mileStones.Count).Any(run.CanTake))
            return null;
        // The server knows the prizes that were passed, but not the steps after them.
        var steps = run.match_id == _notes.Known.last_match ? _notes.Known.steps : 0;
        return new SpecialEventGameOverScene(streak, SceneryOf(streak), Math.Max(steps, streak.mileStones[run.prizes - 1].milestoneNumber));
    }

    /// <summary>Saves how far the player has come in the current match, for the case that the game is closed before its end.</summary>
    internal void NoteSteps(int steps)
    {
        _notes.Known.steps = steps;
        _notes.Save();
    }

    /// <summary>Makes the order for a match of an event.</summary>
    public GameStartParameters GetGameStartParametersForKey(string code) => Fill(new(_game.gameSessionManager), code);

    public GameStartParameters Fill(GameStartParameters order, string code)
    {
        var streak = Events[code];
        order.InitForSpecialEvent(streak.gameType);
        (order.streak, order.eventKey) = (streak, code);
        order.courtModel = _game.rgVDDataHolder.GetCourtModelWithID(streak.courtId ?? "");
        order.PrizePictures = [.. streak.mileStones.Select(prize =>
            _game.CommonBoxTextureManager.GetRewardItemSprite(prize.boxId ?? "") ?? _game.Host.Art["boxes/crate"])];
        if (!order.isRegularGame) order.singlePlayerRules = streak.MakeRules();
        return order;
    }

    /// <summary>Enters a match of an event that one plays alone, for its fee. The court opens when the server agrees.</summary>
    /// <param name="answered">Hears once whether it does.</param>
    public void OpenSpecialEvent(string code, Action<bool> answered)
    {
        var order = GetGameStartParametersForKey(code);
        if (HasUnplayedMatch(order.streak!))
        {
            Begin(order, new(_game.events.Run.match_id, cost: 0));
            answered(true);
            return;
        }
        _game.serverGameState.SendAndWait(
            new EventEntryRequest(order.GetLocalBallId(), event_id: code, gems: order.streak!.cost),
            answer => Begin(order, answer),
            answered);
    }

    /// <summary>Takes a prize that the player has passed, and opens it.</summary>
    /// <param name="place">Its place on the way, from 0.</param>
    /// <param name="answered">Hears once whether they have it.</param>
    public void Claim(string code, int place, Action<bool> answered) => _game.serverGameState.SendAndWait(
        new OpenBoxRequest(place + 1, OpenBoxRequest.Event, entity_id: code),
        answer =>
        {
            if (Events[code].IsAgainstOthers) _game.gameSessionManager.UserProfile.Claim(Events[code].mileStones[place].milestoneNumber);
            else _game.events.Run.Take(place);
            if (SessionReader.ReadRewards(answer.rewardDetails) is { } rewards) RewardScreen.Give(_game, rewards, "Special Event");
        },
        answered);

    bool HasUnplayedMatch(RGStreak streak) =>
        _game.events.Run is { match_id: not "", is_over: false, prizes: 0 } run && run.event_id == streak.code
        && run.match_id != _notes.Known.last_match;

    void Pay(RGStreak streak, int gems)
    {
        if (gems > 0) _game.gameSessionManager.UpdateHUDValues(0, gems, 0, isDeduction: true, "Play an Event", streak.titleText ?? "");
    }

    void Begin(GameStartParameters order, EventEntered answer)
    {
        Pay(order.streak!, answer.cost);
        _game.events.Run = new() { event_id = order.eventKey, match_id = answer.matchId, begun = _game.serverTimer.ServerTimeStamp };
        (_notes.Known.last_match, _notes.Known.steps) = (answer.matchId, 0);
        _notes.Save();
        new MatchPreparation(_game).Prepare(new(order) { Solo = new SpecialEventMatch(_game, order.streak!) });
        _game.LoadScene(RVConstants.SCENE.GAMEPLAY);
    }
}

/// <summary>What this machine knows of special events.</summary>
public sealed record EventNotes
{
    /// <summary>The match that began last.</summary>
    public string last_match { get; set; } = "";

    /// <summary>The steps that the player has passed in that match.</summary>
    public int steps { get; set; }
}
