namespace Rimvale.Game.Tests;

public sealed class RLevelTests : IDisposable
{
    readonly DirectoryInfo _content = Directory.CreateTempSubdirectory("rimvale-levels-");

    public void Dispose() => _content.Delete(recursive: true);

    [Fact]
    public void Levels_are_played_in_order_and_their_stars_and_locks_are_saved()
    {
        File.WriteAllText(Path.Combine(_content.CreateSubdirectory("levels").FullName, "valley.json"), """
            {
              "isActive": true, "LevelSelectionName": "Choice", "LoadingSceneName": "Loading",
              "LevelsConfiguration": [{ "LevelIdentifier": "a", "LevelName": "Meadow", "Unlocked": true }, { "LevelIdentifier": "b", "LevelName": "Mill" }]
            }
            """);
        using var host = new Host(HostOptions.Headless with { ContentFolder = _content.FullName });
        host.Scenes.Add("Loading", static scene => scene.Root.Add(new LoadingScene()));
        foreach (var name in (string[])["Choice", "Meadow", "Mill"]) host.Scenes.Add(name, static _ => { });
        var levels = new RLevel(host);
        Assert.Equal((1, 0), (levels.GetLockStatus("a"), levels.GetLockStatus("b")));

        levels.LoadFirstLevel();
        Assert.Equal("Meadow", Arrive());
        levels.LoadNextLevel();
        Assert.Equal("Mill", Arrive());
        levels.LoadNextLevel();
        Assert.Equal("Mill", Arrive());
        levels.LoadLevelSelection();
        Assert.Equal("Choice", Arrive());

        levels.SetStars("b", 3);
        levels.UnLockLevel("b");
        Assert.Equal((3, 1), (new RLevel(host).GetTotalStars(), new RLevel(host).GetLockStatus("b")));

        string Arrive()
        {
            host.RunFor(3);
            return host.Scenes.Open[0].Name;
        }
    }
}
