using Rimvale.Rules.Cards;

namespace Rimvale.Bench;

/// <summary>
/// A benchmark that shows how far players of three skills get in solo events and in challenges, which prizes they win, and where they fail.
/// </summary>
static class EventsBench
{
    static readonly (string Name, Skill Skill)[] Hands =
        [("beginner", Skill.Beginner), ("ordinary", Skill.Ordinary), ("expert", Skill.Expert)];
    static readonly ParallelOptions FewAtOnce = new() { MaxDegreeOfParallelism = 4 };

    static RG_VDDataHolder Configuration => ShippedCards.Configuration;

    /// <param name="matches">The number of matches that each player plays in each event and challenge.</param>
    /// <param name="only">Parts of the names of events and challenges to play, separated by commas. If it is empty, all are played.</param>
    public static void Run(int matches, string only)
    {
        Console.WriteLine(
            $"{"",-36}{"wins its prizes, in %",-24}{"seconds",8}{"points",8}"
            + "  for each step: players who reached it, in %, and their hits, in %");
        foreach (var streak in SoloMatches.Events.Where(streak => IsWanted(streak.titleText)))
            foreach (var (hand, skill) in Hands)
            {
                var tries = PlayAll(matches, seed => SoloMatches.BeginEvent(streak, seed, skill), streak.streakLength);
                var wins = streak.mileStones.Select(prize => tries.Average(it => it.Steps >= prize.milestoneNumber ? 1.0 : 0));
                Report($"{streak.titleText}, {hand}", tries, wins);
            }

        foreach (var challenge in Configuration.challengeMainConfigDetails.Where(challenge => IsWanted(challenge.challengeName)))
            foreach (var (hand, skill) in Hands)
            {
                var rules = ChallengeRuns.FindRules(Configuration, challenge)!;
                var tries = PlayAll(matches, seed => SoloMatches.BeginChallenge(challenge, seed, skill), rules.sequences.Count);
                // Points add up over several matches, so count those of all free tickets together.
                var needed = rules.mileStones.Select(static prize => prize.milestoneThreshold);
                int[] sums = [.. tries.Chunk(Math.Max(1, challenge.freetickets)).Select(static free => free.Sum(static it => it.Points))];
                Report($"{challenge.challengeName}, {hand}", tries, needed.Select(points => sums.Average(sum => sum >= points ? 1.0 : 0)));
            }

        bool IsWanted(string? name) => only.Split(',').Any(part => name!.Contains(part, StringComparison.OrdinalIgnoreCase));
    }

    static void Report(string name, Try[] tries, IEnumerable<double> prizes)
    {
        var steps = Enumerable.Range(0, tries[0].Throws.Length).Select(step =>
        {
            double throws = tries.Sum(it => it.Throws[step]);
            var hits = throws > 0 ? tries.Sum(it => it.Hits[step]) / throws : 0;
            return $"{100 * tries.Average(it => it.Throws[step] > 0 ? 1.0 : 0),4:F0}/{100 * hits,-3:F0}";
        });
        Console.WriteLine(
            $"{name,-36}{string.Concat(prizes.Select(static part => $"{100 * part,6:F0}")),-24}"
            + $"{tries.Average(static it => it.Seconds),8:F0}{tries.Average(static it => it.Points),8:F1}  {string.Concat(steps)}");
    }

    static Try[] PlayAll(int matches, Func<int, SimulatedMatch> begin, int steps)
    {
        var tries = new Try[matches];
        Parallel.For(0, matches, FewAtOnce, seed =>
        {
            using var match = begin(seed);
            tries[seed] = Play(match, steps);
        });
        return tries;
    }

    static Try Play(SimulatedMatch match, int steps)
    {
        var driver = match.Driver.SpecialEventDriver!;
        var (throws, hits) = (new int[steps], new int[steps]);
        var (step, balls, points) = (0, 0, 0);
        var begin = match.Host.Clock.RealNow;
        match.RunUntil(
            () =>
            {
                if (driver.numBallsResolved > balls)
                {
                    throws[step]++;
                    if (driver.totalBasketsScored > points) hits[step]++;
                    (step, balls, points) = (Math.Min(driver.StepsDone, steps - 1), driver.numBallsResolved, driver.totalBasketsScored);
                }
                return match.State.DidGameEnd();
            },
            atMost: 600);
        return new(driver.StepsDone, driver.totalBasketsScored, match.Host.Clock.RealNow - begin, throws, hits);
    }

    /// <param name="Throws">The number of throws in each step of an event, or in each part of a challenge.</param>
    /// <param name="Hits">The number of hits in each step or part.</param>
    readonly record struct Try(int Steps, int Points, double Seconds, int[] Throws, int[] Hits);
}
