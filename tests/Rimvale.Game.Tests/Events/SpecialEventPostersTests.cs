/*
 * Sets the server's time to noon on a day of each event and checks the one poster offered then.
 * Just one event may be running at each of these times, because Single fails on none or several.
 * The picture is compared by name, so no image has to be looked at.
 */
namespace Rimvale.Game.Tests;

public sealed class SpecialEventPostersTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("2026-12-27", "Lantern Row", "home/mode-event")]
    [InlineData("2027-01-09", "The Goat Race", "events/poster-o5")]
    [InlineData("2027-01-16", "Quiet, Please", "events/poster-o6")]
    public void Only_lantern_row_has_the_lantern_on_its_poster(string day, string title, string picture)
    {
        _game.Root.InstallConfiguration(ShippedCards.Configuration);
        _game.Root.IntializeAllManagers();
        _game.Root.serverTimer.ServerStartTimeInMilliSec = DateTimeOffset.Parse($"{day}T12:00Z", null).ToUnixTimeMilliseconds();

        var poster = SpecialEventPosters.Of(_game.Root).Single();
        Assert.Equal((title, picture), (poster.Title.In(LocalizationManager.Of(_game.Host)), poster.Picture.Name));
    }
}
