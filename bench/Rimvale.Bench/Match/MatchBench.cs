using System.Diagnostics;

using Rimvale.Game.Tests;

namespace Rimvale.Bench;

/// <summary>Whole matches with two sides throwing, as fast as they go.</summary>
static class MatchBench
{
    const float Duration = 60;

    /// <summary>How much faster than real time a match runs, and what it leaves to the collector.</summary>
    public static void OneMatch()
    {
        const int Rounds = 12;
        var best = double.MaxValue;
        var allocated = 0L;
        for (var round = 0; round < Rounds; round++)
        {
            using var match = new PlayedMatch(seed: round, Duration) { Clumsiness = 0.05f };
            match.Begin();
            allocated = GC.GetAllocatedBytesForCurrentThread();
            var watch = Stopwatch.StartNew();
            match.RunUntil(match.State.IsTimeUp, atMost: Duration + 1);
            best = Math.Min(best, watch.Elapsed.TotalSeconds);
            allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        }
        Console.WriteLine($"A match of {Duration} s takes {best * 1000:F0} ms: {Duration / best:F0} times faster than real time.");
        Console.WriteLine($"It allocates {allocated / 1024} KB.");
    }

    /// <summary>Whether all matches end, and where the bot's score does.</summary>
    public static void ManyMatches(int count)
    {
        var watch = Stopwatch.StartNew();
        var scores = new (int Player, int Bot, int Target, int TieRounds)[count];
        Parallel.For(0, count, seed =>
        {
            using var match = new PlayedMatch(seed, Duration) { Clumsiness = 0.03f + 0.02f * (seed % 5) };
            match.Begin();
            match.RunUntil(() => match.State.IsTimeUp(), atMost: Duration + 1);
            match.RunUntil(() => match.State.currentTieRound > 0 || match.State.DidGameEnd(), atMost: 60);
            scores[seed] = (match.State.LocalPlayerState.score, match.State.EnemyPlayerState.score, match.Driver.botPlayer!.GetBotTargetScore(), 0);
            match.RunUntilDecided();
            scores[seed].TieRounds = match.State.currentTieRound;
        });
        Console.WriteLine($"{count} matches ended in {watch.Elapsed.TotalSeconds:F1} s, {scores.Count(score => score.TieRounds > 0)} of them after a tie.");
        Console.WriteLine($"The bot scored {scores.Average(score => score.Bot):F1} and aimed at {scores.Average(score => score.Target):F1}, "
            + $"at most {scores.Max(score => Math.Abs(score.Bot - score.Target))} beside it.");
        Console.WriteLine($"The player scored {scores.Average(score => score.Player):F1}.");
    }
}
