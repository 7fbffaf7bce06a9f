namespace Rimvale.Server;

/// <summary>
/// Somebody simulated who competes with players for some days. Who they are and when they play follows from a seed, so nothing of them is kept, and their
/// points grow while nobody looks.
/// </summary>
/// <param name="Id">Unique among those who were gathered together.</param>
/// <param name="Picture">The file with their face. Who has none shows a ball in their colour.</param>
/// <param name="Colour">From 0 to 9, as players choose theirs.</param>
sealed record Rival(string Id, string Name, string Picture, int Colour, ulong Seed)
{
    const int Colours = 10;

    /// <summary>One of so many is somebody whom players meet in matches, as long as there are any.</summary>
    const int FacesEach = 2;

    const long Hour = 60 * 60;
    const long Day = 24 * Hour;

    /// <summary>When people play, by the hours of their own day, and how likely.</summary>
    static readonly (double Hour, double Chance)[] Habits = [(7.3, 0.25), (12.4, 0.35), (16.2, 0.4), (18.6, 0.5), (20.8, 0.7), (22.4, 0.3)];

    /// <summary>Where people live, in hours from Greenwich.</summary>
    static readonly int[] Zones = [0, 0, 1, 1, 1, 1, 2, 2, 3, -3, -5, -5, -6, -8, 5, 8, 9];

    /// <summary>Gathers people with different names: those whom players meet in matches, and others.</summary>
    /// <returns>The same for the same seed. Who asks for fewer gets the first of them.</returns>
    public static IReadOnlyList<Rival> Generate(RG_VDDataHolder game, int seed, int count)
    {
        var dice = new Dice((ulong)seed);
        List<string> met = [.. game.botProfiles.SelectMany(static bot => bot.Bot_Names).Distinct().Order(StringComparer.Ordinal)];
        List<string> others = [.. RivalNames.All];
        var rivals = new List<Rival>();
        while (rivals.Count < count && others.Count > 0)
        {
            // Faces that one knows are everywhere.
            var people = met.Count > 0 && dice.Roll(FacesEach) == 0 ? met : others;
            var place = dice.Roll(people.Count);
            var details = BotDetails.Of(people[place], game.RGMasterValues);
            people.RemoveAt(place);
            rivals.Add(new(details.un, details.name, people == met ? details.profile_pic : "", dice.Roll(Colours), dice.Next()));
        }
        return rivals;
    }

    /// <summary>
    /// The points that they have by now, if they begin with none and end with all. They come with won matches, the last of which may bring less, at hours when people play, and not on all days.
    /// </summary>
    /// <param name="goal">The points at the end.</param>
    /// <param name="each">What a match brings.</param>
    public long GetPoints(long goal, long each, DateTimeOffset begin, DateTimeOffset end, DateTimeOffset now)
    {
        var matches = (goal + each - 1) / each;
        var played = (long)(matches * GetProgress(begin.ToUnixTimeSeconds(), end.ToUnixTimeSeconds(), now.ToUnixTimeSeconds()));
        return Math.Min(goal, played * each);
    }

    /// <summary>How well something goes for them, from 0 to 1. It is always the same for a number.</summary>
    public double GetLuck(int number) => new Dice(Seed ^ (ulong)number << 32).Fraction();

    /// <summary>How much of their playing time lies behind them, from 0 to 1.</summary>
    double GetProgress(long begin, long end, long now)
    {
        if (now >= end) return 1;
        long all = 0, done = 0;
        foreach (var (start, stop) in GetHours(begin, end))
        {
            all += stop - start;
            done += Math.Clamp(now - start, 0, stop - start);
        }
        // So short a time has none of their hours.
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

    /// <summary>Dice that fall alike for the same seed, whatever the version of the platform.</summary>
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
