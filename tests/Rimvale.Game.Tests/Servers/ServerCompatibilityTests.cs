using Rimvale.Server;

namespace Rimvale.Game.Tests;

public sealed class ServerCompatibilityTests
{
    [Theory]
    [InlineData(401, "The signature is wrong.", "1.0", "Alert_Wrong_key")]
    [InlineData(401, "The request doesn't prove who sent it.", "1.0", "Alert_No_internet")]
    [InlineData(400, "There is no query \"getNews\".", "1.0", "Alert_Server_too_old")]
    [InlineData(400, "There is no query \"getNews\".", "99.0", "Alert_Game_too_old")]
    [InlineData(503, "Later.", "1.0", "Alert_No_internet")]
    public void The_alert_says_why_the_server_rejects_the_games_requests(int status, string error, string version, string alert)
    {
        using var game = new TestGame();
        game.Root.ServerCompatibility.LearnVersion(version);
        game.Server.Answer = _ => (status, $$"""{"errorDescription":{{QueryData.Quote(error)}}}""");
        game.Root.serverGameState.InitiateSessionDownload(static () => { });
        game.RunUntil(() => game.ShownAlerts.Count > 0);
        Assert.Equal(alert, game.ShownAlerts[0].Description.Text);
    }

    [Fact]
    public void The_server_logs_a_wrong_signing_key_once()
    {
        var folder = Directory.CreateTempSubdirectory("other-key-");
        try
        {
            var log = new List<string>();
            using (var server = GameServer.Start(new()
            {
                Data = Path.Combine(folder.FullName, "players.db"), Content = HostOptions.Headless.ContentFolder, Log = log.Add,
            }))
            {
                ServerSettings settings = new(server.Address, server.GameStateAddress, "another key");
                using var game = new TestGame(settings, Path.Combine(folder.FullName, "game"));
                game.Root.InitVDOperations();
                for (var i = 1; i <= 3; i++)
                {
                    game.RunUntil(() => game.ShownAlerts.Count == i);
                    Assert.Equal("Alert_Wrong_key", game.ShownAlerts[^1].Description.Text);
                    game.ShownAlerts[^1].CallBack!("try_again");
                }
            }
            Assert.Contains("RIMVALE_SIGNING_KEY", Assert.Single(log));
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    [Fact]
    public void Values_that_an_older_server_does_not_know_are_left_out()
    {
        var query = new QueryData(new UpgradeCardRequest(1, 50, coins: 20, copies: 2));
        Assert.Contains("(type:1,entity_id:50)", query.ConstructQuery(new(1, 0)));
        Assert.Contains("(type:1,entity_id:50,coins:20,copies:2)", query.ConstructQuery(new(1, 1, 0)));
        Assert.Equal("old,inner{old}", RecordQuestion.For(typeof(Grown), new(1, 0)));
        Assert.Equal("old,inner{old,young},young", RecordQuestion.For(typeof(Grown), new(1, 1, 0)));
    }

    sealed record Grown(int old, GrownPart inner)
    {
        [Since("1.1")] public int young { get; set; }
    }

    sealed record GrownPart(int old)
    {
        [Since("1.1")] public int young { get; set; }
    }
}
