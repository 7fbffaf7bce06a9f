namespace Rimvale.Server;

/// <summary>The download of pictures for the news.</summary>
static class NewsPictures
{
    [RestCall(NewsInfo.PicturePath, Access = Access.All)]
    static Answer Send(RequestContext context, string file) =>
        // The name is compared with those of the existing files, so it can't lead out of the folder.
        Directory.EnumerateFiles(Path.Combine(context.Configuration.Content, "news"))
            .FirstOrDefault(picture => Path.GetFileName(picture) == file) is { } picture
        ? new(File.ReadAllBytes(picture), "image/svg+xml")
        : throw new RequestException($"There is no picture \"{file}\".", StatusCodes.Status404NotFound);
}
