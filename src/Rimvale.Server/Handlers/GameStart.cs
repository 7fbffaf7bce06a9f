using System.Globalization;

namespace Rimvale.Server;

/// <summary>The response to a game that starts: the state of the server, the player and their team.</summary>
static class GameStart
{
    [RestCall(Access = Access.All)]
    static StartAnswer Start(RequestContext context, Caller caller, StartRequest request)
    {
        // Prefer the id that the request proves: the game may still send the id of a social account that now belongs to another player.
        var player = context.Players.Find(caller.Id ?? request.username);
        var team = player is null ? null : context.Players.Public.Teams.FindOf(player.id)?.Team;
        return new(isLogin: player is not null)
        {
            serverId = ServerIdentity.Read(context.Players.File),
            serverDownAlert = context.Options.Maintenance,
            serverVersion = typeof(GameStart).Assembly.GetName().Version!.ToString(3),
            gameLink = context.Game.RGMasterValues.gameLink,
            isGameVersionExists = (ServerOptions.ReadVersion(request.gameVersion) ?? new()) >= context.Options.OldestGame,
            username = player?.userID,
            gameCode = RestCallAttribute.GameCode,
            ABTestingId = context.Game.RGMasterValues.FtueABTestID.ToString(CultureInfo.InvariantCulture),
            version = context.Configuration.Archive.Version,
            ctms = context.Now.ToUnixTimeMilliseconds(),
            intms = player?.installed,
            // Send an empty text if the country is unknown. For a missing value, older games assume a default country.
            country = CultureInfo.CurrentCulture.Name is "" ? "" : RegionInfo.CurrentRegion.TwoLetterISORegionName,
            vdName = player?.profile.name,
            clanId = team?.key,
            clanName = team?.name,
            clanImageId = team?.imageId,
            donatedCardsList = player?.donations,
            role = team is null ? null : Teams.Describe(team.Find(player!.id)!.role),
        };
    }
}
