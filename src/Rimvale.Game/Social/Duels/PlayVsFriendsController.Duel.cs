using static Rimvale.Game.InGameMessageType;

namespace Rimvale.Game;

// The match that two friends have agreed on: both choose their ball, meet in a room, and are home again when one of them has enough.
partial class PlayVsFriendsController
{
    /// <summary>So long both may take until they are ready.</summary>
    public const int SecondsToGetReady = 30;

    /// <summary>Whether the player has left the menu to play with a friend. Back there, they come to their friends.</summary>
    bool _isAmongFriends;

    /// <summary>The match, from the yes until the player is home again.</summary>
    public FriendDuel? Duel { get; private set; }

    /// <summary>The match for which the player is ready, and perhaps the friend isn't.</summary>
    public FriendDuel? Awaited => Duel is { IsReady: true, IsPlayed: false } ? Duel : null;

    /// <summary>The friend is ready, or the player knows their face now.</summary>
    public Signal<Action> OnDuelChanged { get; } = new();

    /// <summary>There will be no match, and the player knows. Whatever screen waits for it closes.</summary>
    public Signal<Action> OnDuelOff { get; } = new();

    /// <summary>Holds back all notices and matches of friends, during the choice of a ball and the opening of a box.</summary>
    public Hold Undisturbed { get; } = new();

    /// <summary>
    /// Whether friends can reach the player, whatever panel is open: only matches, lessons and <see cref="Undisturbed"/> keep them away.
    /// </summary>
    public bool IsReachable =>
        IsInMenu
        && !Undisturbed.IsTaken
        && !game.IsInLesson
        && !game.IsLessonPending(TutorialType.POWER_CARD)
        && MainCanvas.Find(Host) is not null
        // A match would close the question which game the player keeps.
        && Host.Find<FBLoadAccountPanel>() is null;

    bool IsInMenu => game.sceneSwitcher.GetCurrentlyLoadingLevel == RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU);

    /// <summary>Tells the friend that the player won't come.</summary>
    public void CallOff()
    {
        if (Duel is not { } duel) return;
        Duel = null;
        _outbox.Send(duel.Friend, InGameMessage.ConstructCancelPvp(duel.Challenge));
    }

    /// <summary>Asks whether the player wants to call the match off. The answer counts whichever screen is open by then.</summary>
    public void AskToCallOff()
    {
        if (Duel is not { IsPlayed: false } duel)
        {
            OnDuelOff.Tell?.Invoke();
            return;
        }
        game.CreateAlert(new(
            new("Alert_Are_You_Sure_Cancel_Challenge", Parameter: duel.Name),
            [new(RVConstants.Cancel, "Alert_Cancel_Challenge"), new(RVConstants.Try_Again, "Alert_Play_Challenge")], answer =>
            {
                if (answer != RVConstants.Cancel || Duel != duel || duel.IsPlayed) return;
                CallOff();
                OnDuelOff.Tell?.Invoke();
            })
        { Title = "Alert_Cancel_Challenge", IsStillValid = () => Duel == duel && !duel.IsPlayed });
    }

    /// <summary>There will be no match, for the friend doesn't come or can't be reached.</summary>
    public void Fail()
    {
        if (Duel is not { IsPlayed: false }) return;
        CallOff();
        TellOff();
    }

    /// <summary>The player has chosen their ball. Answers whether the friend is still to come.</summary>
    public bool GetReady()
    {
        if (Duel is not { } duel) return false;
        duel.IsReady = _isAmongFriends = true;
        _outbox.Send(duel.Friend, InGameMessage.Of(new PvpMessage(PvpMessage.OnPlayClick, challenge: duel.Challenge)));
        new MatchPreparation(game).PrepareDuel(duel.Court, new GameStartParameters(Session).InitForFriendVsFriend(duel.Room));
        return true;
    }

    /// <summary>Makes what brings both into one room.</summary>
    public FriendMeeting Meet(Multiplayer rooms) => new(game, Duel!, rooms);

    /// <summary>Both are there, and the match begins. The player sees the friend as they know them.</summary>
    public MatchOpponent Recognize(MatchOpponent opponent)
    {
        if (Duel is not { } duel) return opponent;
        duel.IsPlayed = true;
        _outbox.Forget(duel.Friend);
        return duel.Face is { } face ? opponent with { Picture = face, Color = null } : opponent;
    }

    /// <summary>Counts a match that is over. The server does so, too.</summary>
    /// <returns>How many each of both has won against the other.</returns>
    public (int Own, int Friend)? Count(bool hasWon)
    {
        if (Duel is not { } duel || game.FriendRecords.Friends is not { } friends) return null;
        game.FriendRecords.SetFriends([.. friends.Select(it => it.username != duel.Friend ? it
            : hasWon ? it with { won = it.won + 1 }
            : it with { lost = it.lost + 1 })]);
        return game.FriendRecords.Find(duel.Friend) is { } friend ? (friend.won, friend.lost) : null;
    }

    void Begin(string challenge, string friend, string name, WagerGateWayInfo court, bool isChallenger)
    {
        // Both may have asked each other, the friend may be asked in another window, too, and nobody plays two at a time.
        _notices.Remove(notice => notice.Friend == friend);
        if (Pending is not null) TakeBack();
        if (Duel is { IsPlayed: false }) CallOff();
        var duel = Duel = new(challenge, friend, name, court, isChallenger, Clock.RealNow + SecondsToGetReady);
        FindFace(friend, picture =>
        {
            duel.Face = picture;
            OnDuelChanged.Tell?.Invoke();
        });
        FollowDuel();
    }

    void FollowDuel()
    {
        if (Duel is not { IsPlayed: false, IsReady: false } duel) return;
        if (Clock.RealNow >= duel.End)
        {
            // Whom something kept away all the time doesn't know that somebody waited.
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
                OnDuelChanged.Tell?.Invoke();
                break;
            case { message: PvpMessage.OnRoomCreated, roomName: var room }
                when !duel.IsChallenger && duel.Room == "" && Guid.TryParse(room, out _):
                duel.Room = room;
                duel.IsFriendReady = true;
                OnDuelChanged.Tell?.Invoke();
                break;
        }
    }

    void TellOff() =>
        game.CreateAlert(new("your_friend_cancelled_challenge", ["ok"], _ => OnDuelOff.Tell?.Invoke()) { Title = "friend_cancelled" });

    void OnSceneLoaded(string scene)
    {
        if (scene != RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU) || !_isAmongFriends) return;
        _isAmongFriends = false;
        if (Duel is { IsPlayed: true }) Duel = null;
        ShowFriends();
    }

    /// <summary>Leads to the friends, where the player can ask another one.</summary>
    internal void ShowFriends()
    {
        if (Host.Find<FriendsStep>() is not { IsClosing: false } && Host.Find<SocialUIManager>() is not { IsShown: true })
            PlayFlow.Of(Host).OnClickVsFriends();
    }
}
