namespace Rimvale.Game;

// The requests about friends.
partial class TeamAPIHandler
{
    /// <summary>The player has opened a friend link, and so may have a new friend.</summary>
    public Signal<Action> AddFriendRequest { get; } = new();

    /// <summary>Makes the player a friend of the player who shared a link.</summary>
    /// <param name="friend">The user id in the link.</param>
    /// <param name="code">The link's <see cref="PlayerIdentity.FriendCode"/>.</param>
    /// <param name="answered">
    /// Called with the other player, or with null if they didn't become friends. Players who open their own link get themselves.
    /// </param>
    public void AddFriendToUser(string friend, string code, Action<VdFriendInfo?> answered) =>
        Ask(new AddFriendRequest(Own, friend, code), added =>
        {
            answered(added?.friend);
            if (added is not null) AddFriendRequest.Listeners?.Invoke();
        });

    /// <summary>Requests all friends of the player.</summary>
    /// <param name="answered">Called with the friends, or with null if the request fails.</param>
    public void GetFriendForUser(Action<FriendsModel?> answered) => Ask(new FriendsRequest(Own), answered);
}
