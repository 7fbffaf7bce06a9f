namespace Rimvale.Server;

/// <summary>Gives out the pictures that the news name.</summary>
static class NewsPictures
{
    [RestCall(NewsInfo.PicturePath, Access = Access.All)]
    static Answer Send(World world, string file) => world.Game.newsInfos.Exists(news => news.ipadImage.EndsWith($"/{Uri.EscapeDataString(file)}", StringComparison.Ordinal))
        ? new(File.ReadAllBytes(Path.Combine(world.Configuration.Content, "news", file)), "image/svg+xml")
        : throw new RequestException($"There is no picture \"{file}\".", StatusCodes.Status404NotFound);
}
