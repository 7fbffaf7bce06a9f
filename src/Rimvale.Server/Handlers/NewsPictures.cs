namespace Rimvale.Server;

/// <summary>Gives out the pictures of the news.</summary>
static class NewsPictures
{
    [RestCall(NewsInfo.PicturePath, Access = Access.All)]
    static Answer Send(RequestContext context, string file) =>
        // No name leads out of the folder.
        Directory.EnumerateFiles(Path.Combine(context.Configuration.Content, "news"))
            .FirstOrDefault(picture => Path.GetFileName(picture) == file) is { } picture
        ? new(File.ReadAllBytes(picture), "image/svg+xml")
        : throw new RequestException($"There is no picture \"{file}\".", StatusCodes.Status404NotFound);
}
