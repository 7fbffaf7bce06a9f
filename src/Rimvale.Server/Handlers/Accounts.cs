using System.Globalization;

namespace Rimvale.Server;

/// <summary>The players' accounts: login, the link to a social account, and deletion.</summary>
static class Accounts
{
    [RestCall(Access = Access.All)]
    static NewUser Login(RequestContext context, Caller caller, LoginRequest request)
    {
        Profiles.CheckLength(request.facebookId, request.installAppVersion);
        var (player, secret) = Enter(context, caller, request.username, request.installAppVersion);
        Link(context, player, request.facebookId, request.token ?? "", request.replaced ?? "");
        if (request.fbname is not (null or "") && player.profile.facebook_id is not "" && PlayerName.IsValid(player.profile.social_name))
            player.profile.name = player.profile.social_name;
        var values = context.Game.RGMasterValues;
        return new(new(
            player.id, secret, player.profile.name, player.id, values.bucketName, values.bucketCode, ServerTime.Write(player.installed),
            context.Configuration.Archive.Version));
    }

    [RestCall(Access = Access.Players)]
    static AccountGame Check(RequestContext context, AccountGameRequest request) =>
        context.Players.Public.Find(request.username) is { } player
            ? new(isLogin: true, player.name, player.id, player.trophies, player.coins, player.cash)
            : new(isLogin: false);

    /// <summary>
    /// Returns the secret of the player whose saved game is linked to a social account. A new machine doesn't have this secret yet, so the
    /// social account's token proves who sends the request.
    /// </summary>
    [RestCall(Access = Access.All)]
    static AccountKey Recover(RequestContext context, RecoverGameRequest request) =>
        SocialAccounts.FindByToken(context.Players.File, request.token) is { } account
            && context.Players.Public.Find(account.Id) is { } player
            && context.Secrets.Find(player.id) is { } secret
            ? new(player.id, secret)
            : throw new RequestException("Sign in at the social account to get its game.", StatusCodes.Status403Forbidden);

    [RestCall]
    static RestAnswer Delete(RequestContext context, Player player, DeleteAccountRequest request)
    {
        context.Players.Remove(player, context.Now);
        context.Secrets.Remove(player.id, context.Now);
        return new();
    }

    /// <summary>
    /// Links the player's saved game to a social account. From then on, games know the player by the account's id. The sender must be
    /// signed in at the account. A saved game that is linked to one account can't be linked to another, because the owner of the first
    /// account would lose it. If the id is blank, or the saved game is linked to this account already, nothing changes.
    /// </summary>
    /// <param name="replaced">
    /// The id of the player whose saved game is unlinked from the account. If any other player's saved game is linked to the account, the
    /// request fails.
    /// </param>
    public static void Link(RequestContext context, Player player, string socialId, string token, string replaced = "")
    {
        if (string.IsNullOrWhiteSpace(socialId) || socialId == player.profile.facebook_id) return;
        if (SocialAccounts.FindByToken(context.Players.File, token) is not { } account || account.Id != socialId)
            throw new RequestException("Sign in at the social account to link it.", StatusCodes.Status403Forbidden);
        if (player.profile.facebook_id is not "")
            throw new RequestException("This game is already linked to another social account.", StatusCodes.Status409Conflict);
        if (context.Players.Find(socialId) is { } owner)
        {
            if (owner.id != replaced)
                throw new RequestException("Another player's game is linked to this social account.", StatusCodes.Status409Conflict);
            // The unlinked player may go on playing on another machine, without the account. The friends and the place in the team stay
            // with the account, so they go to its new player.
            (owner.profile.facebook_id, owner.profile.social_name) = ("", "");
            owner.lost_accounts.Add(socialId);
            Friends.Move(context, owner.id, player.id);
            Team.MoveSeat(context.Players, owner, player);
            // If the account's new player couldn't take over the place in the team, the unlinked player leaves the team.
            Team.Of(context.Players, owner)?.Remove(context.Players, owner, context.Now);
        }
        (player.profile.facebook_id, player.profile.social_name) = (account.Id, account.Name);
        player.lost_accounts.Remove(socialId);
    }

    /// <summary>Finds or adds the player who logs in. Returns the secret too if this is their first login, or a repetition of it.</summary>
    static (Player, string? Secret) Enter(RequestContext context, Caller caller, string username, string appVersion)
    {
        if (caller.Nonce.Length < Caller.GuidLength)
            throw new RequestException($"The nonce of a login must have at least {Caller.GuidLength} characters.");
        if (context.Secrets.FindByLogin(caller.Nonce) is var (id, known)) return (context.Players.Get(id), known);

        // Add a player whom this server doesn't know, as for a new account. The server may have lost its data, or the game may have used
        // another server before. A caller who proves to have a player never gets a second one.
        var player = (username is "" ? null : context.Players.FindByCurrentOrLostId(username, caller))
            ?? (caller.Id is { } own ? context.Players.Find(own) : null)
            ?? Add(context, appVersion);
        if (player.id == caller.Id) return (player, null);
        // Accounts from before there were secrets belong to the first game that logs in with their id.
        return context.Secrets.Add(player.id, caller.Nonce) is { } secret
            ? (player, secret)
            : throw new RequestException("This is another player's account.", StatusCodes.Status403Forbidden);
    }

    static Player Add(RequestContext context, string appVersion)
    {
        var player = new Player { id = Guid.NewGuid().ToString("N"), installed = context.Now.ToUnixTimeMilliseconds() };
        player.profile.name = string.Create(CultureInfo.InvariantCulture, $"Player{Random.Shared.Next(1000, 10000)}");
        player.profile.app_version = appVersion;
        player.BeginAnew(context.Game, context.Now, context.Options.SkipsLessons);
        context.Players.Add(player);
        return player;
    }
}
