namespace Rimvale.Game;

/// <summary>
/// The challenges between the player and their friends: the one that waits for its answer, and the match that both have agreed on. Nothing that another game
/// says is taken for more than it can know: ids and courts are looked up, and a yes counts only for the challenge that is open.
/// </summary>
public sealed partial class PlayVsFriendsController(MainGameHandler game) : Component
{
    /// <summary>So long a challenge waits for its answer.</summary>
    public const int ChallengeSeconds = 180;

    /// <summary>So much longer than the friend the player waits, for an answer may still be on its way.</summary>
    const int Way = 3;

    FriendsWatch _watch = null!;

    /// <summary>What is known of the friends.</summary>
    public FriendsManager friendsManager { get; } = new();

    /// <summary>The player's challenge that waits for its answer.</summary>
    public FriendRequestSentData? Pending { get; private set; }

    /// <summary>The player has sent a challenge, or one has come to its end.</summary>
    public Signal<Action> onChallengesChanged { get; } = new();

    long Now => game.serverTimer.ServerTimeStampInMilliSec;

    ChatController Chat => game.chatServiceHelper.chatController;

    GameSessionManager Session => game.gameSessionManager;

    /// <summary>Lets the player choose the court on which they challenge a friend. Another challenge that still waits must go first.</summary>
    /// <param name="friend">The friend's id at the chat.</param>
    /// <param name="name">The friend's name.</param>
    public void ChallengeFriend(string friend, string name)
    {
        if (Pending is not { } last)
        {
            ChooseCourt(friend, name);
            return;
        }
        game.CreateAlert(new(new("challenge_waits", Parameter: last.name), [new("no", "Alert_Cancel_Challenge"), new("yes", "challenge_keep")], answer =>
        {
            if (answer != RVConstants.No) return;
            if (Pending == last) TakeBack();
            ChooseCourt(friend, name);
        })
        { Title = "Alert_Cancel_Challenge" });
    }

    protected override void OnCreated()
    {
        _watch = Object.Add(new FriendsWatch(game, friendsManager));
        Listen(_watch.onMessageReceived, OnMessageReceived);
    }

    protected override void OnFrame()
    {
        if (Pending is { } challenge && Now > challenge.epochTime + (ChallengeSeconds + Way) * 1000L) End(challenge);
    }

    protected override void OnQuitting()
    {
        if (Pending is not null) TakeBack();
    }

    void ChooseCourt(string friend, string name)
    {
        if (!friendsManager.IsFriendOnline(friend))
        {
            game.CreateAlert(new("Alert_Friend_must_online_to_challenge"));
            return;
        }
        // They may have come further since they told last.
        _watch.GetMaxCourtUnlocked(friend);
        PlayFlow.Of(Host).ChooseCourt(new(() => friendsManager.GetUnlockedCourtCount(friend), "challenge", court => Send(friend, name, court)));
    }

    /// <summary>Sends a challenge. Answers whether it is on its way.</summary>
    bool Send(string friend, string name, WagerGateWayInfo court)
    {
        var fee = court.Cost[0].Coins;
        var challenge = new PvpRequestModel
        {
            userName = Session.ProfileName,
            FriendName = name,
            userId = Session.UserID,
            uiText = "wants_to_play",
            stageInfoUiText = $"has_challenged_you-{(fee >= 1000 ? $"{fee / 1000}K" : fee)}",
            rommName = "SendingRequest",
            satgeID = court.ID,
            retryUserId = friend,
            requestId = $"{Now}",
        }.Begin();
        var message = InGameMessage.About(InGameMessageType.PvpRequest, new(InGameNotificationType.PvpRequest, ChallengeSeconds), challenge);
        if (!Chat.SendPrivateMessage(friend, message.Write())) return false;
        Pending = new(friend, long.Parse(challenge.requestId, System.Globalization.CultureInfo.InvariantCulture), name, court);
        onChallengesChanged.Tell?.Invoke();
        return true;
    }

    /// <summary>Takes the challenge back that waits for its answer.</summary>
    void TakeBack()
    {
        var challenge = Pending!;
        Chat.SendMessageToUser(challenge.userId, new InGameMessage(InGameMessageType.FvsFForceQuit, $"{challenge.epochTime}").Write());
        End(challenge);
    }

    void End(FriendRequestSentData challenge)
    {
        if (Pending != challenge) return;
        Pending = null;
        onChallengesChanged.Tell?.Invoke();
    }

    void OnMessageReceived(string friend, InGameMessage message)
    {
        switch (message.messageType)
        {
            case InGameMessageType.PvpRejected or InGameMessageType.PvpTimeOut when FindAnswered(friend, message) is { } challenge: End(challenge); break;
        }
    }

    /// <summary>The open challenge, if this friend answers that one.</summary>
    FriendRequestSentData? FindAnswered(string friend, InGameMessage message) =>
        Pending is { } challenge && challenge.userId == friend && message.ReadChallenge()?.requestId == $"{challenge.epochTime}" ? challenge : null;
}
