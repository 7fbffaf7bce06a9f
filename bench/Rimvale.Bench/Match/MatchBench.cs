using System.Diagnostics;
using Rimvale.Rules.Cards;

namespace Rimvale.Bench;

/// <summary>Benchmarks of matches in which both sides throw.</summary>
static class MatchBench
{
    const float Duration = 60;

    /// <summary>Measures how much faster than real time a match runs, and how much memory it allocates.</summary>
    public static void OneMatch()
    {
        const int Rounds = 12;
        var best = double.MaxValue;
        var allocated = 0L;
        for (var round = 0; round < Rounds; round++)
        {
            using var match = new SimulatedMatch(seed: round, Duration) { Clumsiness = 0.05f };
            match.Begin();
            allocated = GC.GetAllocatedBytesForCurrentThread();
            var watch = Stopwatch.StartNew();
            match.RunUntil(match.State.IsGameEnding, atMost: Duration + 1);
            best = Math.Min(best, watch.Elapsed.TotalSeconds);
            allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        }
        Console.WriteLine($"A match of {Duration} s takes {best * 1000:F0} ms: {Duration / best:F0} times faster than real time.");
        Console.WriteLine($"It allocates {allocated / 1024} KB.");
    }

    /// <summary>
    /// Measures the time and memory that a frame takes with six cards in play, without drawing. All kinds of cards have their turn.
    /// </summary>
    public static void SixCards()
    {
        const int Frames = 3000;
        Console.WriteLine($"{"a match's frame with six cards",-110}{"median",10}{"99 %",13}{"allocated",14}");
        foreach (var kinds in ShippedCards.Configuration.cardModelInfo.Select(static card => card.type).Chunk(6))
        {
            using var match = new SimulatedMatch(duration: 600) { Clumsiness = 0.1f };
            match.Begin();
            var cards = new Card?[kinds.Length];
            var (times, bytes) = (new double[Frames], new long[Frames]);
            for (var frame = -600; frame < Frames; frame++)
            {
                for (var i = 0; i < kinds.Length; i++)
                    // Some cards cancel each other. Play a cancelled card again only once a second, not in every frame.
                    if (cards[i].IfAlive() is not { markedToDeactivate: false }
                        && (cards[i] is not { isCardCancelled: true } || frame % 60 == 0))
                        cards[i] = match.PlayCard(kinds[i], byOpponent: i % 2 == 1);
                match.ConsiderThrowing();
                var allocated = GC.GetAllocatedBytesForCurrentThread();
                var start = Stopwatch.GetTimestamp();
                match.Host.Frame(1 / 60f);
                if (frame < 0) continue;
                times[frame] = Stopwatch.GetElapsedTime(start).TotalMicroseconds;
                bytes[frame] = GC.GetAllocatedBytesForCurrentThread() - allocated;
            }
            Array.Sort(times);
            Array.Sort(bytes);
            Console.WriteLine(
                $"{string.Join(' ', kinds),-110}{times[Frames / 2],10:F0} µs{times[Frames * 99 / 100],10:F0} µs{bytes[Frames / 2],8} bytes, mean {bytes.Average():F0}");
        }
    }

    /// <summary>Checks that all matches end, and counts how often the bot's score is in its target range.</summary>
    public static void ManyMatches(int count)
    {
        var watch = Stopwatch.StartNew();
        var ends = new (int Player, int Bot, bool IsInBracket, int TieRounds)[count];
        Parallel.For(0, count, seed =>
        {
            using var match = new SimulatedMatch(seed, Duration) { Clumsiness = 0.05f + 0.05f * (seed % 5) };
            match.Begin();
            var bot = match.Driver.botPlayer!.botScoreTargeter;
            var (lowest, highest) = (bot.minScore, bot.maxScore);
            match.RunUntil(() => match.State.IsGameEnding() && match.State.EnemyPlayerState.numBallsInTheAir == 0, atMost: 2 * Duration);
            var score = match.State.EnemyPlayerState.score;
            match.RunUntilDecided();
            ends[seed] = (match.State.LocalPlayerState.score, score, score >= lowest && score <= highest, match.State.currentTieRound);
        });
        Console.WriteLine(
            $"{count} matches ended in {watch.Elapsed.TotalSeconds:F1} s, {ends.Count(end => end.TieRounds > 0)} of them after a tie.");
        Console.WriteLine(
            $"The bot scored {ends.Average(end => end.Bot):F1}, in its target range {ends.Count(end => end.IsInBracket)} times.");
        Console.WriteLine($"The player scored {ends.Average(end => end.Player):F1}.");
    }
}
