using static Rimvale.Game.InGameMessageType;

namespace Rimvale.Game;

// The match that two friends have agreed on: both choose their ball, meet in a room, and return to the menu when one of them doesn't want
// another rematch.
partial class PlayVsFriendsController
{
    /// <summary>How long both players have to get ready.</summary>
    public const int SecondsToGetReady = 30;

    /// <summary>Whether the player is playing with a friend. When they return to the menu, it shows their friends.</summary>
    bool _isAmongFriends;

    /// <summary>The match that the player and a friend have agreed on, until the player is back in the menu. Otherwise null.</summary>
    public FriendDuel? Duel { get; private set; }

    /// <summary>The match while the player is ready for it and it hasn't begun yet. Otherwise null.</summary>
    public FriendDuel? Awaited => Duel is { IsReady: true, IsPlayed: false } ? Duel : null;

    /// <summary>The friend is ready, or their picture has been loaded.</summary>
    public Signal<Action> OnDuelChanged { get; } = new();

    /// <summary>The match has been cancelled, and the player knows. Screens that wait for it must close.</summary>
    public Signal<Action> OnDuelOff { get; } = new();

    /// <summary>
    /// While this is held, notices about friends and matches with them have to wait: on screens that show rewards, and during the choice of
    /// a ball for a match with a friend.
    /// </summary>
    public Hold Undisturbed { get; } = new();

    /// <summary>
    /// Held while the player chooses a ball for any other match. Notices about friends have to wait, and friends see that the player is
    /// busy.
    /// </summary>
    public Hold ChoosingBall { get; } = new();

    /// <summary>
    /// Whether friends see the player as in a match: during matches, lessons and the choice of a ball. When a match with a friend is called
    /// off, this ends at once, because the player may have left the computer and not close the alert for hours.
    /// </summary>
    public bool IsPlaying =>
        ChoosingBall.IsTaken
        || Duel is { IsOpened: true }
        || (!_isAmongFriends && !IsInMenu && !IsIn(RVConstants.SCENE.LAUNCH));

    /// <summary>
    /// Whether the player can see notices from friends and begin a match with them. Matches, lessons, <see cref="ChoosingBall"/> and
    /// <see cref="Undisturbed"/> prevent that. Open panels don't, except <see cref="FBLoadAccountPanel"/>.
    /// </summary>
    public bool IsReachable =>
        IsInMenu
        && !ChoosingBall.IsTaken
        && !Undisturbed.IsTaken
        && !game.IsInLesson
        && !game.IsLessonPending(TutorialType.POWER_CARD)
        && MainCanvas.Find(Host) is not null
        // A match would close the panel that asks which saved game the player wants to keep.
        && Host.Find<FBLoadAccountPanel>() is null;

    bool IsInMenu => IsIn(RVConstants.SCENE.MAINMENU);

    /// <summary>Cancels the match, and notifies the friend.</summary>
    public void CallOff()
    {
        if (Duel is not { } duel) return;
        Duel = null;
        _outbox.Send(duel.Friend, InGameMessage.ConstructCancelPvp(duel.Challenge));
    }

    /// <summary>Asks the player whether to cancel the match. The answer counts even if another screen is open by then.</summary>
    public void AskToCallOff()
    {
        if (Duel is not { IsPlayed: false } duel)
        {
            OnDuelOff.Listeners?.Invoke();
            return;
        }
        game.CreateAlert(new(
            new("Alert_Are_You_Sure_Cancel_Challenge", Parameter: duel.Name),
            [new(RVConstants.Cancel, "Alert_Cancel_Challenge"), new(RVConstants.Try_Again, "Alert_Play_Challenge")], answer =>
            {
                if (answer != RVConstants.Cancel || Duel != duel || duel.IsPlayed) return;
                CallOff();
                OnDuelOff.Listeners?.Invoke();
            })
        {
            Title = "Alert_Cancel_Challenge", BackAnswer = RVConstants.Try_Again, IsStillValid = () => Duel == duel && !duel.IsPlayed,
        });
    }

    /// <summary>
    /// Cancels the match and tells the player, because one of the two wasn't ready in time or the connection to the match room failed.
    /// </summary>
    public void Fail()
    {
        if (Duel is not { IsPlayed: false }) return;
        CallOff();
        TellOff();
    }

    /// <summary>
    /// Tells the friend that the player has chosen their ball, and prepares the match. Returns false if the match has been cancelled.
    /// </summary>
    public bool GetReady()
    {
        if (Duel is not { } duel) return false;
        duel.IsReady = _isAmongFriends = true;
        _outbox.Send(duel.Friend, InGameMessage.Of(new PvpMessage(PvpMessage.OnPlayClick, challenge: duel.Challenge)));
        new MatchPreparation(game).PrepareDuel(duel.Court, new GameStartParameters(Session).InitForFriendVsFriend(duel.Room));
        return true;
    }

    /// <summary>Creates the component that brings both players into the same room.</summary>
    public FriendMeeting Meet(Multiplayer rooms) => new(game, _watch, Duel!, rooms);

    /// <summary>Marks the match as begun. Returns the opponent with the friend's own picture, if the player's game has it.</summary>
    public MatchOpponent MarkBegun(MatchOpponent opponent)
    {
        if (Duel is not { } duel) return opponent;
        duel.IsPlayed = true;
        _outbox.Forget(duel.Friend);
        return duel.Face is { } face ? opponent with { Picture = face, Color = null } : opponent;
    }

    /// <summary>
    /// Adds the result of a finished match to the player's record against the friend. The server does the same by itself.
    /// </summary>
    /// <returns>How often the player and the friend have won against each other, or null if that is unknown.</returns>
    public (int Own, int Friend)? RecordMatch(bool hasWon)
    {
        if (Duel is not { } duel || game.FriendRecords.Friends is not { } friends) return null;
        game.FriendRecords.SetFriends([.. friends.Select(it => it.Id != duel.Friend ? it
            : hasWon ? it with { won = it.won + 1 }
            : it with { lost = it.lost + 1 })]);
        return game.FriendRecords.Find(duel.Friend) is { } friend ? (friend.won, friend.lost) : null;
    }

    void Begin(string challenge, string friend, string name, WagerGateWayInfo court, bool isChallenger)
    {
        // Both players may have challenged each other, but they can only play one match. So cancel everything else first. If the friend has
        // accepted the player's challenge, TakeBack also closes that challenge in the friend's other windows.
        _notices.Remove(notice => notice.Friend == friend);
        if (Pending is not null) TakeBack();
        if (Duel is { IsPlayed: false }) CallOff();
        var duel = Duel = new(challenge, friend, name, court, isChallenger, Clock.RealNow + SecondsToGetReady);
        FindFace(friend, picture =>
        {
            duel.Face = picture;
            OnDuelChanged.Listeners?.Invoke();
        });
        FollowDuel();
    }

    void FollowDuel()
    {
        if (Duel is not { IsPlayed: false, IsReady: false } duel) return;
        if (Clock.RealNow >= duel.End)
        {
            // If the choice of a ball hasn't opened in time, the player doesn't know of the match yet. So cancel the match without an
            // alert.
            if (duel.IsOpened) Fail();
            else CallOff();
        }
        else if (!duel.IsOpened && IsReachable && !game.Holds.TouchLock.IsTaken)
        {
            duel.IsOpened = true;
            if (IsAffordable(duel.Court)) Run(Open(duel));
            else
            {
                CallOff();
                game.CreateAlert(new("Alert_Dont_Have_Enough_Coins"));
            }
        }
    }

    IEnumerator<Wait> Open(FriendDuel duel)
    {
        using var touches = game.Holds.TouchLock.Take();
        game.ClearPopups();
        RVPopupCanvas.Of(Host).DestroyPopup();
        foreach (var load in FriendBallChoice.LoadAll(game)) yield return Wait.For(load);
        if (Duel == duel) PlayFlow.Of(Host).Open(new FriendBallChoice(duel));
    }

    void OnDuelMessage(string friend, InGameMessage message)
    {
        if (Duel is not { IsPlayed: false } duel || duel.Friend != friend) return;
        var word = message.ReadPvpMessage();
        // A repeated message may be about an earlier match.
        if (word is { challenge: { Length: > 0 } challenge } && challenge != duel.Challenge) return;
        switch (message.messageType == FvsFQuit ? new(PvpMessage.OnQuit) : word)
        {
            case { message: PvpMessage.OnQuit }:
                Duel = null;
                TellOff();
                break;
            case { message: PvpMessage.OnPlayClick }:
                duel.IsFriendReady = true;
                OnDuelChanged.Listeners?.Invoke();
                break;
            case { message: PvpMessage.OnRoomCreated, roomName: var room }
                when !duel.IsChallenger && duel.Room == "" && Guid.TryParse(room, out _):
                duel.Room = room;
                duel.IsFriendReady = true;
                OnDuelChanged.Listeners?.Invoke();
                break;
        }
    }

    bool IsIn(RVConstants.SCENE scene) => game.sceneSwitcher.GetCurrentlyLoadingLevel == RVConstants.GetSceneNameWithSceneType(scene);

    void TellOff() =>
        game.CreateAlert(new("your_friend_cancelled_challenge", ["ok"], _ => OnDuelOff.Listeners?.Invoke()) { Title = "friend_cancelled" });

    void OnSceneLoaded(string scene)
    {
        if (scene != RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU) || !_isAmongFriends) return;
        _isAmongFriends = false;
        if (Duel is { IsPlayed: true }) Duel = null;
        ShowFriends();
    }

    /// <summary>
    /// Opens the screen with the player's friends, unless it is open already, so that the player can challenge somebody else.
    /// </summary>
    internal void ShowFriends()
    {
        if (Host.Find<FriendsStep>() is not { IsClosing: false } && Host.Find<SocialUIManager>() is not { IsShown: true })
            PlayFlow.Of(Host).OnClickVsFriends();
    }
}
