/*
 * Checks the month and the countdown of the daily calendar on a served game whose time the tests
 * move forward.
 */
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

    [Fact]
    public void On_the_last_day_of_a_month_the_countdown_ends_with_the_month()
    {
        var calendar = _served.Root.Calendar;
        Assert.Equal(_served.Now.AddDays(1).ToUnixTimeSeconds(), calendar.NextReward);
        var midnight = new DateTimeOffset(_served.Now.Year, _served.Now.Month, 1, 0, 0, 0, TimeSpan.Zero).AddMonths(1);
        // Stops at 19:00 on the last day of the month. A full day from there would reach into the
        // next month, so the countdown must be cut at midnight.
        _served.Pass(midnight.AddHours(-5) - _served.Now);
        _served.Leave();
        Assert.Equal(midnight.ToUnixTimeSeconds(), _served.Root.Calendar.NextReward);
    }
}
