namespace Rimvale.Game;

/// <summary>
/// What the game has heard of the player's friends in this run: how they are, and how far they have come. A friend goes by the id that they have at the
/// chat, which is also the one in lists.
/// </summary>
public sealed class FriendsManager
{
    readonly Dictionary<string, GlobalFriendsStatus> _friends = [];
    bool _isOutdated;

    /// <summary>Something of the friend with this id has changed.</summary>
    public Signal<Action<string>> OnChanged { get; } = new();

    /// <summary>What is known of somebody; nothing before anything was heard.</summary>
    public GlobalFriendsStatus? Find(string userId) => _friends.GetValueOrDefault(userId);

    /// <summary>How many courts a friend has reached, as they told last.</summary>
    public int GetUnlockedCourtCount(string userId) => Find(userId)?.maxUnlockedRoomCount ?? 1;

    /// <summary>Whether the player's own connection is lost. Nobody can be reached then, so all friends count as offline.</summary>
    public bool IsOutdated
    {
        get => _isOutdated;
        set
        {
            if (_isOutdated == value) return;
            _isOutdated = value;
            foreach (var friend in _friends.Keys.ToList()) OnChanged.Tell?.Invoke(friend);
        }
    }

    public PlayerStatus GetStatus(string userId) => IsOutdated ? PlayerStatus.Offline : Find(userId)?.playerStatus ?? PlayerStatus.Offline;

    /// <summary>Whether a friend is there and not in a match.</summary>
    public bool IsFriendOnline(string userId) => GetStatus(userId) == PlayerStatus.Online;

    /// <summary>A friend tells of themselves. From strangers it is nothing worth.</summary>
    public void UpdateUnlockedCourtCount(string userId, int count, string name)
    {
        if (Find(userId) is { } friend) Keep(friend with { maxUnlockedRoomCount = count, name = name });
    }

    public void UpdateFriend(string userId, string name) => Keep((Find(userId) ?? new(userId)) with { name = name });

    public void UpdateStatus(string userId, PlayerStatus status) => Keep((Find(userId) ?? new(userId)) with { playerStatus = status });

    void Keep(GlobalFriendsStatus friend)
    {
        if (Find(friend.userId) == friend) return;
        _friends[friend.userId] = friend;
        OnChanged.Tell?.Invoke(friend.userId);
    }
}

/// <param name="name">The one to show; empty until it is known.</param>
public sealed record GlobalFriendsStatus(string userId, string name = "", int maxUnlockedRoomCount = 1,
    PlayerStatus playerStatus = PlayerStatus.Offline);
