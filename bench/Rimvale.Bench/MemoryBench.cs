using System.Diagnostics;
using Microsoft.Xna.Framework.Graphics;

namespace Rimvale.Bench;

/// <summary>
/// A benchmark that opens one court after the other in windows of many sizes, and prints the memory in use. With software rendering, that
/// includes the textures.
/// </summary>
static class MemoryBench
{
    const int Changes = 100;
    const int FramesEach = 60;

    public static void Run(GraphicsDevice device)
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless));
        var courts = Directory.GetDirectories(host.Files.Content.PathOf("art/courts"))
            .Select(static it => Path.GetFileName(it)).Order().ToArray();
        var parameters = new GameStartParameters { cardsDisabled = true }.InitForTesting();
        GameScene.Register(host, () => new DummyMetaGameAdapter(parameters));
        using var renderer = new Renderer(host, device);

        Console.WriteLine($"{"changes of scene and size",-30}{"resident",10}{"managed",13}{"slowest frame",17}");
        var slowest = TimeSpan.Zero;
        for (var change = 0; change <= Changes; change++)
        {
            // Every 20 changes, the first court is back, in a window of full size. Print only then, so that the lines can be compared.
            var part = change % 10 / 10f;
            host.View.Fit((int)(device.Viewport.Width * (1 - part / 2)), (int)(device.Viewport.Height * (1 - part / 2)));
            if (change % 2 == 0)
            {
                parameters.SetCourtSettings(new() { court = Court.Generic, assetBundleName = courts[change % 20 / 2 % courts.Length] });
                var load = host.Scenes.Load(GameScene.Name);
                while (!load.IsDone) Frame();
            }
            for (var frame = 0; frame < FramesEach || host.Art.IsRasterizing; frame++) Frame();
            if (change % 20 != 0) continue;

            var managed = GC.GetTotalMemory(forceFullCollection: false) >> 20;
            Console.WriteLine($"{change,-30}{Environment.WorkingSet >> 20,7} MB{managed,10} MB{slowest.TotalMilliseconds,14:F0} ms");
            slowest = TimeSpan.Zero;
        }

        void Frame()
        {
            var start = Stopwatch.GetTimestamp();
            host.Frame(1 / 60f);
            renderer.Draw();
            var time = Stopwatch.GetElapsedTime(start);
            if (time > slowest) slowest = time;
            device.Present();
        }
    }
}
