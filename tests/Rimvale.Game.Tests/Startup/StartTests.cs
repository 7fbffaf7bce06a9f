namespace Rimvale.Game.Tests;

/// <summary>Tests of the whole game: its start, and the changes between menu and match.</summary>
public sealed class StartTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [InlineData("gameStart.json", "")]
    [InlineData("login.json", "gameStart.json")]
    [InlineData("download.json", "login.json")]
    [InlineData("onPendingGameResult", "download.json")]
    [InlineData("getTutorialInfo", "download.json")]
    public void Wherever_the_server_stops_the_player_tries_again_and_only_that_is_repeated(string request, string before)
    {
        using var game = new WholeGame(_folder);
        game.Gate.ClosesBefore = request;
        game.RunUntil(() => MainGameHandler.Find(game.Host) is not null);
        game.Root.gameSessionManager.userLocalDB.gameLocalData.gameMatchId = "left open";

        game.RunUntil(() => game.Alert is not null);
        Assert.Equal("try_again", Assert.Single(game.Alert!.Buttons).Id);
        var known = game.Gate.Requests.Count(line => line.Contains(before));
        game.Gate.Open();
        game.Answer("Try again");
        game.RunToMenu();

        if (before != "") Assert.Equal(known, game.Gate.Requests.Count(line => line.Contains(before)));
        Assert.Equal("", game.Root.gameSessionManager.userLocalDB.gameLocalData.gameMatchId);
        game.Host.RunFor(1);
        Assert.Null(game.Alert);
    }

    [Fact]
    public void A_server_of_ones_own_that_cannot_start_is_tried_again()
    {
        using var game = new WholeGame(_folder, failedStarts: 1);
        game.RunUntil(() => game.Alert is not null);
        game.Answer("Try again");
        game.RunToMenu();
    }

    [Fact]
    public void Who_lost_the_proof_of_their_account_may_begin_anew()
    {
        string lost;
        using (var first = new WholeGame(_folder))
        {
            first.RunToMenu();
            lost = first.Root.gameSessionManager.UserID;
        }
        foreach (var file in Directory.EnumerateFiles(Path.Combine(_folder, LocalFiles.Root), "Identity*")) File.Delete(file);

        using var second = new WholeGame(_folder);
        second.RunUntil(() => second.Alert is not null);
        second.Answer("Yes");
        second.RunToMenu();
        Assert.NotEqual(lost, second.Root.gameSessionManager.UserID);
    }

    [Theory]
    [InlineData("", false)]
    [InlineData("gameInfoVersion", true)]
    [InlineData("gameVersion", true)]
    [InlineData("language", true)]
    public void The_configuration_is_downloaded_only_when_it_may_be_another(string change, bool isDownloaded)
    {
        using (var first = new WholeGame(_folder)) first.RunToMenu();
        var file = Path.Combine(_folder, "GameDoc", UserLocalDB.FileName);
        File.WriteAllText(file, File.ReadAllText(file).Replace($"\"{change}\":\"", $"\"{change}\":\"0"));

        var language = change == "language" ? new System.Globalization.CultureInfo("es") : HostOptions.Headless.Language;
        using var second = new WholeGame(_folder, HostOptions.Headless with { Language = language });
        second.RunToMenu();
        Assert.Equal(isDownloaded, second.Gate.Requests.Any(static line => line.Contains("download.json")));
        Assert.DoesNotContain(second.Gate.Requests, static line => line.Contains("login.json"));
    }

    [Fact]
    public void After_a_reload_there_is_one_root_and_each_listener_hears_everything_once()
    {
        using var game = new WholeGame(_folder);
        game.RunToMenu();
        var (first, listeners) = (game.Root, CountListeners());
        first.ReloadGame();
        Assert.Empty(game.Host.Scenes.Open);
        game.RunUntil(() => MainGameHandler.Find(game.Host) is not null);
        game.RunToMenu();

        Assert.Single(game.Host.Scenes.Persistent.Root.Children, static child => child.Name == nameof(MainGameHandler));
        Assert.NotSame(first, game.Root);
        Assert.Equal(listeners, CountListeners());

        (int?, int?, int?) CountListeners() => (
            game.Root.gameSessionManager.onHudValuesChanged.Tell?.GetInvocationList().Length,
            game.Root.sceneSwitcher.OnLevelLoaded.Tell?.GetInvocationList().Length,
            game.Host.Scenes.Loaded.Tell?.GetInvocationList().Length);
    }

    [Fact]
    public void Between_menu_and_match_nothing_piles_up()
    {
        using var game = new WholeGame(_folder);
        game.RunToMenu();
        List<int> objects = [];
        for (var i = 0; i < 10; i++)
        {
            game.Host.RunFor(1);
            game.RunToMatch();
            game.Host.Find<AnimationManager>()!.Continue!();
            game.RunToMenu();
            // Wait until the leaderboard has loaded: it adds objects.
            game.RunUntil(() => game.Host.Find<LeaderboardUIManager>()?.OwnPlace is not null);
            game.Host.RunFor(1);
            objects.Add(Count(game.Host.Scenes.Persistent.Root) + Count(game.Host.Scenes.Open[0].Root));
        }
        Assert.Single(objects.Skip(1).Distinct());

        static int Count(SceneObject it) => 1 + it.Components.Count + it.Children.Sum(Count);
    }

    [Fact]
    public void The_versus_screen_opens_on_a_match_that_stands_already()
    {
        using var game = new WholeGame(_folder);
        game.RunToMenu();
        game.Host.RunFor(1);
        var isCovered = false;
        game.Host.Scenes.Loaded.Add(scene => isCovered = scene.Name == GameScene.Name && game.Host.Find<VsScreenView>() is not null);
        game.RunToMatch();
        Assert.True(isCovered);
        game.Host.RunFor(1);
        Assert.Null(game.Host.Find<VsScreenView>());
    }

    [Fact]
    public void Two_steps_back_from_the_menu_lead_out_of_the_game()
    {
        using var game = new WholeGame(_folder);
        game.RunToMenu();
        game.Host.RunFor(1);
        var input = new SimulatedInput(game.Host);
        input.Strike(Key.Back);
        game.Host.RunFor(3);
        input.Strike(Key.Back);
        game.Host.RunFor(0.5f);
        Assert.Null(game.Alert);
        input.Strike(Key.Back);
        game.Host.RunFor(0.5f);
        game.Answer("Yes");
        game.Host.RunFor(1);
        Assert.True(game.Host.HasQuit);
    }
}
