namespace Rimvale.Game;

/// <summary>The special events, and the actions in them. If two events have the same code, the later one replaces the other.</summary>
public sealed class SpecialEventsManager
{
    /// <summary>Events that end in less than this many seconds aren't offered any more.</summary>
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

    /// <summary>The events that are running.</summary>
    public IEnumerable<RGStreak> RunningEvents =>
        Events.Values.Where(streak => streak.IsOpen(_game.serverTimer.ServerTimeStamp) && GetTimeLeft(streak) >= ShortestTime);

    /// <summary>The event that is running or begins next, or null.</summary>
    public RGStreak? Next =>
        Events.Values.Where(streak => GetTimeLeft(streak) >= ShortestTime).MinBy(static streak => streak.startUTCTimeStamp);

    public long GetTimeLeft(RGStreak streak) => streak.endUTCTimeStamp - _game.serverTimer.ServerTimeStamp;

    /// <summary>Returns the name of the scenery of an event's court.</summary>
    public string SceneryOf(RGStreak streak) => _game.rgVDDataHolder.GetCourtModelWithID(streak.courtId ?? "")?.assetBundleName ?? "";

    /// <summary>Whether the player has joined an event against other players, and hasn't claimed all its prizes yet.</summary>
    public bool HasJoined(RGStreak streak) => _game.gameSessionManager.UserProfile.IsIn(streak);

    /// <summary>
    /// Returns the price of the next match in gems. It is 0 if the player has joined the event. It is also 0 if they have paid for a match
    /// that never began, because the server's response came too late.
    /// </summary>
    public int GetFee(RGStreak streak) => HasJoined(streak) || HasUnplayedMatch(streak) ? 0 : streak.cost;

    /// <summary>
    /// Returns the screen from which the player enters an event. For an event that they play alone, this is the screen to claim the last
    /// match's prizes if there are any left, because the next match resets the player's progress.
    /// </summary>
    public CourtPanel MakeScreen(RGStreak streak) =>
        streak.IsAgainstOthers
            ? new EventDuelsScreen(streak, SceneryOf(streak))
            : MakeLeftPrizes() ?? new SpecialEventStartScreen(streak, SceneryOf(streak));

    /// <summary>
    /// Returns the screen of the event against other players that the player left for a match, or null if there is none. Later calls return
    /// null, until the next such match.
    /// </summary>
    public CourtPanel? TakeReturn()
    {
        var left = _left;
        _left = null;
        if (left is not var (streak, wins)) return null;
        // If the event ended during the match, its prizes are in OwedRewards.
        return GetTimeLeft(streak) > 0 ? new EventDuelsScreen(streak, SceneryOf(streak)) { WinsBefore = wins } : null;
    }

    /// <summary>
    /// Joins an event against other players, and pays for it. Its matches cost nothing from then on. Shortly before the event's end, this
    /// fails, because the player couldn't play a match any more.
    /// </summary>
    public void Join(RGStreak streak, Action<bool> answered)
    {
        if (GetTimeLeft(streak) < ShortestTime)
        {
            TellRefusal(streak);
            answered(false);
            return;
        }
        Enter(streak, _game.gameSessionManager.selectedBallID, _ => _game.gameSessionManager.UserProfile.JoinEvent(streak), answered);
    }

    /// <summary>Starts the search for an opponent on the court of an event.</summary>
    public void FindOpponent(RGStreak streak)
    {
        var court = _game.rgVDDataHolder.itemListInfo.Find(court => court.courtID == streak.courtId)
            ?? _game.rgVDDataHolder.itemListInfo[0];
        new MatchPreparation(_game).PrepareDuel(RGStreak.MakeCourt(court), GetGameStartParametersForKey(streak.code!));
        _left = (streak, (int)_game.gameSessionManager.UserProfile.stats.total_events_won);
        _game.LoadScene(RVConstants.SCENE.VERSES_SCENE);
    }

    /// <summary>Returns the screen with the unclaimed prizes of the last match, or null if there are none.</summary>
    public CourtPanel? MakeLeftPrizes()
    {
        var run = _game.events.Run;
        if (!Events.TryGetValue(run.event_id, out var streak) || !Enumerable.Range(0, streak.mileStones.Count).Any(run.CanTake))
            return null;
        // The server knows the prizes that the player has reached, but not the steps after the last prize. Those are only saved on this
        // machine.
        var steps = run.match_id == _notes.Known.last_match ? _notes.Known.steps : 0;
        return new SpecialEventGameOverScene(streak, SceneryOf(streak), Math.Max(steps, streak.mileStones[run.prizes - 1].milestoneNumber));
    }

    /// <summary>Saves how far the player has come in the current match, for the case that the game is closed before its end.</summary>
    internal void NoteSteps(int steps)
    {
        _notes.Known.steps = steps;
        _notes.Save();
    }

    /// <summary>Returns the parameters for a match of an event.</summary>
    public GameStartParameters GetGameStartParametersForKey(string code) => Fill(new(_game.gameSessionManager), code);

    public GameStartParameters Fill(GameStartParameters parameters, string code)
    {
        var streak = Events[code];
        parameters.InitForSpecialEvent(streak.gameType);
        (parameters.streak, parameters.eventKey) = (streak, code);
        parameters.courtModel = _game.rgVDDataHolder.GetCourtModelWithID(streak.courtId ?? "");
        parameters.PrizePictures = [.. streak.mileStones.Select(prize =>
            _game.CommonBoxTextureManager.GetRewardItemSprite(prize.boxId ?? "") ?? _game.Host.Art["boxes/crate"])];
        if (!parameters.isRegularGame) parameters.singlePlayerRules = streak.MakeRules();
        return parameters;
    }

    /// <summary>
    /// Starts a match of an event that the player plays alone, for its price. The court opens when the server has accepted. If the player
    /// has already paid for a match that never began, it starts at once.
    /// </summary>
    /// <param name="answered">Called once with whether the match starts.</param>
    public void OpenSpecialEvent(string code, Action<bool> answered)
    {
        var parameters = GetGameStartParametersForKey(code);
        if (HasUnplayedMatch(parameters.streak!))
        {
            Begin(parameters);
            answered(true);
            return;
        }
        Enter(
            parameters.streak!,
            parameters.GetLocalBallId(),
            match => _game.events.Run = new() { event_id = code, match_id = match, begun = _game.serverTimer.ServerTimeStamp },
            isEntered =>
            {
                // A player who has stopped waiting can play the match later, without paying again.
                if (isEntered) Begin(parameters);
                answered(isEntered);
            });
    }

    /// <summary>Claims a prize that the player has reached, and shows its contents.</summary>
    /// <param name="place">The index of the prize, from 0.</param>
    /// <param name="answered">Called once with whether the player has got the prize.</param>
    public void Claim(string code, int place, Action<bool> answered)
    {
        var (streak, profile) = (Events[code], _game.gameSessionManager.UserProfile);
        // The screen may still offer a prize whose response came after the player had stopped waiting.
        if (!(streak.IsAgainstOthers ? profile.CanClaim(streak, streak.mileStones[place]) : _game.events.Run.CanTake(place)))
        {
            answered(true);
            return;
        }
        _game.serverGameState.SendAndWait(
            new OpenBoxRequest(place + 1, OpenBoxRequest.Event, entity_id: code),
            answer =>
            {
                if (streak.IsAgainstOthers) _game.gameSessionManager.UserProfile.Claim(streak.mileStones[place].milestoneNumber);
                else _game.events.Run.Take(place);
                if (SessionReader.ReadRewards(answer.rewardDetails) is { } rewards) RewardScreen.Give(_game, rewards, "Special Event");
            },
            answered);
    }

    /// <summary>Whether the player has paid for the last match, but it never began.</summary>
    bool IsMatchUnplayed => _game.events.Run is { MayNotHaveBegun: true } run && run.match_id != _notes.Known.last_match;

    bool HasUnplayedMatch(RGStreak streak) => IsMatchUnplayed && _game.events.Run.event_id == streak.code;

    /// <summary>Pays for an event, or for a match of one that the player plays alone.</summary>
    /// <param name="entered">Called with the match's id, even if the player has stopped waiting.</param>
    /// <param name="answered">Called once with whether the player has entered.</param>
    void Enter(RGStreak streak, string ball, Action<string> entered, Action<bool> answered)
    {
        // Another event's match replaces one that never began. The server gives back what that one has cost.
        var unplayed = IsMatchUnplayed && !streak.IsAgainstOthers ? _game.events.Run.match_id : null;
        _game.serverGameState.SendAndWait(
            new EventEntryRequest(ball, event_id: streak.code, unique_id: unplayed, gems: streak.cost),
            answer =>
            {
                entered(answer.matchId);
                Pay(streak, answer.cost);
            },
            answered,
            (SG_COST_TYPE.CASH, streak.cost),
            () => TellRefusal(streak));
    }

    /// <summary>Tells the player why they can't enter an event: usually because it has just ended.</summary>
    void TellRefusal(RGStreak streak)
    {
        if (GetTimeLeft(streak) >= ShortestTime) _game.serverGameState.TellMismatch();
        else _game.CreateAlertAfterMatch(new("event_over"));
    }

    void Pay(RGStreak streak, int gems)
    {
        var session = _game.gameSessionManager;
        if (gems > 0)
        {
            session.UpdateHUDValues(0, gems, 0, isDeduction: true, "Play an Event", streak.titleText ?? "");
            return;
        }
        session.HudInfo.Add(SG_COST_TYPE.CASH, -gems);
        session.UpdateHUDUI();
    }

    void Begin(GameStartParameters parameters)
    {
        (_notes.Known.last_match, _notes.Known.steps) = (_game.events.Run.match_id, 0);
        _notes.Save();
        new MatchPreparation(_game).Prepare(new(parameters) { Solo = new SpecialEventMatch(_game, parameters.streak!) });
        _game.LoadScene(RVConstants.SCENE.GAMEPLAY);
    }
}

/// <summary>The data about special events that the game saves on this machine.</summary>
public sealed record EventNotes
{
    /// <summary>The id of the match that began last.</summary>
    public string last_match { get; set; } = "";

    /// <summary>The number of steps that the player has passed in the match of <see cref="last_match"/>.</summary>
    public int steps { get; set; }
}
