namespace Rimvale.Game;

/// <summary>The player's friends, as the server told of them last. How they are now, the <see cref="FriendsManager"/> knows.</summary>
public sealed class FriendRecords(MainGameHandler game)
{
    int _questions;

    public Signal<Action> OnChanged { get; } = new();

    /// <summary>Nothing before the server has told.</summary>
    public IReadOnlyList<VdFriendInfo>? Friends { get; private set; }

    /// <summary>The friend who goes by this id; nothing for others.</summary>
    public VdFriendInfo? Find(string userId) => Friends?.FirstOrDefault(friend => friend.username == userId);

    /// <summary>Asks the server. Nobody is disturbed when it can't tell.</summary>
    /// <param name="answered">Hears whether it could.</param>
    public void Load(Action<bool>? answered = null)
    {
        var question = ++_questions;
        game.teamAPIHandler.GetFriendForUser(friends =>
        {
            // Something may have changed since. Whoever changed it has asked again.
            if (friends is not null && (question == _questions || Friends is null))
                SetFriends([.. friends.activefriends, .. friends.nonFBfriends]);
            answered?.Invoke(friends is not null);
        });
    }

    /// <summary>Notes what has just changed between the player and their friends, and has the server confirm it.</summary>
    public void Change(Func<VdFriendInfo, VdFriendInfo> change)
    {
        if (Friends is not null) SetFriends([.. Friends.Select(change)]);
        Load();
    }

    public void SetFriends(IReadOnlyList<VdFriendInfo> friends)
    {
        if (Friends is { } known && known.SequenceEqual(friends)) return;
        Friends = friends;
        OnChanged.Tell?.Invoke();
    }
}
