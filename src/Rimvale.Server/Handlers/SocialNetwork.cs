namespace Rimvale.Server;

/// <summary>
/// The social network's accounts and friends. For the player's own account, requests need the token from the <see cref="SocialSignIn"/>.
/// </summary>
static class SocialNetwork
{
    public static SocialAccountAnswer Describe(SocialAccount account, string? token = null) =>
        new(account.Id, account.Name, account.Face, token);

    /// <summary>
    /// Returns the exception for a refused request. Its status is OK, because games only read the reason if the response has a successful
    /// status.
    /// </summary>
    /// <param name="fault">The reason, one of the constants in <see cref="SignInRules"/>.</param>
    public static RequestException Refuse(string fault) => new(fault, StatusCodes.Status200OK);

    [RestCall(Access = Access.Players)]
    static SocialAccountAnswer GetProfile(RequestContext context, SocialAccountRequest request) =>
        Describe(FindAccount(context, request.token));

    /// <summary>Returns the accounts of the friends that the account's player has in the game.</summary>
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
