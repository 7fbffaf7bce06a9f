namespace Rimvale.Game.Tests;

public sealed class DailyCalendarTests : IDisposable
{
    readonly ServedGame _served = new();

    public void Dispose() => _served.Dispose();

    [Fact]
    public void Until_the_server_has_told_the_players_day_it_shows_the_month_that_it_is()
    {
        _served.Pass(TimeSpan.FromDays(100));
        _served.Root.Calendar.ApplyServerData(new());
        Assert.Equal(_served.Now.Month, _served.Root.Calendar.Month.monthId);
    }
}
