namespace Rimvale.Game.Tests;

public sealed class ServerTimerTests : IDisposable
{
    const long Start = 1_700_000_000_500;

    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    ServerTimer Clock => _game.Root.serverTimer;

    [Fact]
    public void The_clock_follows_the_server_even_if_game_time_is_frozen()
    {
        Assert.Equal(_game.Host.Clock.UtcNow.ToUnixTimeSeconds(), Clock.ServerTimeStamp);

        Clock.ServerStartTimeInMilliSec = Start;
        using var frozen = _game.Host.Clock.Scale.Freeze();
        _game.Host.Frame(2.75f);
        Assert.Equal((Start + 2750, (Start + 2750) / 1000), (Clock.ServerTimeStampInMilliSec, Clock.ServerTimeStamp));
    }

    [Fact]
    public void Countdowns_are_right_after_the_computer_has_slept_during_a_frame()
    {
        Clock.ServerStartTimeInMilliSec = Start;
        // Such a frame is only counted as a short one, and the game isn't paused.
        ((SteppedTime)_game.Host.Options.WallClock).Advance(TimeSpan.FromHours(8));
        _game.Host.Frame(1);
        Assert.Equal(Start + 1000 + 8 * 3_600_000, Clock.ServerTimeStampInMilliSec);
    }

    [Theory]
    [InlineData("""{"ctms":"1700000900000"}""", 1_700_000_900_000)]
    [InlineData("""{"ctms":1700000900000}""", 1_700_000_900_000)]
    [InlineData("""{"ctms":"soon"}""", Start + 600_000)]
    [InlineData("[]", Start + 600_000)]
    [InlineData("no JSON", Start + 600_000)]
    public void After_a_time_in_the_background_the_machines_clock_is_used_until_the_server_responds(string reply, long time)
    {
        Clock.ServerStartTimeInMilliSec = Start;
        _game.Server.Answer = _ => (200, reply);
        _game.StayAway(600);
        Assert.Equal(Start + 600_000, Clock.ServerTimeStampInMilliSec);

        _game.RunUntil(() => _game.Server.Questions.Count > 0 && Clock.ServerTimeStampInMilliSec > time);
        Assert.InRange(Clock.ServerTimeStampInMilliSec, time, time + 5000);
        Assert.Equal("/api/v2/production/rimvale/users/getTimeStamp.json", _game.Server.Questions[0].Path);
    }

    [Fact]
    public void The_server_is_not_asked_for_the_time_before_the_game_code_is_known()
    {
        Clock.ServerStartTimeInMilliSec = Start;
        _game.Root.runTimeInfoHandler.gameCode = "";
        _game.StayAway(600);
        _game.Host.RunFor(1);
        _game.Root.runTimeInfoHandler.gameCode = "rimvale";
        _game.RunUntil(() => _game.Server.Questions.Count > 0);
        Assert.Equal("/api/v2/production/rimvale/users/getTimeStamp.json", _game.Server.Questions[0].Path);
    }

    [Fact]
    public void The_server_is_asked_again_if_the_game_was_minimised_while_it_waited_for_the_first_response()
    {
        _game.Root.runTimeInfoHandler.gameCode = "";
        var pause = new TaskCompletionSource();
        _game.Server.Wait = question => question.Path.Contains("gameStart", StringComparison.Ordinal) ? pause.Task : null;
        _game.Server.Answer = static question => (200, question.Path.Contains("gameStart", StringComparison.Ordinal)
            ? $$"""{"isLogin":1,"gameCode":"rimvale","ctms":{{Start}}}"""
            : $$"""{"ctms":{{Start + 600_000}}}""");
        _game.Root.InitVDOperations();
        _game.RunUntil(() => _game.Server.Questions.Count > 0);
        _game.StayAway(600);
        pause.SetResult();
        _game.RunUntil(() => Clock.ServerTimeStampInMilliSec is >= Start + 600_000 and < Start + 700_000);
    }

    [Theory]
    [InlineData(-2)]
    [InlineData(2)]
    public void The_server_is_asked_for_the_time_when_the_machines_clock_is_set(int hours)
    {
        Clock.ServerStartTimeInMilliSec = Start;
        var time = Start + hours * 3_600_000;
        _game.Server.Answer = _ => (200, $$"""{"ctms":{{time}}}""");
        _game.Host.RunFor(1);
        Assert.Empty(_game.Server.Questions);
        ((SteppedTime)_game.Host.Options.WallClock).Set(_game.Host.Clock.UtcNow.AddHours(hours));
        _game.RunUntil(() => Math.Abs(Clock.ServerTimeStampInMilliSec - time) < 60_000);
    }

    [Fact]
    public void The_server_is_asked_for_the_time_until_it_responds()
    {
        Clock.ServerStartTimeInMilliSec = Start;
        _game.Server.Ping = "0";
        _game.Server.Answer = static _ => null;
        _game.StayAway(600);
        _game.RunUntil(() => !_game.Root.InternetValidator.IsInternetAvailable);

        _game.Server.Answer = static _ => (200, $$"""{"ctms":{{Start}}}""");
        _game.Server.Ping = "1";
        _game.RunUntil(() =>
        {
            _game.Host.RunFor(1);
            return Clock.ServerTimeStampInMilliSec < Start + 600_000;
        });
    }
}
