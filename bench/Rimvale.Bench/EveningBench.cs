using System.Globalization;
using Microsoft.Xna.Framework.Graphics;
using Rimvale.Game;
using Vector2 = System.Numerics.Vector2;

namespace Rimvale.Bench;

/// <summary>
/// A benchmark that plays one match after the other, from the menu and back, and prints the memory in use after each one. With software
/// rendering, the textures are part of the resident memory.
/// </summary>
static class EveningBench
{
    const float SecondsOfPlay = 12;
    const float BetweenTaps = 0.5f;

    const float SecondsAtHome = 8;

    /// <summary>The seconds after which the game has released everything that is no longer visible.</summary>
    const float LongRest = 40;

    /// <summary>The position of the Play button, which is the same in each step on the way to a match.</summary>
    static readonly Vector2 PlayButton = new(960, 196);

    public static void Run(GraphicsDevice device, int matches)
    {
        using var it = new WholeGame(device);
        var host = it.Host;
        it.Open();
        Until(() => host.Find<MainMenuManager>() is not null);
        Console.WriteLine(
            $"{"in the menu",-20}{"resident",12}{"managed",12}{"in use",12}{"textures",12}{"heap",12}{"files",12}{"others",12}");
        Rest("after the start", SecondsAtHome);
        for (var match = 1; match <= matches; match++)
        {
            Play();
            Rest($"after match {match}", SecondsAtHome);
        }
        Rest("a little later", LongRest);

        void Play()
        {
            PlayFlow.Of(host).OnClickPlay();
            var nextTap = 0.0;
            Until(() =>
            {
                if (PlayFlow.Of(host).IsOpen && host.Clock.RealNow > nextTap)
                {
                    it.Input.Tap(PlayButton);
                    nextTap = host.Clock.RealNow + BetweenTaps;
                }
                return host.Find<GameManager>() is { gsm.didBeginGame: true };
            });
            var match = host.Find<GameManager>()!;
            var end = host.Clock.RealNow + SecondsOfPlay;
            Until(() =>
            {
                if (match.gsm.ballState == BallState.Ready) match.BallThrowGestureCompleted(new(-4, 9));
                return host.Clock.RealNow >= end;
            });
            match.Win();
            Until(() => host.Find<RVGameOver>() is { IsComplete: true });
            it.LeaveResults();
            Until(() => host.Find<MainMenuManager>() is not null);
        }

        void Rest(string when, float seconds)
        {
            it.CloseNotices(it.Frame);
            var end = host.Clock.RealNow + seconds;
            while (host.Clock.RealNow < end) it.Frame();
            Print(when, it.Renderer.PageBytes);
        }

        void Until(Func<bool> isSo)
        {
            while (!isSo()) Frame();
        }

        // Draw only every third frame. With software rendering, matches would take too long otherwise.
        void Frame()
        {
            host.Frame(1 / 60f);
            host.Frame(1 / 60f);
            it.Frame();
        }
    }

    /// <summary>
    /// Prints the resident memory and its parts: the memory that the garbage collector has committed, how much of that is in use, the
    /// textures in use, the C library's heap, programs and libraries, and the rest. The rest includes the buffers of a software renderer,
    /// and should stay below about 100 MB.
    /// </summary>
    static void Print(string when, long textures)
    {
        var resident = Environment.WorkingSet;
        var managed = GC.GetGCMemoryInfo().TotalCommittedBytes;
        var (heap, files) = Mapped();
        Console.WriteLine(
            $"{when,-20}{Megabytes(resident)}{Megabytes(managed)}{Megabytes(GC.GetTotalMemory(forceFullCollection: false))}{Megabytes(textures)}"
            + $"{Megabytes(heap)}{Megabytes(files)}{Megabytes(resident - managed - textures - heap - files)}");
    }

    static string Megabytes(long bytes) => $"{bytes >> 20,9} MB";

    /// <summary>
    /// Returns the resident bytes of the C library's heap and of mapped files. Only Linux reports them; elsewhere they are 0.
    /// </summary>
    static (long Heap, long Files) Mapped()
    {
        var (heap, files, name) = (0L, 0L, "");
        if (!OperatingSystem.IsLinux()) return default;
        foreach (var line in File.ReadLines("/proc/self/smaps"))
        {
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (!words[0].EndsWith(':')) name = words.ElementAtOrDefault(5) ?? "";
            if (words[0] != "Rss:") continue;
            var bytes = long.Parse(words[1], CultureInfo.InvariantCulture) << 10;
            if (name == "[heap]") heap += bytes;
            if (name.StartsWith('/')) files += bytes;
        }
        return (heap, files);
    }
}
