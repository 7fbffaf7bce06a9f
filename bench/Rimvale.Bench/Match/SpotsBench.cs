using System.Numerics;
using Rimvale.Rules.Cards;

namespace Rimvale.Bench;

/// <summary>
/// A test that each waiting ball can be thrown into its hoop, whatever obstacles cards have put in the way. Each card that blocks balls is
/// tested on all courts, at all levels, and together with each of the other cards here.
/// </summary>
static class SpotsBench
{
    /// <summary>Cards that don't block balls, but make it harder to throw them past an obstacle.</summary>
    static readonly CARD_TYPE[] Helpers =
        [CARD_TYPE.WINDY, CARD_TYPE.GRAVITY, CARD_TYPE.MOVING_HOOPS, CARD_TYPE.KIDS_HOOP, CARD_TYPE.HOOP_TILT_UP, CARD_TYPE.BOUNCE_SHOT];

    static readonly ParallelOptions FewAtOnce = new() { MaxDegreeOfParallelism = 4 };

    /// <param name="balls">The number of balls to test on each side in each case.</param>
    /// <param name="only">Parts of the names of the cards to test, separated by commas. If it is empty, all are tested.</param>
    /// <returns>Whether every ball could score.</returns>
    public static bool Run(int balls, string only)
    {
        var courts = ShippedCards.Configuration.coursInfo;
        var areAllFree = true;
        foreach (var kind in ChosenCards.Find(ShippedCards.Obstacles, only))
        {
            var levels = ShippedCards.LevelsOf(kind);
            (string Name, (CARD_TYPE, int)[] Cards)[] cases =
            [
                .. Enumerable.Range(1, levels).Select(level => ($"{kind}, level {level}", new[] { (kind, level) })),
                .. ShippedCards.Obstacles.Concat(Helpers).Where(other => other != kind).Select(other =>
                    ($"{kind} and {other}", new[] { (kind, levels), (other, ShippedCards.LevelsOf(other)) })),
            ];
            var lost = new List<string>[courts.Count];
            Parallel.For(0, courts.Count, FewAtOnce, i => lost[i] = FindLost(courts[i], cases, balls));
            Console.WriteLine(
                $"{kind,-14}{lost.Sum(static it => it.Count),6} of {2 * balls * cases.Length * courts.Count} balls can't score from their spot");
            foreach (var ball in lost.SelectMany(static it => it)) Console.WriteLine($"  {ball}");
            areAllFree &= Array.TrueForAll(lost, static it => it.Count == 0);
        }
        return areAllFree;
    }

    static List<string> FindLost(CourtModel court, (string Name, (CARD_TYPE Kind, int Level)[] Cards)[] cases, int balls)
    {
        List<string> lost = [];
        using var match = ThrowSearch.Begin(court);
        foreach (var side in (MatchSide[])[match.Driver.Own, match.Driver.Opponent])
            foreach (var (name, kinds) in cases)
            {
                Card[] cards = [.. kinds.Select(it => match.PlayCard(it.Kind, byOpponent: side.IsOwn, it.Level))];
                foreach (var card in cards) card.RemoveTimer();
                match.RunFor(1);
                for (var i = 0; i < balls; i++)
                    if (match.DrawSpot(side) is var spot && !match.CanScoreFrom(spot, side))
                        lost.Add($"{court.assetBundleName,-12} {name,-32} {side,-16} ({spot.X:F2} {spot.Y:F2})");
                foreach (var card in cards) card.ForceDispose();
                match.RunFor(1);
            }
        return lost;
    }
}
