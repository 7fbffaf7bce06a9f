/*
 * Checks that the picture of a news item can be downloaded, also under a name with a language in
 * it, while other names under the same path fail.
 */
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class NewsPicturesTests
{
    [Fact]
    public async Task Only_pictures_of_the_news_can_be_downloaded()
    {
        using var server = new TestServer();
        using var client = server.Connect();
        var picture = await server.Change(static context =>
            context.Game.newsInfos.Find(static news => news.alertType == NewsType.IMAGE)!.ipadImage);
        Assert.StartsWith("<svg", await client.GetText(picture));
        Assert.StartsWith("<svg", await client.GetText(picture.Replace(".svg", ".pt-br.svg")));
        // %2f is an encoded slash, so the second name points outside the pictures' folder.
        foreach (var other in new[] { "another.svg", "..%2fconfig%2fnews.json", "" })
            await Assert.ThrowsAsync<HttpRequestException>(() => client.GetText(NewsInfo.PicturePath + other));
    }
}
