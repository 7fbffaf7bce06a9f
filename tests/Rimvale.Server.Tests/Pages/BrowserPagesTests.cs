/*
 * Requests the pages meant for a browser from a TestServer and checks their link and language;
 * xUnit builds a new instance of the class, and so a new server and client, for each test case.
 */
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class BrowserPagesTests : IDisposable
{
    readonly TestServer _server = new();
    readonly TestClient _client;

    public BrowserPagesTests() => _client = _server.Connect();

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public async Task The_link_page_passes_the_link_on_without_letting_it_add_markup()
    {
        Assert.Contains("href=\"rimvale:eyJhIjoxfQ==\"", await _client.GetText("/data/deeplink.html?eyJhIjoxfQ=="),
            StringComparison.Ordinal);
        Assert.DoesNotContain("<script", await _client.GetText("/data/deeplink.html?\"><script>"), StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// The language is read back from the html tag of each page in ServerPages.Names. The
    /// unsupported fi falls back to en, and so does a value shaped like a file path.
    /// </summary>
    [Theory]
    [InlineData("en", "en")]
    [InlineData("es", "es")]
    [InlineData("es-mx", "es-mx")]
    [InlineData("pt-br", "pt-br")]
    [InlineData("fi", "en")]
    [InlineData("../../config/cards", "en")]
    public async Task Web_pages_use_the_requested_language_or_else_English(string wanted, string spoken)
    {
        foreach (var page in ServerPages.Names)
            Assert.Contains($"<html lang=\"{spoken}\">", await _client.GetText($"{ServerPages.Path}{page}?language={wanted}"),
                StringComparison.Ordinal);
    }
}
