using Rimvale.Bench;

// dotnet run -c Release --project bench/Rimvale.Bench [the beginning of a name]
// Times are of our own processor work for a frame: its update and the calls to the graphics card, not what the card does.
using var window = new BenchWindow(bench =>
{
    bench.Compare("2,000 moving sprites", DrawingBench.MovingSprites, "the same in bare SpriteBatch calls", DrawingBench.BareSprites);
    bench.Measure("2,000 resting sprites", DrawingBench.RestingSprites);
    bench.Measure("an empty scene", DrawingBench.Empty);
}, args.FirstOrDefault(""));
window.Run();
