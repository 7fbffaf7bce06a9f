using System.Globalization;

namespace Rimvale.Server;

/// <summary>The players' accounts: new ones, the link to a social network, and their end.</summary>
static class Accounts
{
    /// <summary>
    /// Adds a player when there is no name yet, or none that is known. Links the account when a social id comes along. The first login of an account gives its
    /// secret; sent again with the same nonce, it gives the same.
    /// </summary>
    [RestCall(RestCallAttribute.Game + "/users/login.json", Access = Access.All, Changes = true)]
    static object Login(World world, Caller caller, string username, string facebookId = "", string fbname = "", string installAppVersion = "")
    {
        Profiles.CheckLength(facebookId, fbname, installAppVersion);
        var (player, secret) = Enter(world, caller, username, installAppVersion);
        if (Link(world.Players, player, facebookId)) player.profile.social_name = fbname;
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
        world.Players.Remove(player);
        world.Secrets.Remove(player.id, world.Now);
        return new { status = "success" };
    }

    /// <summary>
    /// From now on the player is also found by the social id. Nobody can take another player's. Games send a blank for an account that isn't
    /// linked: then nothing changes.
    /// </summary>
    public static bool Link(Players players, Player player, string socialId)
    {
        if (string.IsNullOrWhiteSpace(socialId)) return false;
        // Otherwise lists would have somebody twice.
        if (socialId.StartsWith(BotDetails.IdStart, StringComparison.Ordinal)) throw new RequestException($"\"{socialId}\" is no social id.");
        if (players.Find(socialId) is { } owner && owner.id != player.id)
            throw new RequestException("Another player's account is linked to this social id.", StatusCodes.Status409Conflict);
        player.profile.facebook_id = socialId;
        return true;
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
        player.BeginAnew(world.Game, world.Now, world.SkipsLessons);
        world.Players.Add(player);
        return player;
    }
}
