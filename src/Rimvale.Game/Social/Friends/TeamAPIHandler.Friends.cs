namespace Rimvale.Game;

// The calls about friends.
partial class TeamAPIHandler
{
    /// <summary>The player has a new friend.</summary>
    public Signal<Action> AddFriendRequest { get; } = new();

    /// <summary>Makes friends of the player and who gave them a link.</summary>
    /// <param name="friend">The user id in the link.</param>
    /// <param name="code">The link's <see cref="PlayerIdentity.FriendCode"/>.</param>
    /// <param name="answered">Hears who that is, which may be the player; nothing when they aren't friends.</param>
    public void AddFriendToUser(string friend, string code, Action<VdFriendInfo?> answered) =>
        Ask(new AddFriendRequest(Own, friend, code), added =>
        {
            answered(added?.friend);
            if (added is not null) AddFriendRequest.Tell?.Invoke();
        });

    /// <summary>Asks for all friends.</summary>
    /// <param name="answered">Hears them, or nothing when the server can't tell.</param>
    public void GetFriendForUser(Action<FriendsModel?> answered) => Ask(new FriendsRequest(Own), answered);
}
