using Rimvale.Rules.Cards;

namespace Rimvale.Bench;

/// <summary>The cards that the command line chooses for a benchmark.</summary>
static class ChosenCards
{
    /// <summary>
    /// Returns the kinds of cards whose names contain one of the given parts. If a part matches none of them, says so and ends the program
    /// with an error: a test of no cards would look like a success.
    /// </summary>
    /// <param name="kinds">The kinds of cards that the benchmark can test.</param>
    /// <param name="only">Parts of names, separated by commas. If it is empty, all kinds are returned.</param>
    public static CARD_TYPE[] Find(IEnumerable<CARD_TYPE> kinds, string only)
    {
        var parts = only.Replace('-', '_').Split(',');
        var known = kinds.ToArray();
        foreach (var part in parts)
        {
            if (known.Any(kind => Matches(kind, part))) continue;
            Console.Error.WriteLine($"\"{part}\" isn't one of these cards: {string.Join(", ", known)}");
            Environment.Exit(1);
        }
        return [.. known.Where(kind => parts.Any(part => Matches(kind, part)))];

        static bool Matches(CARD_TYPE kind, string part) => $"{kind}".Contains(part, StringComparison.OrdinalIgnoreCase);
    }
}
