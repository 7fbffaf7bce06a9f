namespace Rimvale.Game.Tests;

public sealed class RVNewsPanelTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void News_counts_as_read_after_it_has_been_in_view()
    {
        _game.Root.rgVDDataHolder.newsInfos = [.. Enumerable.Range(1, 9).Select(static number => new NewsInfo
        {
            id = $"n{number}", offerTitle = "For {0}", alertType = NewsType.TEXT, description = "The goat ate the paper.",
            startDate = "2026-12-20",
        })];
        _game.Root.IntializeAllManagers();
        var news = _game.Root.Managers!.newsManager;
        var panel = _game.Root.OpenPanel(new RVNewsPanel());
        _game.Host.RunFor(0.5f);
        Assert.Equal(9, news.Unread);
        _game.Host.RunFor(1);
        Assert.Equal((true, false), (news.IsRead(news.News[0]), news.IsRead(news.News[^1])));

        panel.Object.FindBelow<ScrollView>()!.NormalizedPosition = Vector2.Zero;
        _game.Host.RunFor(1.5f);
        Assert.True(news.IsRead(news.News[^1]));
        Assert.Equal(9 - news.Unread, _game.Events.Count(static told => told.StartsWith("PelloraMessageRead", StringComparison.Ordinal)));
        // News that was never in view is still unread.
        Assert.True(news.Unread > 0);
    }

    [Theory]
    [InlineData("en", "December 20, 2026")]
    [InlineData("es", "20 de diciembre de 2026")]
    [InlineData("es-mx", "20 de diciembre de 2026")]
    [InlineData("pt-br", "20 de dezembro de 2026")]
    public void Dates_are_written_in_the_players_language(string language, string day)
    {
        LocalizationManager.Of(_game.Host).LoadLanguage(language);
        Assert.Equal(day, RVNewsManager.DateOf(new() { startDate = "2026-12-20" }));
    }
}
