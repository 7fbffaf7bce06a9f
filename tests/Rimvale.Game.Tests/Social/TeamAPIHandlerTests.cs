/*
 * Two live games run against the same helper to show that a friendship made with a friend code
 * survives the step to accounts. Ben adds Ann by her user id and code, and Ann's own list is read
 * back. Both then sign in and link their games, after which the friendship has to appear under
 * Ben's account id.
 */
namespace Rimvale.Game.Tests;

public sealed class TeamAPIHandlerTests : IDisposable
{
    readonly LiveGames _games = new();

    public void Dispose() => _games.Dispose();

    [Fact]
    public void Opening_a_friend_link_makes_friends_of_both_players_and_later_of_their_accounts()
    {
        var (ann, ben) = (_games.Players[0].Root, _games.Players[1].Root);
        Assert.Null(_games.Ask<VdFriendInfo?>(tell => ben.teamAPIHandler.AddFriendToUser(ann.gameSessionManager.UserID, "guess", tell)));
        Assert.Equal(ann.gameSessionManager.UserID,
            _games.Ask<VdFriendInfo?>(tell =>
                ben.teamAPIHandler.AddFriendToUser(ann.gameSessionManager.UserID, ann.PlayerIdentity.FriendCode, tell))?.username);
        // Without accounts, Ben is listed among nonFBfriends and activefriends is empty. After
        // both have linked their games, he is expected in activefriends.
        var friends = _games.Ask<FriendsModel?>(ann.teamAPIHandler.GetFriendForUser)!;
        Assert.Equal((0, ben.gameSessionManager.UserID), (friends.activefriends.Count, Assert.Single(friends.nonFBfriends).username));

        foreach (var (game, name) in new[] { (ann, "Ann"), (ben, "Ben") })
        {
            game.fbManager.Login(name, "a password");
            _games.RunUntil(() => game.fbManager.IsLoggedIn);
            Assert.True(_games.Ask<bool>(game.fbManager.LinkGame));
        }
        Assert.Equal((ben.fbManager.userID, "Ben"),
            Assert.Single(_games.Ask<IReadOnlyList<SocialFriend>>(ann.fbManager.GetFriendsList)) is var it
                ? (it.id, it.first_name)
                : default);
        Assert.Equal(ben.fbManager.userID,
            Assert.Single(_games.Ask<FriendsModel?>(ann.teamAPIHandler.GetFriendForUser)!.activefriends).username);
    }
}
