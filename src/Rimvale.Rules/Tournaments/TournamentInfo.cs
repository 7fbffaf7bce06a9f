namespace Rimvale.Rules;

/// <summary>A player's state in the tournament.</summary>
public enum TournamentState
{
    /// <summary>The player hasn't joined the tournament.</summary>
    NotEnrolled,

    /// <summary>The player's round is being played.</summary>
    Playing,

    /// <summary>The player's round has ended, but its results aren't known yet.</summary>
    Waiting,

    /// <summary>The player takes part in the next round, which hasn't begun yet.</summary>
    Qualified,

    /// <summary>The player doesn't take part in the next round, but can join again on the next qualifying day, if there is one.</summary>
    NotQualified,

    /// <summary>The player's final rank is known.</summary>
    Finished,
}

/// <summary>The player's progress in the last tournament that they joined.</summary>
[SessionPart("getTournamentInfo")]
public sealed record TournamentInfo
{
    /// <summary>When the tournament began, in seconds since 1970. 0 if the player has never joined one.</summary>
    public long startTime { get; set; }

    /// <summary>The player's league when they joined. It decides the class in which they compete.</summary>
    public string leagueID { get; set; } = "";

    /// <summary>The round in which the player plays next, or played last, as in <see cref="TournamentTimers.Rounds"/>.</summary>
    public int index { get; set; }

    /// <summary>The number of matches that the player has begun in this round.</summary>
    public int playCount { get; set; }

    /// <summary>
    /// Whether the player is in the round. After its end, this stays true for players who go on to the next round. After the last round, it
    /// stays true for players who have won a prize.
    /// </summary>
    public bool isQualified { get; set; }

    /// <summary>The qualifying days, from 0, on which the player wasn't good enough for the next round.</summary>
    public List<int> disqualifiedDays { get; set; } = [];

    /// <summary>The player's final rank, or 0 until the results of the last round are known.</summary>
    public int rank { get; set; }

    public bool rewardClaimed { get; set; }

    /// <summary>Returns the player's state at the time for which the schedule was made.</summary>
    public TournamentState GetState(TournamentTimers timers) =>
        startTime != timers.Start ? TournamentState.NotEnrolled
        : !isQualified ? TournamentState.NotQualified
        : rank > 0 ? TournamentState.Finished
        : timers.Rounds[index].IsOpen(timers.Now) ? TournamentState.Playing
        : timers.Now <= timers.Rounds[index].roundStart ? TournamentState.Qualified
        : TournamentState.Waiting;

    /// <summary>Whether the player can join on the current qualifying day, for the first time or again.</summary>
    public bool CanJoin(TournamentTimers timers) =>
        timers.IsQualifying && GetState(timers) is TournamentState.NotEnrolled or TournamentState.NotQualified;

    /// <summary>Whether the player can only watch the tournament, because they aren't in it and can't join any more.</summary>
    public bool IsLookingOn(TournamentTimers timers) =>
        timers.IsClosed && GetState(timers) is TournamentState.NotEnrolled or TournamentState.NotQualified;

    /// <summary>Whether the player wasn't good enough on a qualifying day, counted from 0.</summary>
    public bool HasLost(TournamentTimers timers, int day) => startTime == timers.Start && disqualifiedDays.Contains(day);

    /// <summary>Enters the player for a qualifying day. After joining again, the player starts from zero.</summary>
    /// <param name="tournament">When the tournament began.</param>
    /// <param name="league">The player's league. It is only saved when they join this tournament for the first time.</param>
    public void Join(long tournament, int round, string league)
    {
        if (startTime != tournament) (startTime, leagueID, disqualifiedDays) = (tournament, league, []);
        (index, playCount, isQualified, rank, rewardClaimed) = (round, 0, true, 0, false);
    }
}
