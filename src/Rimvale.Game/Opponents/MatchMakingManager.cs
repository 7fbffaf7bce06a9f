using static Rimvale.Game.MultiplayerState;
using static Rimvale.Shared.RVAnalytics;

namespace Rimvale.Game;

/// <summary>
/// The search for the current match's opponent. It starts at once, shows the opponent and then loads the match's scene. Whatever happens,
/// it ends exactly once: in the match or in the menu.
/// </summary>
public sealed class MatchMakingManager(MainGameHandler game) : Component
{
    /// <summary>Why the player left without a match.</summary>
    public enum PlayCancelFrom { None, No_Internet_Popup = 7 }

    // The constants below are times in seconds.

    /// <summary>If the server doesn't respond to the first search within this time, the player gets a bot.</summary>
    const float SearchTimeout = 10;

    /// <summary>The timeout for the cards of an opponent who has already sent their name.</summary>
    const float WaitForData = 10;

    /// <summary>If an opponent who is in the room doesn't send their name within this time, the search continues.</summary>
    const float WaitForName = 4;

    /// <summary>
    /// While the player is alone in their room, the game asks the server at this interval whether somebody waits in another room.
    /// </summary>
    const float BetweenQuestions = 1;

    /// <summary>With less time left than this, the game doesn't search again, because entering an opponent's room takes time.</summary>
    const float ShortestSearch = 2;

    const float WaitForScreen = 6;
    const float LookAtOpponent = 1.2f;

    /// <summary>A bot that the server has assigned appears this long after the start of the search at the earliest.</summary>
    const float BotIsFoundAfter = 1;

    /// <summary>After this many opponents have left before play began, the player gets a bot, who stays.</summary>
    const int MaxLeavers = 2;

    const float WayBack = 0.3f;
    const long TimeToConnect = 4;

    /// <summary>The first server version that lets players who wait in a room ask for other rooms.</summary>
    static readonly Version AnswersAgain = new(1, 1);

    readonly CurrentMatch _match = game.match!;
    Multiplayer _rooms = null!;
    PlayerVsPlayer? _session;
    PVPMatchMakingInfo? _details;
    Routine? _waitForBot;
    long _start;
    double _searchEnds;
    bool _isOver;

    /// <summary>
    /// The screen that shows the search and the opponent. Without one, the match begins as soon as the opponent is ready.
    /// </summary>
    public IVersusScreen? Screen { get; init; }

    /// <summary>The player's opponent, or null while the search is still running.</summary>
    public MatchOpponent? Opponent { get; private set; }

    /// <summary>Whether the player can still go back.</summary>
    public bool CanCancel => !_isOver && (Parameters.IsWithFriend || !game.IsLessonPending(TutorialType.ALL));

    /// <summary>The seconds until a bot steps in.</summary>
    float TimeLeft => (float)(_searchEnds - Clock.RealNow);

    GameStartParameters Parameters => _match.Parameters;

    WagerGateWayInfo Court => _match.Court!;

    BotSetUp Bots => new(game, _match, Host.Random);

    /// <summary>Returns to the menu if the player can still go back. Before a match with a friend, the player must confirm that.</summary>
    public void Cancel()
    {
        if (Parameters.IsWithFriend && CanCancel) game.playVsFriendsController.AskToCallOff();
        else LoadMainMenu(PlayCancelFrom.None);
    }

    /// <summary>Ends the search with another player as the opponent.</summary>
    public void OnOpponentDetailsAvailable(MatchOpponent opponent)
    {
        if (!EndSearch()) return;
        // The server has removed both players from its queue. If this opponent leaves early, the player joins the queue again, and this
        // search must not remove them then.
        _details = null;
        _session!.LocalPlayerSelectedCards();
        Run(Begin(opponent));
    }

    protected override void OnCreated()
    {
        _start = game.serverTimer.ServerTimeStampInMilliSec;
        _rooms = Multiplayer.Of(game);
        Listen(_rooms.OnMultiplayerStateChange, OnMultiplayerStateChange);
        game.RVAnalytics.LogEvent(Event.PelloraPlayInitiate, GetEventData());
    }

    protected override void OnStarted()
    {
        HearBackKey();
        new MatchPreparation(game).Validate();
        if (Parameters.IsWithFriend) MeetFriend();
        else FindPvPMatchOnVD();
    }

    protected override void OnDestroyed()
    {
        // Leave the server's queue of players who search. A player who was assigned a bot isn't in the queue.
        if (_details is { bot_override: false } && game.IsActiveInHierarchy) game.serverGameState.EndPVPMatch();
    }

    /// <summary>
    /// Lets the back key cancel the search. Each press removes the handler, so register it again: the player may still decide to wait.
    /// </summary>
    void HearBackKey() => DisposeAtEnd(game.AndroidNativeHandle.Subscribe(nameof(MatchMakingManager), () =>
    {
        HearBackKey();
        Cancel();
    }));

    /// <summary>Waits for the friend with whom the player has arranged the match. No bot replaces them.</summary>
    void MeetFriend()
    {
        if (game.playVsFriendsController.Awaited is null)
        {
            // The match was cancelled while this screen opened. The player already knows.
            LoadMainMenu(PlayCancelFrom.None);
            return;
        }
        _session = PlayerVsPlayer.Begin(game);
        var meeting = Object.Add(game.playVsFriendsController.Meet(_rooms));
        Listen(game.playVsFriendsController.OnDuelOff, () => LoadMainMenu(PlayCancelFrom.None));
        Listen(_session.OnOpponentNameReceived, opponent =>
        {
            meeting.Destroy();
            OnOpponentDetailsAvailable(game.playVsFriendsController.MarkBegun(opponent));
        });
    }

    void FindPvPMatchOnVD()
    {
        WaitForBot(SearchTimeout, Bots.Substitute);
        Ask(null, ProcessPvPMatchDetails);
    }

    /// <param name="room">The room in which the player already waits, if any.</param>
    void Ask(string? room, Action<PVPMatchMakingInfo?> callback)
    {
        var court = Court.ID;
        // Tournament players only meet players of the same tournament class.
        var place = Parameters.gameType == RGGameType.Tournament_Streak ? $"{court}-{game.Tournament.Class!.leagueId}" : court;
        game.serverGameState.GetPVPMatchMakingInfo(place, Parameters.gameType, room, OnceWhileAlive(callback));
    }

    void ProcessPvPMatchDetails(PVPMatchMakingInfo? details)
    {
        if (_isOver) return;
        if (details is null)
        {
            if (game.InternetValidator.IsInternetAvailable) InitBotGame(Bots.Substitute);
            else AskToTryAgain();
            return;
        }
        _searchEnds = Clock.RealNow + details.queue_limit;
        Follow(_match.LeftBy.Count < MaxLeavers ? details : details with { bot_override = true });
    }

    /// <summary>Goes to the room that the server named, or waits for a bot if nobody else is online.</summary>
    void Follow(PVPMatchMakingInfo details)
    {
        _details = details;
        if (details.matchMakeIdentifier is not "") _match.matchId = details.matchMakeIdentifier;
        var searched = (game.serverTimer.ServerTimeStampInMilliSec - _start) / 1000f;
        var wait = details.bot_override ? Math.Clamp(BotIsFoundAfter - searched, 0, BotIsFoundAfter) : Math.Max(0, TimeLeft);
        WaitForBot(wait, details.bot_details);
        if (details.bot_override) return;
        _session = PlayerVsPlayer.Begin(game);
        Listen(_session.OnOpponentNameReceived, OnOpponentDetailsAvailable);
    }

    /// <summary>
    /// Searches again, because the player didn't meet an opponent in the room. Plays against a bot if there is no time left for that.
    /// </summary>
    void SearchAgain()
    {
        if (_isOver) return;
        var bot = _details!.bot_details;
        if (TimeLeft < ShortestSearch)
        {
            InitBotGame(bot);
            return;
        }
        LeaveRoom();
        WaitForBot(TimeLeft, bot);
        Ask(null, details =>
        {
            if (_isOver) return;
            if (details is null) InitBotGame(bot);
            else Follow(details);
        });
    }

    /// <summary>Asks repeatedly whether somebody waits in another room: two players who search at the same moment both open one.</summary>
    IEnumerator<Wait> LookForOtherRooms()
    {
        var room = _match.matchId;
        while (true)
        {
            yield return Wait.RealSeconds(BetweenQuestions);
            if (!IsAlone()) yield break;
            Ask(room, details =>
            {
                if (details is { opponent_details.opponent_ID: not "" } && IsAlone()) Follow(details);
            });
        }

        bool IsAlone() => !_isOver && _match.matchId == room && _rooms.state == ConnectedAsServer;
    }

    void AskToTryAgain()
    {
        _waitForBot?.Stop();
        game.AskToTryAgain(FindPvPMatchOnVD, () => LoadMainMenu(PlayCancelFrom.No_Internet_Popup), this, CanCancel);
    }

    /// <summary>Creates a room, or joins the one in which another player is waiting.</summary>
    void InitRoomOperations(PVPMatchMakingInfo details)
    {
        if (details.opponent_details.opponent_ID is "")
        {
            _rooms.CreateRoom(details.matchMakeIdentifier);
            return;
        }
        // The other player may still be creating the room, so give them a few seconds before joining it.
        var sinceThen = Numbers.Read(details.timestamp) - Numbers.Read(details.opponent_timestamp);
        After(Math.Clamp(TimeToConnect - sinceThen, 0, TimeToConnect), () =>
        {
            if (!_isOver) _rooms.JoinRoom(details.matchMakeIdentifier);
        });
    }

    void OnMultiplayerStateChange(MultiplayerState state)
    {
        if (_isOver || _details is not { } details) return;
        switch (state)
        {
            case NetworkInitialized:
                InitRoomOperations(details);
                break;
            case ConnectionEstablished:
                _waitForBot?.Stop();
                _waitForBot = After(WaitForName, SearchAgain);
                break;
            case ConnectedAsServer when game.ServerCompatibility.ServerVersion >= AnswersAgain:
                Run(LookForOtherRooms());
                break;
            case OpponentDisconnected or RoomCreateFailed or RoomJoinFailed:
                SearchAgain();
                break;
            case ConnectionDropped or RoomDisconnectWithException:
                // Without a connection to the rooms, only a bot can be the opponent.
                InitBotGame(details.bot_details);
                break;
        }
    }

    void WaitForBot(float seconds, BotDetails bot)
    {
        _waitForBot?.Stop();
        _waitForBot = After(seconds, () => InitBotGame(bot));
    }

    void InitBotGame(BotDetails details)
    {
        if (!EndSearch()) return;
        LeaveRoom();
        Run(Steps());

        IEnumerator<Wait> Steps()
        {
            details = details.un is "" ? Bots.Substitute with { bot_profile = details.bot_profile } : Bots.Vary(details);
            Bots.Join(details);
            Picture picture = null!;
            yield return Wait.For(Run(new PlayerPictures(game).FindSoon(details.profile_pic, found => picture = found)));
            yield return Wait.For(Run(Begin(new(
                Parameters.enemyPlayerName, Parameters.enemyTrophies, picture, Parameters.GetEnemyBallId(), Parameters.enemyPlayerCardDatas,
                IsMarked: !game.rgVDDataHolder.RGMasterValues.botChanges))));
        }
    }

    void LeaveRoom()
    {
        _session?.handleExitAfterMatch();
        _session = null;
    }

    /// <summary>Ends the search. Returns false if it had already ended, in which case the caller must do nothing more.</summary>
    bool EndSearch()
    {
        if (_isOver) return false;
        _isOver = true;
        _waitForBot?.Stop();
        return true;
    }

    IEnumerator<Wait> Begin(MatchOpponent opponent)
    {
        Opponent = opponent;
        (Parameters.enemyPlayerName, Parameters.enemyTrophies, Parameters.EnemyPicture) =
            (opponent.Name, opponent.Trophies, opponent.Picture);
        Parameters.extraData.matchMakeTime = game.serverTimer.ServerTimeStampInMilliSec - _start;
        if (Screen is not null)
        {
            var isShown = false;
            Screen.ShowOpponent(opponent, () => isShown = true);
            var end = Clock.RealNow + WaitForScreen;
            yield return Wait.Until(() => isShown || Clock.RealNow >= end);
            yield return Wait.Seconds(LookAtOpponent);
        }
        if (_session is { } session)
        {
            yield return Wait.For(Run(session.WaitForCards(WaitForData)));
            if (session.IsDestroyed) yield break;
        }
        // Don't start the match if an alert says that the game must reload, for instance because the server rejected the player's choice.
        yield return Wait.Until(() => !game.gameSessionManager.IsToldToReload);
        // The versus screen has a transition of its own: it opens onto the match like a curtain.
        game.LoadScene(RVConstants.SCENE.GAMEPLAY, showAnim: Screen is null);
    }

    void LoadMainMenu(PlayCancelFrom reason)
    {
        if (!CanCancel || !EndSearch()) return;
        LeaveRoom();
        game.RVAnalytics.LogEvent(Event.PelloraPlayCancel, [.. GetEventData(), ("cancelledFrom", reason)]);
        Run(Leave());

        IEnumerator<Wait> Leave()
        {
            yield return Wait.Seconds(WayBack);
            yield return Wait.For(game.adManager.ShowInterstitialAd(AdPlacement.OnMatchMakeCancel));
            game.LoadScene(RVConstants.SCENE.MAINMENU);
        }
    }

    (string, object?)[] GetEventData() =>
    [
        ("court", Court.NameForAnalytics),
        ("match_type", Parameters.GetPelloraMatchTypeForAnalytics()),
        ("tournament_id",
            Parameters.gameType == RGGameType.Tournament_Streak ? $"{game.Tournament.Event.code}_{game.Tournament.Timers.Start}" : ""),
        ("selected_ball", game.rgVDDataHolder.GetBallName(game.gameSessionManager.selectedBallID)),
    ];
}
