namespace Rimvale.Server;

/// <summary>What the social network tells of its accounts. Who asks for their own shows the token that the <see cref="SocialSignIn"/> gave.</summary>
static class SocialNetwork
{
    const string Folder = RestCallAttribute.Game + "/social/";

    public static object Describe(SocialAccount account, string? token = null) =>
        new { status = "success", token, id = account.Id, first_name = account.Name, picture = account.Face };

    public static object Refuse(string fault) => new { status = "failed", errorDescription = fault };

    [RestCall(Folder + "me.json", Access = Access.Players)]
    static object GetProfile(World world, string token) =>
        SocialAccounts.FindByToken(world.Players.File, token) is { } account ? Describe(account) : Refuse(SignInRules.SignedOut);

    /// <summary>The accounts of those who are friends in the game that is linked to this one.</summary>
    [RestCall(Folder + "friends.json", Access = Access.Players)]
    static object GetFriends(World world, string token)
    {
        if (SocialAccounts.FindByToken(world.Players.File, token) is not { } account) return Refuse(SignInRules.SignedOut);
        var friends = world.Players.Public.Find(account.Id) is { } player ? Friends.Find(world, player.id) : [];
        return new
        {
            status = "success",
            data = friends.Select(friend => SocialAccounts.Find(world.Players.File, friend.player.facebook_id)).OfType<SocialAccount>()
                .Select(static friend => new { id = friend.Id, first_name = friend.Name, picture = friend.Face }),
        };
    }

    [RestCall(Folder + "signOut.json", Access = Access.Players, Changes = true)]
    static object SignOut(World world, string token)
    {
        SocialAccounts.RemoveToken(world.Players.File, token);
        return new { status = "success" };
    }

    /// <summary>Anybody's face; none for those who have no account.</summary>
    [RestCall(Folder + "picture.json", Access = Access.Players)]
    static object GetPicture(World world, string id) => new { status = "success", picture = SocialAccounts.Find(world.Players.File, id)?.Face };
}
