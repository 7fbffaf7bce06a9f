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

    /// <summary>There will be no match, and the player knows.</summary>
    public Signal<Action> OnDuelOff { get; } = new();

    /// <summary>The player chooses a ball: no friend leads them away from there.</summary>
    public Hold ChoosesBall { get; } = new();

    /// <summary>Whether friends may speak to the player: they are in the menu, and neither in a lesson nor on their way to a match.</summary>
    public bool IsAtHome =>
        game.sceneSwitcher.GetCurrentlyLoadingLevel == RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU)
        && !ChoosesBall.IsTaken
        && !game.IsInLesson
        && !game.IsIn(TutorialType.POWER_CARD)
        && MainCanvas.Find(Host) is { Covered.IsTaken: false };

    /// <summary>Tells the friend that the player won't come.</summary>
    public void CallOff()
    {
        if (Duel is not { } duel) return;
        Duel = null;
        Chat.SendMessageToUser(duel.Friend, InGameMessage.ConstructCancelPvp().Write());
    }

    /// <summary>Asks whether the player wants to leave the friend alone.</summary>
    /// <param name="left">Called when they do. The friend knows by then.</param>
    public void AskToCallOff(Action left)
    {
        if (Duel is not { } duel) return;
        game.CreateAlert(new(
            new("Alert_Are_You_Sure_Cancel_Challenge", Parameter: duel.Name), [new(RVConstants.Cancel, "Alert_Cancel_Challenge"), new(RVConstants.Try_Again, "Alert_Play_Challenge")], answer =>
            {
                if (answer != RVConstants.Cancel || Duel != duel || duel.IsPlayed) return;
                CallOff();
                left();
            })
        { Title = "Alert_Cancel_Challenge", Holds = () => Duel == duel && !duel.IsPlayed });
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
        Chat.SendMessageToUser(duel.Friend, InGameMessage.Of(new PvpMessage(PvpMessage.OnPlayClick)).Write());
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
        return duel.Face is { } face ? opponent with { Picture = face, Color = null } : opponent;
    }

    /// <summary>Counts a match that is over. The server does so, too.</summary>
    /// <returns>How many each of both has won against the other.</returns>
    public (int Own, int Friend)? Count(bool hasWon)
    {
        if (Duel is not { } duel || game.FriendsBook.Friends is not { } friends) return null;
        game.FriendsBook.Take([.. friends.Select(it => it.username != duel.Friend ? it : hasWon ? it with { won = it.won + 1 } : it with { lost = it.lost + 1 })]);
        return game.FriendsBook.Find(duel.Friend) is { } friend ? (friend.won, friend.lost) : null;
    }

    void Begin(string friend, string name, WagerGateWayInfo court, bool isChallenger)
    {
        // Both may have asked each other, the friend may be asked in another window, too, and nobody plays two at a time.
        _notices.Remove(notice => notice.Friend == friend);
        if (Pending is not null) TakeBack();
        if (Duel is { IsPlayed: false }) CallOff();
        var duel = Duel = new(friend, name, court, isChallenger, Clock.RealNow + SecondsToGetReady);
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
        else if (!duel.IsOpened && IsAtHome && !game.Holds.Touches.IsTaken)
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
        using var touches = game.Holds.Touches.Take();
        game.ClearPopups();
        RVPopupCanvas.Of(Host).DestroyPopup();
        foreach (var load in FriendBallChoice.LoadAll(game)) yield return Wait.For(load);
        if (Duel == duel) PlayFlow.Of(Host).Open(new FriendBallChoice(duel));
    }

    void OnDuelMessage(string friend, InGameMessage message)
    {
        if (Duel is not { IsPlayed: false } duel || duel.Friend != friend) return;
        switch (message.messageType == FvsFQuit ? new(PvpMessage.OnQuit) : message.ReadPvpMessage())
        {
            case { message: PvpMessage.OnQuit }:
                Duel = null;
                TellOff();
                break;
            case { message: PvpMessage.OnPlayClick }:
                duel.IsFriendReady = true;
                OnDuelChanged.Tell?.Invoke();
                break;
            case { message: PvpMessage.OnRoomCreated, roomName: var room } when !duel.IsChallenger && duel.Room == "" && Guid.TryParse(room, out _):
                duel.Room = room;
                duel.IsFriendReady = true;
                OnDuelChanged.Tell?.Invoke();
                break;
        }
    }

    void TellOff() => game.CreateAlert(new("your_friend_cancelled_challenge", ["ok"], _ => OnDuelOff.Tell?.Invoke()) { Title = "friend_cancelled" });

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
        if (Host.Find<FriendsStep>() is not { IsClosing: false } && Host.Find<SocialUIManager>() is not { IsShown: true }) PlayFlow.Of(Host).OnClickVsFriends();
    }
}
