namespace Rimvale.Rules;

/// <summary>A time in which matches of the tournament are played, in seconds since 1970. Its first and its last second don't belong to it.</summary>
public readonly record struct TournamentRound(long roundStart, long roundEnd)
{
    public bool IsOpen(long now) => roundStart < now && now < roundEnd;
}

/// <summary>
/// How far the tournament has come at a time: three qualifying days, one of which is enough, then the opening round, then the weekend round.
/// </summary>
public sealed class TournamentTimers
{
    public const int QualifyingDays = 3;
    public const int OpeningRound = 3;
    public const int WeekendRound = 4;

    /// <summary>So many seconds after a round its results are known. Matches that began before its end count until then.</summary>
    public const long TOURNAMENT_RESULT_WAITING_TIME = 600;

    readonly RGStreak _tournament;

    public TournamentTimers(RGStreak tournament, long now)
    {
        (_tournament, Now) = (tournament, now);
        var (model, rounds) = (tournament.tournamentModel, tournament.TournamentRounds);
        // The next time begins for everybody when nobody sees the last one any more.
        var since = now - (rounds.fr_et + model.leaderboarddisplaytime);
        var delay = model.repeattimer <= 0 || since < 0 ? 0 : (since / model.repeattimer + 1) * model.repeattimer;
        Rounds =
        [
            new(rounds.qr1_st + delay, rounds.qr1_et + delay), new(rounds.qr2_st + delay, rounds.qr2_et + delay),
            new(rounds.qr3_st + delay, rounds.qr3_et + delay), new(rounds.or_st + delay, rounds.or_et + delay),
            new(rounds.fr_st + delay, rounds.fr_et + delay),
        ];
        CurrentRound = Rounds.FindIndex(round => round.IsOpen(now));
    }

    /// <summary>The time that all this is about.</summary>
    public long Now { get; }

    /// <summary>The three qualifying days, the opening round and the weekend round.</summary>
    public List<TournamentRound> Rounds { get; }

    /// <summary>The round whose matches are played now; -1 when none is.</summary>
    public int CurrentRound { get; }

    public long Start => Rounds[0].roundStart;

    public long End => Rounds[^1].roundEnd;

    /// <summary>Whether players may join.</summary>
    public bool IsQualifying => CurrentRound is >= 0 and < QualifyingDays;

    /// <summary>When players may join next; 0 when no qualifying day is left.</summary>
    public long NextQualifying =>
        Rounds.Take(QualifyingDays).Select(static round => round.roundStart).FirstOrDefault(start => Now <= start);

    /// <summary>Whether nobody can join any more. Who isn't in it by then looks on.</summary>
    public bool IsClosed => !IsQualifying && NextQualifying == 0;

    /// <summary>When it begins next; 0 when it won't.</summary>
    public long NextStart => Now <= Start ? Start : _tournament.tournamentModel.repeattimer is > 0 and var pause ? Start + pause : 0;

    /// <summary>The round that those see who look on: the one that goes on or comes next, and after the end the last one.</summary>
    public int ShownRound =>
        Rounds.FindIndex(OpeningRound, round => Now < round.roundEnd + TOURNAMENT_RESULT_WAITING_TIME) is >= 0 and var round
            ? round
            : WeekendRound;

    /// <summary>Whether it hasn't begun, but is looked forward to.</summary>
    public bool CanShowCommingSoon => Start > Now && Start - _tournament.tournamentModel.comingsoontimer < Now;

    /// <summary>Whether it goes on, or its last places can still be seen.</summary>
    public bool IsTournamentExist => Start < Now && Now < End + _tournament.tournamentModel.leaderboarddisplaytime;

    /// <summary>Whether the results of a round aren't known yet.</summary>
    public bool IsAwaited(int round) => Rounds[round].roundEnd <= Now && Now < Rounds[round].roundEnd + TOURNAMENT_RESULT_WAITING_TIME;

    /// <summary>Whether there is a round whose results aren't known yet.</summary>
    public bool IsAnyAwaited => Enumerable.Range(0, Rounds.Count).Any(IsAwaited);

    /// <summary>Which of the three steps to the cup a round belongs to.</summary>
    public static int GetStep(int round) => Math.Max(0, round - QualifyingDays + 1);

    /// <summary>The first round of a step. The three qualifying days are one step.</summary>
    public static int GetFirst(int step) => step == 0 ? 0 : step + QualifyingDays - 1;

    /// <summary>The round after this one, for who goes on. One good qualifying day is enough.</summary>
    public static int GetNext(int round) => Math.Max(round + 1, OpeningRound);
}
