using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>Tests of the sign-in at a real server, from the first start on.</summary>
public sealed class SignInTests : IDisposable
{
    const string Magnet = "o50";

    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void The_players_state_is_the_same_after_a_restart()
    {
        var left = Play(static game =>
        {
            // The reward for linking an account contains the card copies that the upgrade below needs.
            game.Root.fbManager.Login("Ann", "a password");
            game.RunUntil(() => game.Root.fbManager.IsLoggedIn);
            Assert.True(game.Ask<bool>(game.Root.fbManager.LinkGame));
            game.Session.AddRewards(game.Ask<MatchRewards?>(tell => game.Root.serverGameState.OnFbLoginRewardClaim(tell))!, "");

            game.Root.CardUpgrades.UpgradeCard(Magnet, static _ => { });
            Assert.Equal(2, game.Session.GetCardLevel(Magnet));
            Assert.True(game.Ask<bool>(tell => game.Session.UpdateNewUserName("\"Añ\\ {€}", tell)));
            Download(game);
            Assert.Equal((2, "\"Añ\\ {€}"), (game.Session.GetCardLevel(Magnet), game.Session.ProfileName));
        });
        Assert.Equal(left, Play(Download));

        foreach (var file in Directory.EnumerateFiles(Path.Combine(_folder, "game"), "*", SearchOption.AllDirectories))
            if (Path.GetFileName(file) is not ("UserInfo.json" or KeyRing.FileName))
                File.Delete(file);
        Assert.Equal(left, Play(Download));
    }

    [Fact]
    public void Players_get_a_new_account_if_the_server_has_lost_theirs()
    {
        var lost = Play(static game => game.Session.SetDeviceName());
        Directory.Delete(Path.Combine(_folder, "server"), recursive: true);
        var begun = Play(Download);
        Assert.NotEqual(lost, begun);
        Assert.Equal(begun, Play(Download));

        // If the file with the open game's key is lost, the game finds a copy of the key.
        File.Delete(Path.Combine(_folder, "game", LocalFiles.Root, KeyRing.FileName));
        Assert.Equal(begun, Play(Download));
    }

    static void Download(TestGame game)
    {
        var isIn = false;
        game.Root.serverGameState.InitiateSessionDownload(() => isIn = true);
        game.RunUntil(() => isIn);
    }

    TestGame Start(GameServer server)
    {
        var game = new TestGame(new(server.Address, server.GameStateAddress, server.SigningKey), Path.Combine(_folder, "game"));
        game.Root.InitVDOperations();
        game.RunUntil(() => game.Root.IsDestroyed || game.Root.runTimeInfoHandler.launchOperationsCompleted);
        if (!game.Root.IsDestroyed) return game;
        // The server knows none of the players on this machine, so a new game begins.
        game.Dispose();
        return Start(server);
    }

    /// <summary>Starts the server and the game, signs in, calls play, and ends both. Returns the player's final state as a text.</summary>
    string Play(Action<TestGame> play)
    {
        using var server = GameServer.Start(new()
        {
            Data = Path.Combine(_folder, "server", "players.db"), Content = HostOptions.Headless.ContentFolder
        });
        using var game = Start(server);
        play(game);
        Assert.Empty(game.ShownAlerts);
        var session = game.Session;
        return string.Join('\n', [$"{session.UserID} {session.ProfileName} {session.HudInfo}", .. session.SessionCardDetails]);
    }
}
