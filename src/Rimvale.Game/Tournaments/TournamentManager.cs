namespace Rimvale.Game;

/// <summary>The tournament as it concerns the player: where it stands, how far they have come, and what they can do there.</summary>
public sealed class TournamentManager(MainGameHandler game)
{
    readonly KnownPart<TournamentInfo> _info = game.SessionParts.Register(new TournamentInfo());
    bool _isToReturn;
    long _toldPrize;

    /// <summary>The player has come to another state, or the server knows more.</summary>
    public Signal<Action> OnChanged { get; } = new();

    /// <summary>Knows how the others do.</summary>
    public TournamentApiHandler Api { get; set; } = new(game);

    /// <summary>Whether there is one that players look forward to, play or look back on.</summary>
    public bool IsListed =>
        game.rgVDDataHolder.tournamentStreak is not null && Timers is var timers && (timers.CanShowCommingSoon || timers.IsTournamentExist);

    public string Name => Event.titleText ?? "";

    public RGStreak Event => game.rgVDDataHolder.tournamentStreak!;

    /// <summary>Where it stands at this moment.</summary>
    public TournamentTimers Timers => new(Event, Now);

    /// <summary>How far the player has come in the one that they joined last.</summary>
    public TournamentInfo Info => _info.Known;

    public TournamentState State => Info.GetState(Timers);

    /// <summary>The class in which the player plays, or would play.</summary>
    public TournamentData? Class => Event.tournamentModel.FindClass(State == TournamentState.NotEnrolled ? League : Info.leagueID);

    /// <summary>Whether the player's league is good enough.</summary>
    public bool IsOpenToPlayer => Event.tournamentModel.IsOpenTo(League);

    /// <summary>Whether the player isn't in it and can't join any more. They can see how the others do, and when the next one begins.</summary>
    public bool IsLookingOn => Info.IsLookingOn(Timers);

    /// <summary>The round whose places the player can see, and whether they are the last ones. Between the rounds nobody has a place.</summary>
    public (int Round, bool AreLast)? Places =>
        State is TournamentState.Playing or TournamentState.Finished || IsLookingOn && !Timers.IsAnyAwaited
            ? (ShownRound, AreFinalPlacesKnown)
            : null;

    /// <summary>Whether its last places are known.</summary>
    public bool AreFinalPlacesKnown => Now >= Timers.End + TournamentTimers.TOURNAMENT_RESULT_WAITING_TIME;

    /// <summary>The player's round, or the one that they look at.</summary>
    public int ShownRound => IsLookingOn ? Timers.ShownRound : Info.index;

    /// <summary>Whether a press on Play leads to a match, or to the way in.</summary>
    public bool CanPlay => State == TournamentState.Playing ? MatchesLeft > 0 : IsOpenToPlayer && Info.CanJoin(Timers);

    /// <summary>The matches that are left to the player in this round.</summary>
    public int MatchesLeft => Math.Max(0, (Class?.GetMatches(Info.index) ?? 0) - Info.playCount);

    /// <summary>The player's place has brought them a box, which they haven't opened yet.</summary>
    public bool HasPrize => State == TournamentState.Finished && !Info.rewardClaimed;

    public long Now => game.serverTimer.ServerTimeStamp;

    string League => game.league.currentLeagueId;

    GameSessionManager Session => game.gameSessionManager;

    /// <summary>Joins today's round, for the first time or again. The fee is paid when the server agrees.</summary>
    /// <param name="joined">Called when the player is in.</param>
    public void Join(Action joined)
    {
        var (timers, league, fee) = (Timers, League, Class!.tournamentEntryAmount);
        game.serverGameState.SendAndWait(
            new JoinTournamentRequest(timers.Start, timers.CurrentRound, fee),
            answer =>
            {
                if (answer is null) return;
                Info.Join(timers.Start, timers.CurrentRound, league);
                Session.UpdateHUDValues(fee, 0, 0, isDeduction: true, game.GetText(RVConstants.Tournament_Enrollement), Name);
                OnChanged.Tell?.Invoke();
                joined();
            });
    }

    /// <summary>Orders the next match. It is played on the newest court that the player has.</summary>
    public void PrepareMatch()
    {
        new MatchPreparation(game).PrepareDuel(
            Class!.MakeCourt(Session.MaxUnlockedCourt ?? game.rgVDDataHolder.itemListInfo[0]),
            new GameStartParameters(Session).InitForTournament());
        _isToReturn = true;
    }

    /// <summary>A match begins. From now on it counts, whatever happens.</summary>
    public void CountMatch() => Info.playCount++;

    /// <summary>Whether the player left the tournament for a match and wants to be back there. They are taken to be, from now on.</summary>
    public bool TakeReturn()
    {
        var isToReturn = _isToReturn;
        _isToReturn = false;
        return isToReturn;
    }

    /// <summary>Whether a prize waits of which the player hasn't heard since the game was started. From then on they have.</summary>
    public bool TakePrizeNews()
    {
        if (!HasPrize || !IsListed || _toldPrize == Info.startTime) return false;
        _toldPrize = Info.startTime;
        return true;
    }

    /// <summary>Opens the box that the player's place has brought.</summary>
    public void Claim() => game.serverGameState.SendAndWait(
        new ClaimTournamentPrizeRequest(Info.startTime),
        answer =>
        {
            if (answer is null) return;
            Info.rewardClaimed = true;
            OnChanged.Tell?.Invoke();
            // If the places were shown until a moment before, the prize is among those that the player is owed.
            if (SessionReader.ReadRewards(answer.rewardDetails) is { } rewards) RewardScreen.Give(game, rewards, "tournament");
        });

    /// <summary>Asks the server for results that must be known by now.</summary>
    public void AskForResults()
    {
        if (State == TournamentState.Waiting && !Timers.IsAwaited(Info.index))
            game.serverGameState.RefreshQuietly<TournamentInfo>(() => OnChanged.Tell?.Invoke());
    }
}
