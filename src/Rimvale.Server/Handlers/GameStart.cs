using System.Globalization;

namespace Rimvale.Server;

/// <summary>The first call of every game: is the player known, and where does everything else stand?</summary>
static class GameStart
{
    /// <summary>Where newer versions of the game are.</summary>
    const string GameLink = "https://rimvale.example/";

    [RestCall("/users/gameStart.json", Access = Access.All)]
    static object Start(World world, Caller caller, string username, string gameVersion = "")
    {
        // The game may go by the id of an account that holds another one since.
        var player = world.Players.Find(caller.Id ?? username);
        var team = player is null ? null : world.Players.Public.Teams.FindOf(player.id)?.Team;
        return new
        {
            serverDownAlert = world.Options.Maintenance,
            gameLink = GameLink,
            isGameVersionExists = (ServerOptions.ReadVersion(gameVersion) ?? new()) >= world.Options.OldestGame,
            isLogin = player is not null,
            username = player?.userID,
            gameCode = RestCallAttribute.GameCode,
            ABTestingId = world.Game.RGMasterValues.FtueABTestID.ToString(CultureInfo.InvariantCulture),
            version = world.Configuration.Archive.Version,
            ctms = ServerTime.Write(world.Now),
            intms = player is null ? null : ServerTime.Write(player.installed),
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
