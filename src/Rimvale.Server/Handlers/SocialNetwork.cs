namespace Rimvale.Server;

/// <summary>What the social network tells of its accounts. Who asks for their own shows the token that the <see cref="SocialSignIn"/> gave.</summary>
static class SocialNetwork
{
    public static SocialAccountAnswer Describe(SocialAccount account, string? token = null) => new(account.Id, account.Name, account.Face, token);

    /// <summary>It does nothing, and says so within a good answer.</summary>
    /// <param name="fault">Why, in the words of the <see cref="SignInRules"/>.</param>
    public static RequestException Refuse(string fault) => new(fault, StatusCodes.Status200OK);

    [RestCall(Access = Access.Players)]
    static SocialAccountAnswer GetProfile(World world, SocialAccountRequest request) => Describe(FindAccount(world, request.token));

    /// <summary>The accounts of those who are friends in the game that is linked to this one.</summary>
    [RestCall(Access = Access.Players)]
    static SocialFriends GetFriends(World world, SocialFriendsRequest request)
    {
        var friends = world.Players.Public.Find(FindAccount(world, request.token).Id) is { } player ? Friends.Find(world, player.id) : [];
        return new(
        [
            .. friends.Select(friend => SocialAccounts.Find(world.Players.File, friend.player.facebook_id)).OfType<SocialAccount>()
                .Select(static friend => new SocialFriend(friend.Id, friend.Name, friend.Face)),
        ]);
    }

    [RestCall(Access = Access.Players)]
    static RestAnswer SignOut(World world, SignOutRequest request)
    {
        SocialAccounts.RemoveToken(world.Players.File, request.token);
        return new();
    }

    [RestCall(Access = Access.Players)]
    static FaceAnswer GetFace(World world, FaceRequest request) => new(SocialAccounts.Find(world.Players.File, request.id)?.Face);

    static SocialAccount FindAccount(World world, string token) => SocialAccounts.FindByToken(world.Players.File, token) ?? throw Refuse(SignInRules.SignedOut);
}
