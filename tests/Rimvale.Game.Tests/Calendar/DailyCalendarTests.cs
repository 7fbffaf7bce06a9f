namespace Rimvale.Game.Tests;

public sealed class DailyCalendarTests : IDisposable
{
    readonly ServedGame _served = new();

    public void Dispose() => _served.Dispose();

    [Fact]
    public void The_calendar_shows_the_current_month_until_the_server_has_sent_the_players_day()
    {
        _served.Pass(TimeSpan.FromDays(100));
        _served.Root.Calendar.ApplyServerData(new());
        Assert.Equal(_served.Now.Month, _served.Root.Calendar.Month.monthId);
    }
}
