/*
 * Checks the countdowns of TimerManager, which follow the server's time and not the speed of the
 * game. Callbacks write into one shared list, so the tests compare their order as well as their
 * number. RVQuestTimer is tested on top of the same manager.
 */
namespace Rimvale.Game.Tests;

public sealed class TimerManagerTests : IDisposable
{
    readonly TestGame _game = new();
    readonly List<string> _heard = [];

    public void Dispose() => _game.Dispose();

    TimerManager Timers => _game.Root.timerManager;

    long Now => _game.Root.serverTimer.ServerTimeStamp;

    /// <summary>
    /// At most two units are shown, so 90061 seconds lose their minute and second. At 605 seconds
    /// the five seconds are dropped too, though 125 keeps them.
    /// </summary>
    [Theory]
    [InlineData(-5, "0s")]
    [InlineData(59, "59s")]
    [InlineData(120, "2m")]
    [InlineData(125, "2m 5s")]
    [InlineData(605, "10m")]
    [InlineData(3600, "1h")]
    [InlineData(3660, "1h 1m")]
    [InlineData(86400, "1d")]
    [InlineData(90061, "1d 1h")]
    public void Durations_are_shown_in_a_short_form(long seconds, string text) => Assert.Equal(text, Timers.DisplayTimer(seconds));

    [Fact]
    public void A_countdown_reports_each_second_and_ends_once()
    {
        Timers.AddTimer(Now, 2, () => _heard.Add("over"), (left, text) => _heard.Add($"{left} {text}"));
        // This countdown ended 40 seconds ago, but without a callback for its updates its end
        // isn't reported either.
        Timers.AddTimer(Now - 100, 60, () => _heard.Add("unwatched"), null);
        using var frozen = _game.Host.Clock.Scale.Freeze();
        _game.Host.RunFor(5);
        Assert.Equal(["2 2s", "1 1s", "over", "0 0s"], _heard);
    }

    [Fact]
    public void Callbacks_can_remove_and_start_countdowns()
    {
        var first = "";
        // The removed countdown still gives its last update, and the one started inside the
        // callback ends after that.
        first = Timers.AddTimer(Now, 0, () =>
        {
            Timers.RemoveTimer(first);
            Timers.AddTimer(Now, 0, () => _heard.Add("next"), (_, _) => { });
        }, (_, _) => _heard.Add("told"));
        Timers.RemoveTimer(Timers.AddTimer(Now, 0, () => _heard.Add("removed"), (_, _) => { }));
        _game.Host.RunFor(3);
        Assert.Equal(["told", "next"], _heard);
    }

    [Fact]
    public void Starting_a_quest_timer_again_replaces_its_countdown()
    {
        var timer = new RVQuestTimer(Timers, _game.Root.serverTimer);
        timer.TimerUpdate.Add(_heard.Add);
        timer.StartTimer(1, () => _heard.Add("old"));
        timer.StartTimer(2, () => _heard.Add("new"));
        _game.Host.RunFor(4);
        Assert.Equal(["2s", "1s", "new", "0s"], _heard);
    }
}
