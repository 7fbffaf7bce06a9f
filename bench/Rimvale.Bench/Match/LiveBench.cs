namespace Rimvale.Bench;

/// <summary>Whether two games always tell of the same match, whatever the line between them does.</summary>
static class LiveBench
{
    public static bool Run(int matches)
    {
        var areAllAlike = true;
        foreach (var (name, delay, jitter, loss, cut) in ((string, float, float, float, float)[])
            [("no delay", 0, 0, 0, 0), ("80 ms, 5 % lost", 0.08f, 0.03f, 0.05f, 0), ("250 ms, 5 % lost", 0.25f, 0.1f, 0.05f, 0), ("a cut of 6 s", 0.08f, 0.03f, 0, 6)])
        {
            var faults = new string?[matches];
            Parallel.For(0, matches, seed => faults[seed] = Play(seed, delay, jitter, loss, cut));
            Console.WriteLine($"{$"{matches} matches, {name}",-40}{faults.Count(static it => it is not null),10} told differently");
            foreach (var (seed, fault) in faults.Index().Where(static it => it.Item is not null).Take(5)) Console.WriteLine($"  {seed}: {fault}");
            areAllAlike &= Array.TrueForAll(faults, static it => it is null);
        }
        return areAllAlike;
    }

    static string? Play(int seed, float delay, float jitter, float loss, float cut)
    {
        try
        {
            using var duel = new LiveDuel(seed, hasRope: seed % 3 == 0) { Delay = delay, Jitter = jitter, Loss = loss };
            if (cut > 0)
            {
                // Somewhere between the countdown and the last balls.
                var when = 5 + seed * 7 % 31;
                duel.RunUntil(() => duel.Now >= when || duel.IsOver);
                duel.CutOff = seed % 2;
                duel.RunUntil(() => duel.Now >= when + cut || duel.IsOver);
                duel.CutOff = null;
            }
            duel.RunUntil(() => duel.IsOver);
            var (one, other) = duel.Reports;
            return one != other ? $"{one} / {other}" : duel.SeenScores.Distinct().Count() > 1 ? $"{string.Join(" / ", duel.SeenScores)}" : null;
        }
        catch (Exception error)
        {
            return $"{error.GetType().Name} {error.Message.Split('\n')[0]} {error.InnerException?.StackTrace?.Split('\n')[0]}";
        }
    }
}
