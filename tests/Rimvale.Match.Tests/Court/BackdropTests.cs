/*
 * These tests check which scenery folder a match gets and whether the pictures of the courts can
 * be found. They need only a headless host, without a match.
 */
namespace Rimvale.Match.Tests;

public sealed class BackdropTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// Settled court settings win over the ordered court, so harbour with castle gives castle. A
    /// generic or missing court falls back to the valley.
    /// </summary>
    [Theory]
    [InlineData("harbour", null, "courts/harbour")]
    [InlineData("harbour", "castle", "courts/castle")]
    [InlineData("GenericCourt", null, "courts/valley")]
    [InlineData(null, null, "courts/valley")]
    public void A_match_shows_the_scenery_of_its_court(string? ordered, string? settled, string seen)
    {
        var parameters = new GameStartParameters { courtModel = ordered is null ? null : new CourtModel { assetBundleName = ordered } };
        if (settled is not null) parameters.SetCourtSettings(new() { assetBundleName = settled });
        Assert.Equal(seen, Backdrop.Find(_host, parameters));
    }

    [Fact]
    public void No_court_lacks_a_picture()
    {
        var courts = Directory.GetDirectories(Path.Combine(_host.Options.ContentFolder, "art/courts"));
        // An empty folder would let the next check pass without looking at a single picture.
        Assert.NotEmpty(courts);
        Assert.DoesNotContain(courts.SelectMany(court => Backdrop.PicturesOf(_host, $"courts/{Path.GetFileName(court)}")),
            static it => it.IsMissing);
    }

    [Fact]
    public void The_pictures_of_a_court_include_those_that_it_shares_with_other_courts()
    {
        var pictures = Backdrop.PicturesOf(_host, "courts/harbour").Select(static picture => picture.Name).ToHashSet();
        // Harbour also uses the valley's fans, so its list must reach beyond its own folder.
        Assert.Superset(new HashSet<string> { "courts/harbour/sea", "courts/valley/fan-cap", "courts/valley/fan-cap-cheer" }, pictures);
    }
}
