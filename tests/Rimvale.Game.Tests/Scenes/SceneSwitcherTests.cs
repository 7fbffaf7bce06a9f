namespace Rimvale.Game.Tests;

public sealed class SceneSwitcherTests : IDisposable
{
    readonly TestGame _game = new();
    readonly List<string> _opened = [];

    public SceneSwitcherTests()
    {
        foreach (var name in (string[])["MainMenu", GameScene.Name]) _game.Host.Scenes.Add(name, scene => _opened.Add(scene.Name));
        _game.Root.LoadScene(RVConstants.SCENE.MAINMENU, showAnim: false);
        _game.Host.RunFor(1);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_last_requested_scene_opens_and_events_are_raised_in_order()
    {
        var heard = new List<string>();
        var switcher = _game.Root.sceneSwitcher;
        switcher.OnLevelLoaded.Add(name => heard.Add($"in {name}"));
        switcher.OnFinishLoadingCallBack.Add(() => heard.Add("seen"));

        _game.Root.LoadScene(RVConstants.SCENE.MAINMENU);
        _game.Host.RunFor(0.2f);
        _game.Root.LoadScene(RVConstants.SCENE.GAMEPLAY, currentSceneUnloadedCompletly: () => heard.Add("gone"));
        _game.Host.RunFor(0.2f);
        Assert.Equal(["MainMenu"], _opened);
        _game.Host.RunFor(1);

        Assert.Equal(["MainMenu", GameScene.Name], _opened);
        Assert.Equal(["gone", "in GameScene", "seen"], heard);
        Assert.Equal((GameScene.Name, "MainMenu"), (switcher.GetCurrentlyLoadingLevel, switcher.GetPreviousLevel));
    }

    [Theory]
    [InlineData("Try again", GameScene.Name)]
    [InlineData("Cancel", "MainMenu")]
    public void A_failed_download_of_a_court_can_be_retried_or_cancelled(string answer, string scene)
    {
        _game.Root.rgVDDataHolder.bundleAssetsList = [new() { type = "lagoon", hdUrl = $"{_game.Server.Address}/lagoon" }];
        _game.Server.Answer = static _ => (404, "");
        _game.Root.match = new(new() { courtSettings = new() { courtModel = new() { assetBundleName = "Lagoon" } } });
        _game.Root.LoadScene(RVConstants.SCENE.GAMEPLAY);
        _game.RunUntil(() => _game.ShownAlerts.Count > 0);
        _game.Host.RunFor(0.5f);
        Assert.Equal(["MainMenu"], _opened);

        _game.Server.Files["/lagoon"] = AssetBundleManagerTests.Lagoon;
        _game.Root.popupController.Object.Press(answer);
        _game.RunUntil(() => _opened.Count == 2);
        Assert.Equal(scene, _opened[1]);
    }
}
