/*
 * Plays two-sided matches over bad connections and looks for disagreement between the two sides.
 * RunGames gives each pair of whole games a thread of its own and plays several matches in a row,
 * while Run plays many independent duels in parallel through Play. Both collect faults in an array
 * with one slot per pair or seed, where null means that both sides agreed. They print the faults
 * and return true only if no slot was filled, and an exception fills a slot just as a difference
 * does.
 */
using Rimvale.Game.Tests;

namespace Rimvale.Bench;

/// <summary>A stress test: two games must report the same match, however bad the connection between them is.</summary>
static class LiveBench
{
    const int MatchesInRow = 5;

    /// <summary>Lets whole games play against each other in real time, with a server and real connections.</summary>
    /// <param name="pairs">The number of pairs that play at the same time.</param>
    public static bool RunGames(int pairs)
    {
        (string Name, int Delay, int Jitter, double Loss, float Cut)[] lines =
            [("no delay", 0, 0, 0, 0), ("80 ms, 5 % lost", 80, 30, 0.05, 0), ("250 ms, 5 % lost", 250, 50, 0.05, 0),
                ("6 s without a connection", 40, 10, 0, 6)];
        // Each thread writes only its own slot, and the slots are counted only after all threads
        // have been joined, so no lock is needed.
        var faults = new string?[pairs];
        Thread[] threads = [.. Enumerable.Range(0, pairs).Select(pair => new Thread(() =>
        {
            // Pairs take the kinds of connection in turn, so it takes at least four pairs to cover
            // all of them.
            var (name, delay, jitter, loss, cut) = lines[pair % lines.Length];
            try
            {
                using var games = new LiveGames();
                foreach (var player in games.Players) (player.Line.Delay, player.Line.Jitter, player.Line.Loss) = (delay, jitter, loss);
                // The first fault ends the row, so a pair adds at most one to the count of faults.
                for (var match = 1; match <= MatchesInRow && faults[pair] is null; match++)
                {
                    games.Meet();
                    games.Shorten(20);
                    if (cut > 0)
                    {
                        // The cut comes later in each match, after 5, 9, 13, 17 and 21 seconds,
                        // and the player who loses the connection alternates.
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
                // An exception that left the thread would end the whole process, and the other
                // pairs' results with it.
                faults[pair] = $"{name}: {error.Message}";
            }
        }))];
        foreach (var thread in threads) thread.Start();
        foreach (var thread in threads) thread.Join();
        Console.WriteLine(
            $"{$"{pairs * MatchesInRow} matches of whole games",-40}{faults.Count(static it => it is not null),10} reported differently");
        foreach (var fault in faults.OfType<string>()) Console.WriteLine($"  {fault}");
        return Array.TrueForAll(faults, static it => it is null);
    }

    /// <summary>Plays matches without the rest of the game, over simulated connections, as fast as the machine allows.</summary>
    /// <param name="matches">The number of matches over each kind of connection.</param>
    public static bool Run(int matches)
    {
        var areAllAlike = true;
        // Delays are in seconds here, but in milliseconds in RunGames.
        foreach (var (name, delay, jitter, loss, cut) in ((string, float, float, float, float)[])
            [("no delay", 0, 0, 0, 0), ("80 ms, 5 % lost", 0.08f, 0.03f, 0.05f, 0), ("250 ms, 5 % lost", 0.25f, 0.1f, 0.05f, 0),
                ("6 s without a connection", 0.08f, 0.03f, 0, 6)])
        {
            var faults = new string?[matches];
            // Every kind of connection gets the same seeds, so a seed's results can be compared
            // between them.
            Parallel.For(0, matches, seed => faults[seed] = Play(seed, delay, jitter, loss, cut));
            Console.WriteLine($"{$"{matches} matches, {name}",-40}{faults.Count(static it => it is not null),10} reported differently");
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
                // Cut the connection at some moment between the countdown and the last balls.
                var when = 5 + seed * 7 % 31;
                // The moment lies between 5 and 35 seconds: seed 5 gives 5 + 35 % 31 = 9. A duel
                // that ends earlier ends the wait too.
                duel.RunUntil(() => duel.Now >= when || duel.IsOver);
                duel.CutOff = seed % 2;
                duel.RunUntil(() => duel.Now >= when + cut || duel.IsOver);
                duel.CutOff = null;
            }
            duel.RunUntil(() => duel.IsOver);
            var (one, other) = duel.Reports;
            // Equal reports aren't enough: the scores seen during the duel must also all be the
            // same.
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
