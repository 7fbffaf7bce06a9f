/*
 * Drives the game's menu on a headless host, draws it on a real device, and times the frames after
 * each change. Run installs the configuration first, because the session's cards and rooms are
 * taken from it, then sets up the managers and registers the menu. Two rounds then go through the
 * pages, the Play button and the panels, each by way of Change, which performs one action and
 * prints one line. All changes share one host, so each starts where the one before it ended.
 */
using System.Diagnostics;
using Microsoft.Xna.Framework.Graphics;
using Rimvale.Game;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Bench;

/// <summary>Goes through the menu, and tells for each change of screen which frames took longer than the screen's rhythm allows.</summary>
static class MenuBench
{
    /// <summary>Milliseconds.</summary>
    const double Rhythm = 16;

    public static void Run(GraphicsDevice device)
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless) with { Window = (device.Viewport.Width, device.Viewport.Height) });
        host.View.Fit(device.Viewport.Width, device.Viewport.Height);
        using var renderer = new Renderer(host, device);
        var game = MainGameHandler.Open(host, new("", "", ""));
        game.InstallConfiguration(RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(host.Files.Content.PathOf("config")).ToArchive().Zip));
        // The collection is never fuller than this.
        game.gameSessionManager.SessionCardDetails = [.. game.rgVDDataHolder.cardModelInfo.Select(static card => new CardsSessionInfo { card_id = card.CardID, cards_count = 3 })];
        game.IntializeAllManagers();
        game.gameSessionManager.Rooms = [new() { room_id = game.rgVDDataHolder.itemListInfo[0].ID }];
        game.gameSessionManager.SetMaxUnlockedCourt();
        MainMenuManager.Register(host);
        var hand = new Hand(host);

        Console.WriteLine($"{"change of screen",-30}{"slowest frame",16}{"over 16 ms",14}{"resident",12}");
        // The second round repeats everything in the same process, which tells the costs of a
        // first visit from those that come back each time.
        for (var round = 1; round <= 2; round++)
        {
            Change($"menu, time {round}", () => host.Scenes.Load(RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU)));
            // HOME comes once more at the end, so that Play is clicked from there and not from the
            // last page of the enumeration.
            foreach (var page in Enum.GetValues<MENU_SCREEN>().Append(MENU_SCREEN.HOME))
            {
                Change($"{page}", () => host.Find<MainMenuManager>()!.GoToMenuScreen(page));
                if (page == MENU_SCREEN.COLLECTION) Change("all cards pass by", () => hand.Drag(1, new(1800, 460), new(100, 460)));
            }
            Change("Play", () => PlayFlow.Of(host).OnClickPlay());
            Change("back", () => hand.Strike(Key.Back));
            foreach (var panel in GamePanels.All.Keys)
            {
                Change(panel, () => GamePanels.Open(game, panel));
                Change("back", () => hand.Strike(Key.Back));
            }
        }

        void Change(string name, Action begin)
        {
            var times = new List<double>();
            // Runs at least 90 frames, 1.5 seconds of game time, and goes on until the art is
            // drawn and the menu exists. The next change relies on that, as it uses the menu
            // without a check for null.
            for (var frame = 0; frame < 90 || host.Art.IsDrawing || host.Find<MainMenuManager>() is null; frame++)
            {
                var start = Stopwatch.GetTimestamp();
                // The action runs within the timed part, so its own work counts towards the first
                // frame.
                if (frame == 0) begin();
                host.Frame(1 / 60f);
                renderer.Draw();
                times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                // Presenting comes after the time was taken, so that waiting for the display
                // doesn't count.
                device.Present();
            }
            Console.WriteLine($"{name,-30}{times.Max(),13:F1} ms{times.Count(static time => time > Rhythm),14}{Environment.WorkingSet >> 20,9} MB");
        }
    }
}
