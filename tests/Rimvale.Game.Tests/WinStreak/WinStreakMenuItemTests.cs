using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

public sealed class WinStreakMenuItemTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void After_a_defeat_the_win_streak_tile_shows_the_wins_that_the_player_may_lose()
    {
        _game.Root.InstallConfiguration(
            RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(HostOptions.Headless.ContentFolder + "/config").ToArchive().Zip));
        var streak = _game.Session.SpecialStats;
        (streak.main_win_streak_start_time, streak.main_win_streak_day_reward) = ($"{_game.Root.serverTimer.ServerTimeStamp}", true);
        var tile = _game.Host.Scenes.Persistent.Root.Screen("Home").Part("Streak", WinStreakMenuItem.Width, WinStreakMenuItem.Height).Object
            .Add(new WinStreakMenuItem(_game.Root, static () => { }));
        for (var match = 0; match < 4; match++) Play(hasWon: true);
        Assert.Contains("Win streak", tile.Object.Texts());

        Play(hasWon: false);
        Assert.Equal(["4 wins", "In danger"], tile.Object.Texts());

        Play(hasWon: true);
        Assert.DoesNotContain("In danger", tile.Object.Texts());

        void Play(bool hasWon)
        {
            streak.Add(hasWon, WINSTREAK_STATUS.REVIVE);
            _game.Root.winStreak.OnChanged.Listeners?.Invoke();
            _game.Host.Frame(0.02f);
        }
    }
}
