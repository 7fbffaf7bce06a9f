using Rimvale.Bench;
using Rimvale.Rules.Cards;

// dotnet run -c Release --project bench/Rimvale.Bench [start | physics | match | matches | fairness | ties | cards | wins | events
// | economy | server | rooms | load | memory | evening | visits | kills | live | live-games | spots | pairs | opponents
// | the beginning of a name]
//
// Times are the processor's work for a frame: its update and the calls to the graphics card. With software rendering, set GALLIUM_NOOP=true
// to exclude the rendering itself.
SystemMemory.BeSparing();
var filter = args.FirstOrDefault("");

// The following take minutes. All but "opponents" are tests. "kills" kills a hundred games, and no update may be lost or applied twice.
// "live" plays hundreds of matches over bad connections, and both sides must report the same result.
if (filter == "kills") return KillTest.Run(times: int.Parse(args.ElementAtOrDefault(1) ?? "100")) ? 0 : 1;
if (filter == KillTest.Victim)
{
    KillTest.Play(args);
    return 0;
}

if (filter == "live") return LiveBench.Run(matches: int.Parse(args.ElementAtOrDefault(1) ?? "500")) ? 0 : 1;
if (filter == "spots")
    return SpotsBench.Run(balls: int.Parse(args.ElementAtOrDefault(1) ?? "40"), only: args.ElementAtOrDefault(2) ?? "") ? 0 : 1;
if (filter == "pairs") return PairsBench.Run(only: args.ElementAtOrDefault(1) ?? "") ? 0 : 1;
if (filter == "opponents")
{
    OpponentsBench.Run(speed: int.Parse(args.ElementAtOrDefault(1) ?? "2"), only: args.ElementAtOrDefault(2) ?? "");
    return 0;
}

if (filter == "live-games") return LiveBench.RunGames(pairs: int.Parse(args.ElementAtOrDefault(1) ?? "20")) ? 0 : 1;

if (filter is "memory" or "visits" or "evening")
{
    Action<Microsoft.Xna.Framework.Graphics.GraphicsDevice> run = filter switch
    {
        "visits" => device => VisitsBench.Run(device, only: args[1..]),
        "evening" => device => EveningBench.Run(device, matches: int.Parse(args.ElementAtOrDefault(1) ?? "10")),
        _ => MemoryBench.Run,
    };
    using var window = new BenchWindow(bench => run(bench.GraphicsDevice), filter, width: 1920, height: 1080);
    window.Run();
    return 0;
}

// Measure the window's frames first: whatever ran before in the same process would influence the machine code that the JIT compiler
// creates.
if (filter is not ("start" or "physics" or "match" or "matches" or "fairness" or "ties" or "cards" or "wins" or "events"
    or "economy" or "server" or "rooms" or "load"))
{
    using var window = new BenchWindow(bench =>
    {
        Console.WriteLine($"{"a frame of",-40}{"median",10}{"99 %",13}{"allocated",14}");
        bench.Compare("2,000 moving sprites", DrawingBench.MovingSprites, "the same in bare SpriteBatch calls", DrawingBench.BareSprites);
        bench.Measure("2,000 resting sprites", DrawingBench.RestingSprites);
        bench.Measure("2,000 sprites, 60 switched on and off", DrawingBench.SwitchedSprites);
        bench.Measure("50 lines, trails, sparks and masks", DrawingBench.Effects);
        bench.Measure("500 resting texts", TextBench.RestingTexts);
        bench.Measure("500 running numbers", TextBench.RunningNumbers);
        bench.Measure("a played match", static device => new MatchFrames(device));
        bench.Measure("a played match with six cards", static device => new MatchFrames(
            device, CARD_TYPE.RAINBOWS, CARD_TYPE.SLOW_AIM, CARD_TYPE.MULTIPLIER, CARD_TYPE.LOADING, CARD_TYPE.PISTONS, CARD_TYPE.ON_FIRE));
        bench.Measure("an empty scene", DrawingBench.Empty);
        bench.Measure("a menu of 300 elements", InterfaceBench.Screen);
        bench.Measure("a list of 10,000 rows, scrolled", InterfaceBench.List);
    }, filter);
    window.Run();
}

if (filter is "" or "start") StartBench.Run();
if (filter is "" or "physics") PhysicsBench.Steps(count: 2_000_000);
if (filter is "" or "match") MatchBench.OneMatch();
if (filter is "" or "match") MatchBench.SixCards();
if (filter is "" or "matches") MatchBench.ManyMatches(count: 1000);
if (filter is "" or "fairness") FairnessBench.Run(players: 20);
if (filter is "ties") FairnessBench.RunTies(players: 20);
if (filter is "wins") WinsBench.Run(matches: int.Parse(args.ElementAtOrDefault(1) ?? "20"));
if (filter is "events") EventsBench.Run(matches: int.Parse(args.ElementAtOrDefault(1) ?? "60"), only: args.ElementAtOrDefault(2) ?? "");
if (filter is "cards") CardsBench.Run(matches: int.Parse(args.ElementAtOrDefault(1) ?? "9"), only: args.ElementAtOrDefault(2) ?? "");
if (filter is "" or "economy") EconomyBench.Run();
if (filter is "" or "server") await ServerBench.Run(players: 200);
if (filter is "" or "rooms") await RoomBench.Run(pairs: 200);
if (filter is "" or "load") await LoadBench.Run();
return 0;
