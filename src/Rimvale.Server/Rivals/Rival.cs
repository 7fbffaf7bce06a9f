namespace Rimvale.Server;

/// <summary>
/// A bot that competes with players in a league or tournament for some days. Everything about it follows from a seed, so nothing is saved,
/// and its points grow without any updates.
/// </summary>
/// <param name="Id">Unique among the bots that were generated together.</param>
/// <param name="Picture">The file with the bot's face, or empty. Games then show a ball in the bot's colour.</param>
/// <param name="Colour">The number of a profile colour, from 0 to 9.</param>
sealed record Rival(string Id, string Name, string Picture, int Colour, ulong Seed)
{
    const int Colours = 10;

    /// <summary>One in this many bots has the name and face of an opponent from matches, until all of those are taken.</summary>
    const int FacesEach = 2;

    const long Hour = 60 * 60;
    const long Day = 24 * Hour;

    /// <summary>The local hours around which bots play, each with the chance that a bot plays then on a given day.</summary>
    static readonly (double Hour, double Chance)[] Habits = [(7.3, 0.25), (12.4, 0.35), (16.2, 0.4), (18.6, 0.5), (20.8, 0.7), (22.4, 0.3)];

    /// <summary>The time zones of the bots, as hours from UTC.</summary>
    static readonly int[] Zones = [0, 0, 1, 1, 1, 1, 2, 2, 3, -3, -5, -5, -6, -8, 5, 8, 9];

    /// <summary>Generates bots with different names. Some are the same as the opponents in matches.</summary>
    /// <returns>The bots, which are always the same for a seed. A smaller count returns the first of them.</returns>
    public static IReadOnlyList<Rival> Generate(RG_VDDataHolder game, int seed, int count)
    {
        var dice = new Dice((ulong)seed);
        List<string> met = [.. game.botProfiles.SelectMany(static bot => bot.Bot_Names).Distinct().Order(StringComparer.Ordinal)];
        List<string> others = [.. RivalNames.All];
        var rivals = new List<Rival>();
        while (rivals.Count < count && others.Count > 0)
        {
            // Players should recognise some of the bots from their matches.
            var people = met.Count > 0 && dice.Roll(FacesEach) == 0 ? met : others;
            var place = dice.Roll(people.Count);
            var details = BotDetails.Of(people[place], game.RGMasterValues);
            people.RemoveAt(place);
            rivals.Add(new(details.un, details.name, people == met ? details.profile_pic : "", dice.Roll(Colours), dice.Next()));
        }
        return rivals;
    }

    /// <summary>
    /// Returns the bot's points at a time. They grow from 0 to the goal, a whole match at a time, although the last match may bring fewer.
    /// Bots play at usual hours, and not every day.
    /// </summary>
    /// <param name="goal">The points at the end.</param>
    /// <param name="each">The points for a won match. With 1, the points are the number of matches.</param>
    public long GetPoints(long goal, long each, DateTimeOffset begin, DateTimeOffset end, DateTimeOffset now)
    {
        var matches = (goal + each - 1) / each;
        var played = (long)(matches * GetProgress(begin.ToUnixTimeSeconds(), end.ToUnixTimeSeconds(), now.ToUnixTimeSeconds()));
        return Math.Min(goal, played * each);
    }

    /// <summary>Returns a random number from 0 to 1 that is always the same for this bot and the given number.</summary>
    public double GetLuck(int number) => new Dice(Seed ^ (ulong)number << 32).Fraction();

    /// <summary>Returns how much of the bot's playing time has passed, from 0 to 1.</summary>
    double GetProgress(long begin, long end, long now)
    {
        if (now >= end) return 1;
        long all = 0, done = 0;
        foreach (var (start, stop) in GetHours(begin, end))
        {
            all += stop - start;
            done += Math.Clamp(now - start, 0, stop - start);
        }
        // The bot has no playing time in such a short period, so let its progress grow evenly.
        return all == 0 ? Math.Max(0, (double)(now - begin) / (end - begin)) : (double)done / all;
    }

    IEnumerable<(long Start, long Stop)> GetHours(long begin, long end)
    {
        var zone = Zones[new Dice(Seed).Roll(Zones.Length)] * Hour;
        for (var day = (begin + zone) / Day; day * Day - zone < end; day++)
        {
            var dice = new Dice(Seed + (ulong)day);
            var mood = dice.Roll(10) == 0 ? 0 : 0.6 + dice.Fraction();
            foreach (var (hour, chance) in Habits)
            {
                var (plays, start, length) = (dice.Fraction() < chance * mood, hour + dice.Fraction() - 0.5, 0.2 + dice.Fraction());
                var from = Math.Max(begin, day * Day - zone + (long)(start * Hour));
                var to = Math.Min(end, from + (long)(length * Hour));
                if (plays && from < to) yield return (from, to);
            }
        }
    }

    /// <summary>A random number generator that gives the same numbers for a seed on every version of .NET.</summary>
    struct Dice(ulong seed)
    {
        ulong _state = seed;

        public ulong Next()
        {
            var number = _state += 0x9E3779B97F4A7C15;
            number = (number ^ (number >> 30)) * 0xBF58476D1CE4E5B9;
            number = (number ^ (number >> 27)) * 0x94D049BB133111EB;
            return number ^ (number >> 31);
        }

        public int Roll(int sides) => (int)(Next() % (ulong)sides);

        public double Fraction() => (Next() >> 11) * (1.0 / (1L << 53));
    }
}
