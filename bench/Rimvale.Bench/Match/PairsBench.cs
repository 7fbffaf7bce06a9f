using Rimvale.Rules.Cards;

namespace Rimvale.Bench;

/// <summary>
/// A test that plays all pairs of cards in both orders, with both cards played by the player or one of them by the opponent. A
/// <see cref="CardAudit"/> checks balls and points meanwhile. The test also lists the pairs with which the player scores clearly less than
/// without cards.
/// </summary>
static class PairsBench
{
    /// <summary>A pair of cards is listed if the player scores less than this share of their usual points with it.</summary>
    const double Poor = 0.7;

    /// <summary>How often a pair of cards is played before it is listed, because a few throws say little.</summary>
    const int Tries = 12;

    static readonly ParallelOptions FewAtOnce = new() { MaxDegreeOfParallelism = 4 };

    /// <param name="only">
    /// Parts of the names of cards, separated by commas. Only pairs that begin with one of these cards are played. If it is empty, all are.
    /// </param>
    /// <returns>Whether there was no fault.</returns>
    public static bool Run(string only)
    {
        var cards = ShippedCards.Kinds.ToArray();
        var firsts = ChosenCards.Find(cards, only);
        var (faults, poor) = (new List<string>[firsts.Length], new List<string>[firsts.Length]);
        Parallel.For(0, firsts.Length, FewAtOnce, i => (faults[i], poor[i]) = PlayWithAll(firsts[i], cards, seed: i));
        Console.WriteLine($"{faults.Sum(static it => it.Count)} faults in {firsts.Length * (3 * cards.Length - 1)} pairs");
        foreach (var fault in faults.SelectMany(static it => it)) Console.WriteLine($"  {fault}");
        Console.WriteLine(
            $"{poor.Sum(static it => it.Count)} pairs with which the player scores less than {Poor:P0} of their usual points");
        foreach (var pair in poor.SelectMany(static it => it)) Console.WriteLine($"  {pair}");
        return faults.All(static it => it.Count == 0);
    }

    static (List<string> Faults, List<string> Poor) PlayWithAll(CARD_TYPE first, CARD_TYPE[] cards, int seed)
    {
        var courts = ShippedCards.Configuration.coursInfo;
        using var match = ThrowSearch.Begin(courts[seed % courts.Count], seed, hasBalls: true);
        match.SimulatedPlayer = new(match.Driver, Skill.Expert, new(seed));
        using var audit = new CardAudit(match);
        var (faults, poor) = (new List<string>(), new List<string>());
        var (score, seconds) = Measure(() => match.RunFor(200));
        var usual = score / seconds;
        foreach (var second in cards)
        {
            faults.AddRange(audit.PlayPair((first, false), (second, true)));
            faults.AddRange(audit.PlayPair((first, true), (second, false)));
            // A deck has each card only once, and played cards don't return to the hand. So no card can be in play twice on one side.
            if (second == first) continue;
            (score, seconds) = (0, 0);
            for (var i = 0; i < Tries && score <= Poor * usual * seconds; i++)
            {
                var more = Measure(() => faults.AddRange(audit.PlayPair((first, false), (second, false))));
                (score, seconds) = (score + more.Score, seconds + more.Seconds);
            }
            if (score <= Poor * usual * seconds) poor.Add($"{first}, {second}: {score / seconds / usual:P0}");
        }
        return (faults, poor);

        (double Score, double Seconds) Measure(Action play)
        {
            var (score, start) = (match.State.LocalPlayerState.score, match.State.GetPlayTime());
            play();
            return (match.State.LocalPlayerState.score - score, match.State.GetPlayTime() - start);
        }
    }
}
