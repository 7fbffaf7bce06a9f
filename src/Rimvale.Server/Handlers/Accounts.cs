using System.Globalization;

namespace Rimvale.Server;

/// <summary>The players' accounts: new ones, the link to a social network, and their end.</summary>
static class Accounts
{
    /// <summary>
    /// Adds a player when there is no name yet, or none that is known. Links the game when a social account comes along, with the token of its sign-in. The first login of an account gives its
    /// secret; sent again with the same nonce, it gives the same.
    /// </summary>
    [RestCall(RestCallAttribute.Game + "/users/login.json", Access = Access.All, Changes = true)]
    static object Login(World world, Caller caller, string username, string facebookId = "", string token = "", string installAppVersion = "")
    {
        Profiles.CheckLength(facebookId, installAppVersion);
        var (player, secret) = Enter(world, caller, username, installAppVersion);
        Link(world, player, facebookId, token);
        return new
        {
            userDet = new
            {
                username = player.id,
                secret,
                player.profile.name,
                vdUDID = player.id,
                world.Game.RGMasterValues.bucketName,
                world.Game.RGMasterValues.bucketCode,
                intms = ServerTime.Write(player.installed),
                version = world.Configuration.Archive.Version,
            },
        };
    }

    /// <summary>Looks for an account by its own id or the social one.</summary>
    [RestCall(RestCallAttribute.Game + "/users/check.json", Access = Access.Players)]
    static object Check(World world, string username) => world.Players.Find(username) is { } player
        ? new { isLogin = true, player.profile.name, vdUDID = player.id }
        : new { isLogin = false };

    [RestCall(RestCallAttribute.Game + "/users/delete.json", Changes = true)]
    static object Delete(World world, Player player)
    {
        world.Players.Remove(player, world.Now);
        world.Secrets.Remove(player.id, world.Now);
        return new { status = "success" };
    }

    /// <summary>
    /// From now on the player goes by the social id. Only who is signed in at that account can do so, and nobody can take another player's. Games also send
    /// the id that they have already, or a blank: then nothing changes.
    /// </summary>
    public static void Link(World world, Player player, string socialId, string token)
    {
        if (string.IsNullOrWhiteSpace(socialId) || socialId == player.profile.facebook_id) return;
        if (SocialAccounts.FindByToken(world.Players.File, token) is not { } account || account.Id != socialId)
            throw new RequestException("Only who is signed in at a social account can link it.", StatusCodes.Status403Forbidden);
        if (world.Players.Find(socialId) is { } owner && owner.id != player.id)
            throw new RequestException("Another player's game is linked to this social account.", StatusCodes.Status409Conflict);
        (player.profile.facebook_id, player.profile.social_name) = (account.Id, account.Name);
    }

    /// <summary>Finds or adds the player who logs in, with the secret if this is their first login.</summary>
    static (Player, string? Secret) Enter(World world, Caller caller, string username, string appVersion)
    {
        if (caller.Nonce.Length < Caller.GuidLength) throw new RequestException("A login needs a nonce that nobody can guess.");
        if (world.Secrets.FindByLogin(caller.Nonce) is var (id, known)) return (world.Players.Get(id), known);

        // A server that lost its players, or another one than before, lets those who come back begin anew.
        var player = (username is "" ? null : world.Players.Find(username)) ?? Add(world, appVersion);
        if (player.id == caller.Id) return (player, null);
        // Accounts that are older than the secrets belong to the first who names them.
        return world.Secrets.Add(player.id, caller.Nonce) is { } secret
            ? (player, secret)
            : throw new RequestException("This is another player's account.", StatusCodes.Status403Forbidden);
    }

    static Player Add(World world, string appVersion)
    {
        var player = new Player { id = Guid.NewGuid().ToString("N"), installed = world.Now.ToUnixTimeMilliseconds() };
        player.profile.name = string.Create(CultureInfo.InvariantCulture, $"Player{Random.Shared.Next(1000, 10000)}");
        player.profile.app_version = appVersion;
        player.BeginAnew(world.Game, world.Now, world.Options.SkipsLessons);
        world.Players.Add(player);
        return player;
    }
}
