using System.Globalization;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

public sealed class TextFitTests
{
    [Theory]
    [InlineData("en-US")]
    [InlineData("es-ES")]
    [InlineData("es-MX")]
    [InlineData("pt-BR")]
    public void All_texts_fit_into_the_menu_and_its_panels_even_with_large_numbers(string language)
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless with { Language = CultureInfo.GetCultureInfo(language) }));
        // There is no server at this address.
        var game = MainGameHandler.Open(host, new("http://127.0.0.1:9", "http://127.0.0.1:9/graphql", "none"));
        game.InstallConfiguration(
            RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(Path.Combine(HostOptions.Headless.ContentFolder, "config")).ToArchive().Zip));
        game.gameSessionManager.UserProfile = new()
        {
            name = "Mila",
            scores = new() { coins = 1_250_000, cash = 12_380, trophies = 12_362, level_number = 10 },
            stats = new()
            {
                matches_won = 1234, matches_lost = 1187, continuous_games_won = 27, continuous_games_lost = 12,
                total_game_points = 63_120, best_game_points = 88,
                pt1_total_goals = 16_400, pt1_success_goals = 14_522, games_won_with_out_booster_cards = 1128,
                total_booster_cards_used = 13_304,
            },
        };
        game.IntializeAllManagers();
        game.gameSessionManager.Rooms = [.. game.rgVDDataHolder.itemListInfo.Select(static court =>
            new StageSessionInfo { room_id = court.ID, trophies_won = 3200, trophies_lost = 2600 })];
        game.gameSessionManager.SetMaxUnlockedCourt();
        MainMenuManager.Register(host);
        host.Scenes.Load(RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU));
        host.RunFor(3);

        SortedSet<string> cut = [.. FindCut(host.Scenes.Open[0].Root)];
        foreach (var name in GamePanels.All.Keys)
        {
            var panel = GamePanels.Open(game, name)!;
            host.RunFor(1);
            cut.UnionWith(FindCut(panel.Object).Select(text => $"{name}: {text}"));
            panel.Object.DestroyNow();
        }
        Assert.Empty(cut);
    }

    /// <summary>Finds the texts that don't fit, although their font has the smallest permitted size. They end with three dots.</summary>
    static IEnumerable<string> FindCut(SceneObject below)
    {
        foreach (var label in Screens.Find<Label>(below)
            .Where(static label => label.Shortens && label.Object.Find<Area>() is { Width: > 0 }))
        {
            // For wrapped texts, FindFittingSize approximates the size by bisection, and its result is slightly too small.
            const float Tolerance = 0.25f;
            var smallest = label.SmallestSize;
            label.SmallestSize = 1;
            if (label.FindFittingSize() < Math.Min(smallest, label.Size) - Tolerance) yield return label.Text;
            label.SmallestSize = smallest;
        }
    }
}
