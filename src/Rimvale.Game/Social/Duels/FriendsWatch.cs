namespace Rimvale.Game;

/// <summary>
/// The connection between the player's game and their friends' games. It subscribes to the friends' status, tells them how many courts the
/// player has reached, and passes on their messages. Messages from strangers are not passed on. The signals identify friends by
/// <see cref="VdFriendInfo.Id"/>, because their user ids can change between two messages about the same match.
/// </summary>
public sealed class FriendsWatch(MainGameHandler game, FriendsManager friends) : Component
{
    /// <summary>The delay before the list of friends is requested again after a failure, in real seconds.</summary>
    const float Pause = 5;

    /// <summary>The minimum time between two checks whether the sender of a message has become a friend, in real seconds.</summary>
    const double BetweenLooks = 20;

    const int MaxUnread = 50;

    readonly List<(string Sender, string Text)> _unread = [];
    bool _isAsking;
    double _nextLook;

    /// <summary>A friend's id, and a message from their game.</summary>
    public Signal<Action<string, InGameMessage>> onMessageReceived { get; } = new();

    /// <summary>A friend's game may have just connected, and may have missed messages before.</summary>
    public Signal<Action<string>> OnReachable { get; } = new();

    /// <summary>A friend who seemed to be offline or in a match is online now.</summary>
    public Signal<Action<string>> OnCame { get; } = new();

    ChatController Chat => game.chatServiceHelper.chatController;

    /// <summary>Asks a friend's game how many courts they have reached.</summary>
    public void GetMaxCourtUnlocked(string userId) =>
        Chat.SendMessageToUser(userId, new InGameMessage(InGameMessageType.RequestMaxUnlockedCourt, "MaxUnlockedCourt").Write());

    protected override void OnCreated()
    {
        Listen(Chat.OnConnectionSuccess, () =>
        {
            friends.IsOutdated = false;
            LoadFriends();
        });
        Listen(Chat.OnConnectionLost, () => friends.IsOutdated = true);
        // A friend may have sent a gift.
        Listen(Chat.OnTeamNews, () => game.FriendRecords.Load());
        Listen(Chat.OnFriendsStatusChange, OnFriendStatusChanged);
        Listen(Chat.OnPrivateMessageReceived, OnMessageReceived);
        Listen(game.teamAPIHandler.AddFriendRequest, LoadFriends);
        Listen(game.FriendRecords.OnChanged, Follow);
    }

    void LoadFriends()
    {
        if (_isAsking) return;
        _isAsking = true;
        game.FriendRecords.Load(OnceWhileAlive<bool>(isRead =>
        {
            _isAsking = false;
            if (isRead) _unread.Clear();
            else Run(TryAgain());
        }));

        IEnumerator<Wait> TryAgain()
        {
            yield return Wait.RealSeconds(Pause);
            if (Chat.isChatConnected) LoadFriends();
        }
    }

    void Follow()
    {
        foreach (var friend in game.FriendRecords.Friends!)
        {
            friends.SetUserId(friend.Id, friend.username);
            friends.UpdateFriend(friend.username, friend.profileName);
            Keep(friend.username, friend.stage, friend.profileName);
        }
        Chat.AddFriends(game.FriendRecords.Friends.Select(static friend => friend.username));
        var known = _unread.FindAll(message => game.FriendRecords.Find(message.Sender) is not null);
        _unread.RemoveAll(known.Contains);
        foreach (var (sender, text) in known) OnMessageReceived(sender, text);
    }

    void OnFriendStatusChanged(string userId, PlayerStatus status)
    {
        // This is also called for other players, such as the members of the player's team.
        var friend = game.FriendRecords.Find(userId);
        if (friend is not null && status != PlayerStatus.Offline) TellStatus(userId);
        if (status is not (PlayerStatus.Offline or PlayerStatus.Online or PlayerStatus.Playing)) return;
        var wasThere = friends.IsFriendOnline(userId);
        friends.UpdateStatus(userId, status);
        if (friend is not null && !wasThere && status == PlayerStatus.Online) OnCame.Listeners?.Invoke(friend.Id);
    }

    void OnMessageReceived(string sender, string text)
    {
        if (game.FriendRecords.Find(sender) is not { } friend)
        {
            // The sender may have become a friend just now: the game isn't notified when somebody opens the player's friend link. So keep
            // the message, and reload the friends.
            if (_unread.Count < MaxUnread) _unread.Add((sender, text));
            if (_unread.Count == 1) Run(Look());
            return;
        }
        switch (InGameMessage.Read(text))
        {
            case null: Log.Warning("A friend's game sent something that can't be read."); break;
            case { messageType: InGameMessageType.RequestMaxUnlockedCourt }: TellStatus(sender); break;
            case { messageType: InGameMessageType.OnlineStatusUpdate } message:
                if (message.ReadStatus() is { } status) Keep(sender, status.maxUnlockedRoomCount, status.name);
                // Games send this message whenever they connect, even when they were away too briefly to count as offline.
                OnReachable.Listeners?.Invoke(friend.Id);
                break;
            case { } message: onMessageReceived.Listeners?.Invoke(friend.Id, message); break;
        }
    }

    IEnumerator<Wait> Look()
    {
        yield return Wait.Until(() => Clock.RealNow >= _nextLook);
        _nextLook = Clock.RealNow + BetweenLooks;
        LoadFriends();
    }

    void Keep(string userId, int courts, string name)
    {
        var known = friends.Find(userId)?.name ?? "";
        friends.UpdateUnlockedCourtCount(
            userId, Math.Clamp(courts, 1, Math.Max(1, game.rgVDDataHolder.itemListInfo.Count)),
            PlayerName.Filter(name) is { Length: > 0 } told ? told : known);
    }

    void TellStatus(string userId) => Chat.SendMessageToUser(
        userId,
        InGameMessage.Of(new FriendOnlineStatus(userId, Math.Max(1, game.Courts.Reached.Count), PlayerStatus.Online,
            game.gameSessionManager.ProfileName)).Write());
}
