namespace Rimvale.Game;

/// <summary>
/// Knows the player's friends at the chat. It follows them, tells them how far the player has come, and hands on what they say: what others say has no ear.
/// </summary>
public sealed class FriendsWatch(MainGameHandler game, FriendsManager friends) : Component
{
    /// <summary>The seconds until friends are asked for again who couldn't be told.</summary>
    const float Pause = 5;

    /// <summary>A stranger may be a friend by now. So many real seconds lie between two looks.</summary>
    const double BetweenLooks = 20;

    const int MostUnread = 50;

    readonly HashSet<string> _friends = [];
    readonly List<(string Sender, string Text)> _unread = [];
    bool _isAsking;
    double _nextLook;

    /// <summary>A friend says something.</summary>
    public Signal<Action<string, InGameMessage>> onMessageReceived { get; } = new();

    /// <summary>A friend is there now, and wasn't before.</summary>
    public Signal<Action<string>> onCame { get; } = new();

    ChatController Chat => game.chatServiceHelper.chatController;

    public bool IsFriend(string userId) => _friends.Contains(userId);

    /// <summary>Asks the friend how far they have come.</summary>
    public void GetMaxCourtUnlocked(string userId) =>
        Chat.SendPrivateMessage(userId, new InGameMessage(InGameMessageType.RequestMaxUnlockedCourt, "MaxUnlockedCourt").Write());

    protected override void OnCreated()
    {
        Listen(Chat.OnConnectionSuccess, LoadFriends);
        // Who opens the player's link is a friend without their doing.
        Listen(game.friendsBook.onChanged, TakeFriends);
        Listen(Chat.OnFriendsStatusChange, OnFriendStatusChanged);
        Listen(Chat.OnPrivateMessageReceived, OnMessageReceived);
        Listen(game.teamAPIHandler.AddFriendRequest, LoadFriends);
    }

    void LoadFriends()
    {
        if (_isAsking) return;
        _isAsking = true;
        game.friendsBook.Load(Answer<bool>(isKnown =>
        {
            _isAsking = false;
            if (isKnown) TakeFriends();
            else After(Pause, () =>
            {
                if (Chat.isChatConnected) LoadFriends();
            });
        }));
    }

    void TakeFriends()
    {
        _friends.Clear();
        foreach (var friend in game.friendsBook.Friends ?? [])
        {
            _friends.Add(friend.username);
            friends.UpdateFriend(friend.username, friend.profileName);
            Keep(friend.username, friend.stage, friend.profileName);
        }
        Chat.AddFriends(_friends);
        foreach (var (sender, text) in _unread)
            if (IsFriend(sender))
                OnMessageReceived(sender, text);
        _unread.Clear();
    }

    void OnFriendStatusChanged(string friend, PlayerStatus status)
    {
        // Others are followed, too, such as who is in the same team.
        if (IsFriend(friend) && status != PlayerStatus.Offline) TellStatus(friend);
        if (status is not (PlayerStatus.Offline or PlayerStatus.Online or PlayerStatus.Playing)) return;
        var wasThere = friends.IsFriendOnline(friend);
        friends.UpdateStatus(friend, status);
        if (IsFriend(friend) && !wasThere && status == PlayerStatus.Online) onCame.Tell?.Invoke(friend);
    }

    void OnMessageReceived(string sender, string text)
    {
        if (!IsFriend(sender))
        {
            // Who opened the player's link is a friend whom nobody has told about.
            if (_unread.Count < MostUnread) _unread.Add((sender, text));
            if (_unread.Count == 1) Run(Look());
            return;
        }
        switch (InGameMessage.Read(text))
        {
            case null: Log.Warning("A friend's game sent something that can't be read."); break;
            case { messageType: InGameMessageType.RequestMaxUnlockedCourt }: TellStatus(sender); break;
            case { messageType: InGameMessageType.OnlineStatusUpdate } message:
                if (message.ReadStatus() is { } status) Keep(sender, status.maxUnlockedRoomCount, status.name);
                break;
            case { } message: onMessageReceived.Tell?.Invoke(sender, message); break;
        }
    }

    IEnumerator<Wait> Look()
    {
        yield return Wait.Until(() => Clock.RealNow >= _nextLook);
        _nextLook = Clock.RealNow + BetweenLooks;
        LoadFriends();
    }

    void Keep(string friend, int courts, string name)
    {
        var known = friends.Find(friend)?.name ?? "";
        friends.UpdateUnlockedCourtCount(
            friend, Math.Clamp(courts, 1, Math.Max(1, game.rgVDDataHolder.itemListInfo.Count)), PlayerName.Filter(name) is { Length: > 0 } told ? told : known);
    }

    void TellStatus(string friend) => Chat.SendPrivateMessage(
        friend, InGameMessage.Of(new FriendOnlineStatus(friend, Math.Max(1, game.courts.Reached.Count), PlayerStatus.Online, game.gameSessionManager.ProfileName)).Write());
}
