using System.Diagnostics;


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

    /// <summary>Whether all matches end, and whether the bot's score ends where it shall.</summary>
    public static void ManyMatches(int count)
    {
        var watch = Stopwatch.StartNew();
        var ends = new (int Player, int Bot, bool IsInBracket, int TieRounds)[count];
        Parallel.For(0, count, seed =>
        {
            using var match = new PlayedMatch(seed, Duration) { Clumsiness = 0.05f + 0.05f * (seed % 5) };
            match.Begin();
            var bot = match.Driver.botPlayer!.botScoreTargeter;
            var (lowest, highest) = (bot.minScore, bot.maxScore);
            match.RunUntil(() => match.State.IsTimeUp() && match.State.EnemyPlayerState.numBallsInTheAir == 0, atMost: 2 * Duration);
            var score = match.State.EnemyPlayerState.score;
            match.RunUntilDecided();
            ends[seed] = (match.State.LocalPlayerState.score, score, score >= lowest && score <= highest, match.State.currentTieRound);
        });
        Console.WriteLine($"{count} matches ended in {watch.Elapsed.TotalSeconds:F1} s, {ends.Count(end => end.TieRounds > 0)} of them after a tie.");
        Console.WriteLine($"The bot scored {ends.Average(end => end.Bot):F1}, in its bracket {ends.Count(end => end.IsInBracket)} times.");
        Console.WriteLine($"The player scored {ends.Average(end => end.Player):F1}.");
    }
}
