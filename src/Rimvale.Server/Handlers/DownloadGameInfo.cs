namespace Rimvale.Server;

/// <summary>The download of the game's configuration. It is the same in all languages: texts come with the game.</summary>
static class DownloadGameInfo
{
    [RestCall(RestCallAttribute.Game + "/game-info/download.json")]
    static byte[] Download(World world) => world.Configuration.Archive.Zip;
}
