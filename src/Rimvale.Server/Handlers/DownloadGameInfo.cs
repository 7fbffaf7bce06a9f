namespace Rimvale.Server;

/// <summary>The download of the game's configuration. It is the same in all languages.</summary>
static class DownloadGameInfo
{
    [RestCall("game-info/download", Access = Access.All)]
    static Answer Download(RequestContext context) => new(context.Configuration.Archive.Zip, "application/zip");
}
