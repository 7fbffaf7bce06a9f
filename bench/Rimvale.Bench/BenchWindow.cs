using System.Diagnostics;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Rimvale.Bench;

/// <summary>The frames that a benchmark measures. Setting up and disposing aren't part of the measured time.</summary>
interface IFrames : IDisposable
{
    /// <summary>Whether everything visible has been loaded, so that measuring can start.</summary>
    bool IsReady { get; }

    void Frame();
}

/// <summary>A window that runs benchmarks, and prints the time and the allocated bytes of their frames.</summary>
sealed class BenchWindow : Microsoft.Xna.Framework.Game
{
    const int WarmUp = 600;
    const int Frames = 1500;

    readonly Action<BenchWindow> _run;
    readonly string _filter;

    public BenchWindow(Action<BenchWindow> run, string filter, int width = 1280, int height = 720)
    {
        _run = run;
        _filter = filter;
        _ = new GraphicsDeviceManager(this)
        {
            GraphicsProfile = GraphicsProfile.HiDef,
            PreferredBackBufferWidth = width,
            PreferredBackBufferHeight = height,
            PreferredDepthStencilFormat = DepthFormat.Depth24Stencil8,
            SynchronizeWithVerticalRetrace = false,
        };
    }

    public void Measure(string name, Func<GraphicsDevice, IFrames> make)
    {
        if (!name.StartsWith(_filter, StringComparison.OrdinalIgnoreCase)) return;
        using var frames = make(GraphicsDevice);
        Print(name, Run(frames)[0]);
    }

    /// <summary>Measures frames of two benchmarks in turn, so that other work on the machine slows down both.</summary>
    public void Compare(string name, Func<GraphicsDevice, IFrames> make, string otherName, Func<GraphicsDevice, IFrames> makeOther)
    {
        if (!name.StartsWith(_filter, StringComparison.OrdinalIgnoreCase)) return;
        using var frames = make(GraphicsDevice);
        using var otherFrames = makeOther(GraphicsDevice);
        var results = Run(frames, otherFrames);
        Print(name, results[0]);
        Print(otherName, results[1]);
        Console.WriteLine($"{"",-40}{results[0].Median / results[1].Median,10:F2} times");
    }

    protected override void Draw(GameTime gameTime)
    {
        _run(this);
        Exit();
    }

    static void Print(string name, Result result) =>
        Console.WriteLine($"{name,-40}{result.Median,10:F1} µs{result.Slow,10:F1} µs{result.Bytes,8:F0} bytes");

    Result[] Run(params IFrames[] all)
    {
        var times = all.Select(_ => new double[Frames]).ToArray();
        var bytes = new long[all.Length];
        while (!all.All(frames => frames.IsReady)) OneOfEach(-1);
        for (var i = 0; i < WarmUp; i++) OneOfEach(-1);
        for (var i = 0; i < Frames; i++) OneOfEach(i);
        return [.. times.Select((it, i) =>
        {
            Array.Sort(it);
            return new Result(it[Frames / 2], it[Frames * 99 / 100], bytes[i] / (double)Frames);
        })];

        void OneOfEach(int number)
        {
            for (var i = 0; i < all.Length; i++)
            {
                var allocated = GC.GetAllocatedBytesForCurrentThread();
                var start = Stopwatch.GetTimestamp();
                all[i].Frame();
                var time = Stopwatch.GetElapsedTime(start);
                allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
                // Present after the measurement, because this can wait for the graphics card.
                GraphicsDevice.Present();
                if (number < 0) continue;
                times[i][number] = time.TotalMicroseconds;
                bytes[i] += allocated;
            }
        }
    }

    readonly record struct Result(double Median, double Slow, double Bytes);
}
