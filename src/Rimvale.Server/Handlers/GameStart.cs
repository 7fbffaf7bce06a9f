using System.Globalization;

namespace Rimvale.Server;

/// <summary>Tells a game that starts where everything stands.</summary>
static class GameStart
{
    [RestCall(Access = Access.All)]
    static StartAnswer Start(World world, Caller caller, StartRequest request)
    {
        // The game may go by the id of an account that holds another one since.
        var player = world.Players.Find(caller.Id ?? request.username);
        var team = player is null ? null : world.Players.Public.Teams.FindOf(player.id)?.Team;
        return new(isLogin: player is not null)
        {
            serverId = ServerIdentity.Read(world.Players.File),
            serverDownAlert = world.Options.Maintenance,
            serverVersion = typeof(GameStart).Assembly.GetName().Version!.ToString(3),
            gameLink = world.Game.RGMasterValues.gameLink,
            isGameVersionExists = (ServerOptions.ReadVersion(request.gameVersion) ?? new()) >= world.Options.OldestGame,
            username = player?.userID,
            gameCode = RestCallAttribute.GameCode,
            ABTestingId = world.Game.RGMasterValues.FtueABTestID.ToString(CultureInfo.InvariantCulture),
            version = world.Configuration.Archive.Version,
            ctms = world.Now.ToUnixTimeMilliseconds(),
            intms = player?.installed,
            // Where nobody knows, nothing is better than what the game takes for a missing one.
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
