namespace Rimvale.Server;

/// <summary>What the social network tells of its accounts. Who asks for their own shows the token that the <see cref="SocialSignIn"/> gave.</summary>
static class SocialNetwork
{
    public static SocialAccountAnswer Describe(SocialAccount account, string? token = null) =>
        new(account.Id, account.Name, account.Face, token);

    /// <summary>It does nothing, and says so within a good answer.</summary>
    /// <param name="fault">Why, in the words of the <see cref="SignInRules"/>.</param>
    public static RequestException Refuse(string fault) => new(fault, StatusCodes.Status200OK);

    [RestCall(Access = Access.Players)]
    static SocialAccountAnswer GetProfile(RequestContext context, SocialAccountRequest request) =>
        Describe(FindAccount(context, request.token));

    /// <summary>The accounts of those who are friends in the game that is linked to this one.</summary>
    [RestCall(Access = Access.Players)]
    static SocialFriends GetFriends(RequestContext context, SocialFriendsRequest request)
    {
        var friends = context.Players.Public.Find(FindAccount(context, request.token).Id) is { } player
            ? Friends.Find(context, player.id)
            : [];
        return new(
        [
            .. friends.Select(friend => SocialAccounts.Find(context.Players.File, friend.player.facebook_id)).OfType<SocialAccount>()
                .Select(static friend => new SocialFriend(friend.Id, friend.Name, friend.Face)),
        ]);
    }

    [RestCall(Access = Access.Players)]
    static RestAnswer SignOut(RequestContext context, SignOutRequest request)
    {
        SocialAccounts.RemoveToken(context.Players.File, request.token);
        return new();
    }

    [RestCall(Access = Access.Players)]
    static FaceAnswer GetFace(RequestContext context, FaceRequest request) =>
        new(SocialAccounts.Find(context.Players.File, request.id)?.Face);

    static SocialAccount FindAccount(RequestContext context, string token) =>
        SocialAccounts.FindByToken(context.Players.File, token) ?? throw Refuse(SignInRules.SignedOut);
}
