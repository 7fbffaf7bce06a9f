namespace Rimvale.Rules;

/// <summary>The period of a round, in seconds since 1970. The first and the last second don't belong to it.</summary>
public readonly record struct TournamentRound(long roundStart, long roundEnd)
{
    public bool IsOpen(long now) => roundStart < now && now < roundEnd;
}

/// <summary>
/// The schedule of the tournament, as it is at a given time. There are three qualifying days, of which players need to pass only one, then
/// the opening round and the weekend round.
/// </summary>
public sealed class TournamentTimers
{
    public const int QualifyingDays = 3;
    public const int OpeningRound = 3;
    public const int WeekendRound = 4;

    /// <summary>
    /// The time from the end of a round until its results are known, in seconds. Matches that began in time can still end until then.
    /// </summary>
    public const long TOURNAMENT_RESULT_WAITING_TIME = 600;

    readonly RGStreak _tournament;

    public TournamentTimers(RGStreak tournament, long now)
    {
        (_tournament, Now) = (tournament, now);
        var (model, rounds) = (tournament.tournamentModel, tournament.TournamentRounds);
        // A recurring tournament gets its next dates when the leaderboard of its previous run is no longer shown.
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

    /// <summary>The time for which this schedule was made, in seconds since 1970.</summary>
    public long Now { get; }

    /// <summary>The three qualifying days, the opening round and the weekend round.</summary>
    public List<TournamentRound> Rounds { get; }

    /// <summary>The round that is being played, or -1 if there is none.</summary>
    public int CurrentRound { get; }

    public long Start => Rounds[0].roundStart;

    public long End => Rounds[^1].roundEnd;

    /// <summary>Whether players can join now.</summary>
    public bool IsQualifying => CurrentRound is >= 0 and < QualifyingDays;

    /// <summary>When the next qualifying day begins, or 0 if none is left.</summary>
    public long NextQualifying =>
        Rounds.Take(QualifyingDays).Select(static round => round.roundStart).FirstOrDefault(start => Now <= start);

    /// <summary>Whether players can't join any more. Those who haven't joined can still watch.</summary>
    public bool IsClosed => !IsQualifying && NextQualifying == 0;

    /// <summary>When the tournament begins next, or 0 if it won't.</summary>
    public long NextStart => Now <= Start ? Start : _tournament.tournamentModel.repeattimer is > 0 and var pause ? Start + pause : 0;

    /// <summary>
    /// The round that is shown to players who don't take part: the opening round until its results are known, and then the weekend round.
    /// </summary>
    public int ShownRound =>
        Rounds.FindIndex(OpeningRound, round => Now < round.roundEnd + TOURNAMENT_RESULT_WAITING_TIME) is >= 0 and var round
            ? round
            : WeekendRound;

    /// <summary>Whether the tournament hasn't begun yet but is already announced.</summary>
    public bool CanShowCommingSoon => Start > Now && Start - _tournament.tournamentModel.comingsoontimer < Now;

    /// <summary>Whether the tournament is running, or its final ranking is still shown.</summary>
    public bool IsTournamentExist => Start < Now && Now < End + _tournament.tournamentModel.leaderboarddisplaytime;

    /// <summary>Whether the round has ended, but its results aren't known yet.</summary>
    public bool IsAwaited(int round) => Rounds[round].roundEnd <= Now && Now < Rounds[round].roundEnd + TOURNAMENT_RESULT_WAITING_TIME;

    /// <summary>Whether there is a round that has ended, but whose results aren't known yet.</summary>
    public bool IsAnyAwaited => Enumerable.Range(0, Rounds.Count).Any(IsAwaited);

    /// <summary>
    /// Returns the step of the tournament that a round belongs to: 0 for the qualifying days, 1 for the opening round, 2 for the weekend
    /// round.
    /// </summary>
    public static int GetStep(int round) => Math.Max(0, round - QualifyingDays + 1);

    /// <summary>Returns the first round of a step. The three qualifying days are one step.</summary>
    public static int GetFirst(int step) => step == 0 ? 0 : step + QualifyingDays - 1;

    /// <summary>
    /// Returns the next round for a player who has qualified. One good qualifying day is enough, so the others are skipped.
    /// </summary>
    public static int GetNext(int round) => Math.Max(round + 1, OpeningRound);
}
