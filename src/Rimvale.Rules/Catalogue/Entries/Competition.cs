using System.ComponentModel.DataAnnotations;

namespace Rimvale.Rules.Catalogue;

/// <summary>
/// A weekly league. The file lists the leagues from the lowest up, and the game numbers them in this order. Only a week's result moves a
/// player to another league.
/// </summary>
public sealed record League : Entry
{
    [Wire("League_Id")] public int Number => Position;
    [Wire("League_Name")] public required string Name { get; init; }
    [Wire("Total_Players"), Range(10, 200)] public int Players { get; init; } = 50;
    [Wire("Bot_Players")] public int Bots { get; init; } = 30;

    // The percentages of the players who move up and down at the end of the week.
    [Wire("Promotion_Zone"), Range(0, 100)] public required int Up { get; init; }
    [Wire("Demotion_Zone"), Range(0, 100)] public required int Down { get; init; }

    // The points with which the three best bots end the week, and the range for all other bots.
    [Wire("Rank{0}_Score"), Length(3, 3)] public required IReadOnlyList<int> BestBots { get; init; }
    public required Between BotPoints { get; init; }
    [Wire("Bot_Score_Min")] public int WorstBot => BotPoints.Low;
    [Wire("Bot_Score_Max")] public int GoodBot => BotPoints.High;

    /// <summary>The extra cards and balls in the boxes of the league's players, in percent.</summary>
    [Wire("Bonus_CardsBalls"), Range(0, 100)] public required int Bonus { get; init; }
    [Wire("Rank{0}_Prize"), Length(10, 10)] public required IReadOnlyList<Ref<Box>> Prizes { get; init; }

    internal override void Check(Expect expect)
    {
        expect(Up + Down <= 100, "down", "must not add up to more than 100 with \"up\"");
        expect(Bots < Players, "bots", "leave no room for players");
        expect(BestBots[0] >= BestBots[1] && BestBots[1] >= BestBots[2] && BestBots[2] >= BotPoints.High,
            "bestBots", "must fall from rank to rank, but not below the other bots' points");
    }
}

/// <summary>The tournament: its rules, the classes in which players compete, and when the rounds are played.</summary>
public sealed record Tournament : Coded
{
    [Wire("label")] public required string Name { get; init; }
    [Wire("eventTimer")] public required TimeSpan Time { get; init; }

    /// <summary>The points that a player gains with a won match, and loses with a lost one.</summary>
    [Wire("loosepoints")] public required int Loss { get; init; }
    [Wire("comingsoontimer")] public TimeSpan Announced { get; init; } = TimeSpan.FromDays(3);
    [Wire("leaderboarddisplaytime")] public TimeSpan ShownAfter { get; init; } = TimeSpan.FromDays(2);

    /// <summary>The time from one start to the next. Zero if the tournament is played only once.</summary>
    [Wire("repeattimer")] public TimeSpan Repeats { get; init; }
    [Wire("eventdata")] public required IReadOnlyList<TournamentClass> Classes { get; init; }

    /// <summary>The three qualifying days, the opening round and the weekend round.</summary>
    [Length(5, 5)] public required IReadOnlyList<TournamentRound> Rounds { get; init; }

    [Wire("eventStartTime")] public string Start => Text(Rounds[0].Start);
    [Wire("eventEndTime")] public string End => Text(Rounds[^1].End);

    static string Text(DateTimeOffset time) => time.ToString("yyyy-MM-dd HH:mm:ss", System.Globalization.CultureInfo.InvariantCulture);

    internal override void Check(Expect expect)
    {
        expect(Rounds.Zip(Rounds.Skip(1)).All(round => round.First.End <= round.Second.Start),
            "rounds", "must not begin before the last one ends");
        expect(Repeats == default || Repeats >= Rounds[^1].End - Rounds[0].Start + ShownAfter, "repeats",
            "starts again while the last ranks are still shown");
    }
}

public sealed record TournamentRound : Entry
{
    public required DateTimeOffset Start { get; init; }
    public required DateTimeOffset End { get; init; }

    internal override void Check(Expect expect)
    {
        expect(Start < End, "end", "must come after the start");
    }
}

public sealed record TournamentClass : Entry
{
    [Wire("LeagueName")] public required string Name { get; init; }

    /// <summary>The leagues whose players meet in this class.</summary>
    [Wire("LeagueId"), Range(1, 9)] public required IReadOnlyList<int> Leagues { get; init; }
    [Wire("EntryCost")] public required int Fee { get; init; }
    [Wire("BetAmount")] public required int Bet { get; init; }
    [Wire("WinAmount")] public required int Pays { get; init; }

    /// <summary>The number of matches that a player can play on a qualifying day, in the opening round and in the weekend round.</summary>
    [Length(3, 3)] public required IReadOnlyList<int> Matches { get; init; }
    [Wire("QualifierMatches")] public int Qualifying => Matches[0];
    [Wire("OpeningMatches")] public int Opening => Matches[1];
    [Wire("WeekwndMatches")] public int Weekend => Matches[2];

    /// <summary>The boxes for the first five ranks, and the box for all other ranks.</summary>
    [Length(6, 6)] public required IReadOnlyList<Ref<Box>> Prizes { get; init; }
    [Wire("Rank{0}")] public IEnumerable<Ref<Box>> First => Prizes.Take(5);
    [Wire("others")] public Ref<Box> Others => Prizes[^1];
}

/// <summary>Start and end of every tournament round, with the keys that games expect.</summary>
public sealed record TournamentTimings : Entry
{
    public required IReadOnlyList<TournamentRound> Rounds { get; init; }

    [Wire("qr{0}_st")] public IEnumerable<DateTimeOffset> QualifyingStarts => Rounds.Take(3).Select(round => round.Start);
    [Wire("qr{0}_et")] public IEnumerable<DateTimeOffset> QualifyingEnds => Rounds.Take(3).Select(round => round.End);
    [Wire("or_st")] public DateTimeOffset OpeningStart => Rounds[3].Start;
    [Wire("or_et")] public DateTimeOffset OpeningEnd => Rounds[3].End;
    [Wire("fr_st")] public DateTimeOffset WeekendStart => Rounds[4].Start;
    [Wire("fr_et")] public DateTimeOffset WeekendEnd => Rounds[4].End;
}
