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
    public async Task The_page_of_a_link_hands_it_on_and_nothing_in_it_becomes_markup()
    {
        Assert.Contains("href=\"rimvale:eyJhIjoxfQ==\"", await _client.GetText("/data/deeplink.html?eyJhIjoxfQ=="),
            StringComparison.Ordinal);
        Assert.DoesNotContain("<script", await _client.GetText("/data/deeplink.html?\"><script>"), StringComparison.OrdinalIgnoreCase);
    }

    [Theory]
    [InlineData("en", "en")]
    [InlineData("es", "es")]
    [InlineData("es-mx", "es-mx")]
    [InlineData("pt-br", "pt-br")]
    [InlineData("fi", "en")]
    [InlineData("../../config/cards", "en")]
    public async Task The_pages_of_the_settings_speak_the_players_language(string wanted, string spoken)
    {
        foreach (var page in ServerPages.Names)
            Assert.Contains($"<html lang=\"{spoken}\">", await _client.GetText($"{ServerPages.Path}{page}?language={wanted}"),
                StringComparison.Ordinal);
    }
}
