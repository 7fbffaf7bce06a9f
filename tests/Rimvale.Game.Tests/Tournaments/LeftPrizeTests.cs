namespace Rimvale.Game.Tests;

public sealed class LeftPrizeTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Who_comes_back_long_after_the_cup_still_gets_their_prize_once()
    {
        using (var first = new WholeGame(_folder)) first.RunToMenu();
        WholeGame.Change(_folder, """json_set(state, '$.tournament', json('{"startTime":86400,"leagueID":"5","index":4,"playCount":9,"isQualified":true,"rank":12}'))""");
        using (var game = new WholeGame(_folder))
        {
            game.RunToMenu();
            var coins = game.Root.gameSessionManager.HudInfo.coins;
            game.RunAtHomeUntil(() => game.Alert?.Description.Text == "tournament_left_prize");
            game.Answer("Claim");
            game.RunAtHomeUntil(() => game.Host.Find<BoxRewardsAnimationPanel>() is not null);
            Assert.True(game.Root.gameSessionManager.HudInfo.coins > coins);
        }
        using var next = new WholeGame(_folder);
        next.RunToMenu();
        Assert.False(next.Root.tournament.HasLeftPrize);
    }
}
