namespace Rimvale.Game;

/// <summary>The player's friends, as last received from the server. Their online status is in <see cref="FriendsManager"/>.</summary>
public sealed class FriendRecords(MainGameHandler game)
{
    int _questions;

    public Signal<Action> OnChanged { get; } = new();

    /// <summary>Null until the server has sent them.</summary>
    public IReadOnlyList<VdFriendInfo>? Friends { get; private set; }

    /// <summary>Returns the friend with this <see cref="VdFriendInfo.Id"/> or user id, or null if there is none.</summary>
    public VdFriendInfo? Find(string id) => FindPlayer(id) ?? Friends?.FirstOrDefault(friend => friend.Id == id);

    /// <summary>
    /// Returns the friend who has this id on the server, or null if that player isn't a friend. Unlike <see cref="Find"/>, this doesn't
    /// find a friend by a saved game that they have replaced, because somebody else may play it now.
    /// </summary>
    /// <param name="id">A user id, or the id of a saved game.</param>
    public VdFriendInfo? FindPlayer(string id) => Friends?.FirstOrDefault(friend => friend.username == id || friend.playerId == id);

    /// <summary>Requests the friends from the server. If that fails, the player isn't told.</summary>
    /// <param name="answered">Called with whether the request succeeded.</param>
    public void Load(Action<bool>? answered = null)
    {
        var question = ++_questions;
        game.teamAPIHandler.GetFriendForUser(friends =>
        {
            // Only use the response to the newest request, because the friends may have changed in between. But an older list is better
            // than none.
            if (friends is not null && (question == _questions || Friends is null))
                SetFriends(KeepIds([.. friends.activefriends, .. friends.nonFBfriends]));
            answered?.Invoke(friends is not null);
        });
    }

    /// <summary>Changes the local list at once, and then reloads the list from the server.</summary>
    public void Change(Func<VdFriendInfo, VdFriendInfo> change)
    {
        if (Friends is not null) SetFriends([.. Friends.Select(change)]);
        Load();
    }

    public void SetFriends(IReadOnlyList<VdFriendInfo> friends)
    {
        if (Friends is { } known && known.SequenceEqual(friends)) return;
        Friends = friends;
        OnChanged.Listeners?.Invoke();
    }

    /// <summary>
    /// Returns the friends with the ids by which the game knows them. A friend who signs in keeps either their saved game or their
    /// account's user id.
    /// </summary>
    List<VdFriendInfo> KeepIds(List<VdFriendInfo> friends) => friends.ConvertAll(friend =>
    {
        var known = Friends?.FirstOrDefault(it => it.playerId is not "" && it.playerId == friend.playerId)
            ?? Friends?.FirstOrDefault(it => it.username == friend.username);
        var id = known?.Id ?? friend.username;
        // Another friend may now play the saved game that this one has replaced, and so have the id of that game.
        var isTaken = friends.Exists(other => other != friend && (other.username == id || other.playerId == id));
        return friend with { Id = isTaken ? friend.username : id };
    });
}
