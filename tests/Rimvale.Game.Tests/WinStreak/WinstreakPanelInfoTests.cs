namespace Rimvale.Game.Tests;

public sealed class WinstreakPanelInfoTests : IDisposable
{
    readonly TestGame _game = new();

    WinStreakProgress Streak => _game.Session.SpecialStats;

    public void Dispose() => _game.Dispose();

    /// <param name="revivals">How often the player has revived the streak before. The first time is free.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Pressing_enter_repeatedly_gives_up_no_wins(int revivals)
    {
        var panel = Open(revivals);
        panel.Object.Press("Let it go");
        _game.Host.RunFor(1);
        Assert.Contains("Give up your 3 wins?", _game.Root.Object.Texts());
        var input = new SimulatedInput(_game.Host);
        input.Strike(Key.Tab);
        // Cancels, moves the focus to "Keep it", and presses that.
        for (var press = 0; press < 3; press++)
        {
            input.Strike(Key.Enter);
            _game.Host.RunFor(1);
        }
        Assert.Equal(3, Streak.main_win_streak_progress);
    }

    [Fact]
    public void Wins_are_given_up_once_the_player_confirms_it()
    {
        var panel = Open(revivals: 0);
        panel.Object.Press("Let it go");
        _game.Host.RunFor(1);
        _game.Root.Object.Press("Let it go");
        _game.RunUntil(() => Streak.main_win_streak_progress == 0);
    }

    [Theory]
    [InlineData(1, "You are at the top. Take your prize.")]
    [InlineData(2, "All prizes taken. A new streak starts soon.")]
    public void No_further_prize_is_promised_if_only_steps_without_one_are_left(int wins, string promise)
    {
        _game.Root.InstallConfiguration(RG_VDDataHolder.FromJson(ShippedCards.Configuration.ToJson()));
        _game.Root.IntializeAllManagers();
        foreach (var step in _game.Root.winStreak.Steps.Skip(1)) step.rewardID = "";
        (Streak.main_win_streak_start_time, Streak.main_win_streak_day_reward, Streak.main_win_streak_progress) =
            ($"{_game.Root.serverTimer.ServerTimeStamp}", true, wins);
        var panel = _game.Root.OpenPanel(new WinstreakPanelInfo());
        _game.Host.RunFor(1);
        Assert.Contains(promise, panel.Object.Texts());
        Assert.DoesNotContain("Go on", panel.Object.Texts());
    }

    WinstreakPanelInfo Open(int revivals)
    {
        _game.Root.InstallConfiguration(ShippedCards.Configuration);
        _game.Root.IntializeAllManagers();
        _game.Server.Answer = static _ => (200, """{"data":{"it":{"status":200,"validationResult":true,"cost":0}}}""");
        _game.Session.HudInfo.cash = 100;
        (Streak.main_win_streak_start_time, Streak.main_win_streak_day_reward) = ($"{_game.Root.serverTimer.ServerTimeStamp}", true);
        (Streak.main_win_streak_progress, Streak.main_win_streak_lost, Streak.main_win_streak_revive_count) = (3, true, revivals);
        var panel = _game.Root.OpenPanel(new WinstreakPanelInfo(static () => { }));
        _game.Host.RunFor(1);
        return panel;
    }
}
