using Rimvale.Game.Tests;

namespace Rimvale.Bench;

/// <summary>Whether two games always tell of the same match, whatever the line between them does.</summary>
static class LiveBench
{
    const int MatchesInRow = 5;

    /// <summary>Plays whole games against each other, with the server and real lines between them, in real time.</summary>
    /// <param name="pairs">How many at once.</param>
    public static bool RunGames(int pairs)
    {
        (string Name, int Delay, int Jitter, double Loss, float Cut)[] lines =
            [("no delay", 0, 0, 0, 0), ("80 ms, 5 % lost", 80, 30, 0.05, 0), ("250 ms, 5 % lost", 250, 50, 0.05, 0),
                ("a cut of 6 s", 40, 10, 0, 6)];
        var faults = new string?[pairs];
        Thread[] threads = [.. Enumerable.Range(0, pairs).Select(pair => new Thread(() =>
        {
            var (name, delay, jitter, loss, cut) = lines[pair % lines.Length];
            try
            {
                using var games = new LiveGames();
                foreach (var player in games.Players) (player.Line.Delay, player.Line.Jitter, player.Line.Loss) = (delay, jitter, loss);
                for (var match = 1; match <= MatchesInRow && faults[pair] is null; match++)
                {
                    games.Meet();
                    games.Shorten(20);
                    if (cut > 0)
                    {
                        games.RunFor(1 + match * 4);
                        games.Players[match % 2].Line.IsCut = true;
                        games.RunFor(cut);
                        games.Players[match % 2].Line.IsCut = false;
                    }
                    games.RunUntil(() => games.Players.TrueForAll(static player => player.Results?.IsComplete == true));
                    if (games.FindDifference(match) is { } difference) faults[pair] = $"{name}, match {match}: {difference}";
                    games.GoHome();
                }
            }
            catch (Exception error)
            {
                faults[pair] = $"{name}: {error.Message}";
            }
        }))];
        foreach (var thread in threads) thread.Start();
        foreach (var thread in threads) thread.Join();
        Console.WriteLine(
            $"{$"{pairs * MatchesInRow} matches of whole games",-40}{faults.Count(static it => it is not null),10} told differently");
        foreach (var fault in faults.OfType<string>()) Console.WriteLine($"  {fault}");
        return Array.TrueForAll(faults, static it => it is null);
    }

    /// <summary>Plays matches alone, over lines that are made up, as fast as the machine can.</summary>
    /// <param name="matches">How many over each line.</param>
    public static bool Run(int matches)
    {
        var areAllAlike = true;
        foreach (var (name, delay, jitter, loss, cut) in ((string, float, float, float, float)[])
            [("no delay", 0, 0, 0, 0), ("80 ms, 5 % lost", 0.08f, 0.03f, 0.05f, 0), ("250 ms, 5 % lost", 0.25f, 0.1f, 0.05f, 0),
                ("a cut of 6 s", 0.08f, 0.03f, 0, 6)])
        {
            var faults = new string?[matches];
            Parallel.For(0, matches, seed => faults[seed] = Play(seed, delay, jitter, loss, cut));
            Console.WriteLine($"{$"{matches} matches, {name}",-40}{faults.Count(static it => it is not null),10} told differently");
            foreach (var (seed, fault) in faults.Index().Where(static it => it.Item is not null).Take(5))
                Console.WriteLine($"  {seed}: {fault}");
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
            return one != other ? $"{one} / {other}"
                : duel.SeenScores.Distinct().Count() > 1 ? $"{string.Join(" / ", duel.SeenScores)}"
                : null;
        }
        catch (Exception error)
        {
            return $"{error.GetType().Name} {error.Message.Split('\n')[0]} {error.InnerException?.StackTrace?.Split('\n')[0]}";
        }
    }
}
