using Rimvale.Rules.Catalogue;

namespace Rimvale.Server;

/// <summary>The download of pictures and texts that are newer than those in the game.</summary>
static class Downloads
{
    [RestCall(Download.Path, Access = Access.All)]
    static Answer Send(RequestContext context, string file) =>
        context.Configuration.Downloads.FirstOrDefault(download => download.FileName == file) is { } found
            ? new(found.Content, found.IsArt ? "application/zip" : "application/json")
            : throw new RequestException($"There is no \"{file}\".", StatusCodes.Status404NotFound);
}
