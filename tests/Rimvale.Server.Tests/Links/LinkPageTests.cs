/*
 * Fetches the deep-link page with a plain query and with one that closes the attribute and opens a
 * script, checking that only the link comes through.
 */
namespace Rimvale.Server.Tests;

public sealed class LinkPageTests
{
    [Fact]
    public async Task The_page_hands_the_link_on_and_nothing_in_it_becomes_markup()
    {
        using var server = new TestServer();
        using var client = server.Connect();
        Assert.Contains("href=\"rimvale:eyJhIjoxfQ==\"", await client.GetText("/data/deeplink.html?eyJhIjoxfQ=="), StringComparison.Ordinal);
        Assert.DoesNotContain("<script", await client.GetText("/data/deeplink.html?\"><script>"), StringComparison.OrdinalIgnoreCase);
    }
}
