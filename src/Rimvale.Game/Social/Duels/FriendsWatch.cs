namespace Rimvale.Game;

/// <summary>
/// The connection between the player's game and their friends' games. It subscribes to the friends' status, tells them how many courts the
/// player has reached, and passes on messages in both directions. Messages from strangers are not passed on. Methods and signals identify
/// friends by <see cref="VdFriendInfo.Id"/>, because their user ids can change between two messages about the same match.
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

    ChatController Chat => game.chatServiceHelper.chatController;

    /// <summary>Sends a message to a friend's game. It may get lost if either player's connection breaks.</summary>
    public void Send(string friend, InGameMessage message) => Chat.SendMessageToUser(friends.GetUserId(friend), message.Write());

    /// <summary>Sends a message that appears on a friend's desktop, if they aren't looking at the game.</summary>
    public void SendPush(string friend, InGameMessage message) =>
        game.PushNotifications.SendPush(friends.GetUserId(friend), message.Write());

    /// <summary>Asks a friend's game how many courts they have reached.</summary>
    public void GetMaxCourtUnlocked(string friend) =>
        Send(friend, new(InGameMessageType.RequestMaxUnlockedCourt, "MaxUnlockedCourt"));

    protected override void OnCreated()
    {
        Listen(Chat.OnConnectionSuccess, () =>
        {
            friends.IsOutdated = false;
            LoadFriends();
        });
        Listen(Chat.OnConnectionLost, () => friends.IsOutdated = true);
        // A friend may have sent a gift, or somebody has opened the player's friend link.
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
        var known = _unread.FindAll(message => game.FriendRecords.FindPlayer(message.Sender) is not null);
        _unread.RemoveAll(known.Contains);
        foreach (var (sender, text) in known) OnMessageReceived(sender, text);
    }

    void OnFriendStatusChanged(string userId, PlayerStatus status)
    {
        // This is also called for other players, such as the members of the player's team.
        var friend = game.FriendRecords.FindPlayer(userId);
        // The game still receives the status of user ids that friends had before. One of them may belong to a saved game that a friend has
        // replaced.
        if (friend is null && game.FriendRecords.Find(userId) is not null) return;
        if (friend is not null)
        {
            userId = friend.username;
            if (status != PlayerStatus.Offline) TellStatus(friend);
        }
        if (status is PlayerStatus.Offline or PlayerStatus.Online or PlayerStatus.Playing) friends.UpdateStatus(userId, status);
    }

    void OnMessageReceived(string sender, string text)
    {
        if (game.FriendRecords.FindPlayer(sender) is not { } friend)
        {
            // The sender may have become a friend just now, and isn't in the list yet. So keep the message, and reload the friends.
            if (_unread.Count < MaxUnread) _unread.Add((sender, text));
            if (_unread.Count == 1) Run(Look());
            return;
        }
        switch (InGameMessage.Read(text))
        {
            case null: Log.Warning("A friend's game sent something that can't be read."); break;
            case { messageType: InGameMessageType.RequestMaxUnlockedCourt }: TellStatus(friend); break;
            case { messageType: InGameMessageType.OnlineStatusUpdate } message:
                if (message.ReadStatus() is { } status) Keep(friend.username, status.maxUnlockedRoomCount, status.name);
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

    void TellStatus(VdFriendInfo friend) => Send(
        friend.Id,
        InGameMessage.Of(new FriendOnlineStatus(friend.username, Math.Max(1, game.Courts.Reached.Count), PlayerStatus.Online,
            game.gameSessionManager.ProfileName)));
}
