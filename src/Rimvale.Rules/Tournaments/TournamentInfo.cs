namespace Rimvale.Rules;

/// <summary>What a player can do in the tournament.</summary>
public enum TournamentState
{
    /// <summary>They haven't joined it.</summary>
    NotEnrolled,

    /// <summary>Their round goes on.</summary>
    Playing,

    /// <summary>Their round is over, and nobody knows yet who goes on.</summary>
    Waiting,

    /// <summary>They go on with the next round, which hasn't begun.</summary>
    Qualified,

    /// <summary>They don't go on. On the next qualifying day they may join again.</summary>
    NotQualified,

    /// <summary>They have their place.</summary>
    Finished,
}

/// <summary>How far the player has come in the tournament that they joined last.</summary>
[SessionPart("getTournamentInfo")]
public sealed record TournamentInfo
{
    /// <summary>When that tournament began, in seconds since 1970; 0 for who never joined one.</summary>
    public long startTime { get; set; }

    /// <summary>The league that the player was in then. It decides about their class.</summary>
    public string leagueID { get; set; } = "";

    /// <summary>The round in which the player plays next, or played last, as in <see cref="TournamentTimers.Rounds"/>.</summary>
    public int index { get; set; }

    /// <summary>The matches that the player has begun in it.</summary>
    public int playCount { get; set; }

    /// <summary>
    /// Whether the player is in the round. After its end those stay in who go on; after the last one, those who have won a prize.
    /// </summary>
    public bool isQualified { get; set; }

    /// <summary>The qualifying days on which the player was not good enough.</summary>
    public List<int> disqualifiedDays { get; set; } = [];

    /// <summary>The player's place after the last round; 0 before.</summary>
    public int rank { get; set; }

    public bool rewardClaimed { get; set; }

    /// <summary>What the player can do at a time.</summary>
    public TournamentState GetState(TournamentTimers timers) =>
        startTime != timers.Start ? TournamentState.NotEnrolled
        : !isQualified ? TournamentState.NotQualified
        : rank > 0 ? TournamentState.Finished
        : timers.Rounds[index].IsOpen(timers.Now) ? TournamentState.Playing
        : timers.Now <= timers.Rounds[index].roundStart ? TournamentState.Qualified
        : TournamentState.Waiting;

    /// <summary>Whether the player may join on this qualifying day, for the first time or again.</summary>
    public bool CanJoin(TournamentTimers timers) =>
        timers.IsQualifying && GetState(timers) is TournamentState.NotEnrolled or TournamentState.NotQualified;

    /// <summary>Whether the player isn't in it and can't join any more.</summary>
    public bool IsLookingOn(TournamentTimers timers) =>
        timers.IsClosed && GetState(timers) is TournamentState.NotEnrolled or TournamentState.NotQualified;

    /// <summary>Whether the player was not good enough on a qualifying day, counted from 0.</summary>
    public bool HasLost(TournamentTimers timers, int day) => startTime == timers.Start && disqualifiedDays.Contains(day);

    /// <summary>Puts the player into a qualifying day. Whoever joins again begins anew.</summary>
    /// <param name="tournament">When the tournament began.</param>
    /// <param name="league">The player's league, which counts when they join for the first time.</param>
    public void Join(long tournament, int round, string league)
    {
        if (startTime != tournament) (startTime, leagueID, disqualifiedDays) = (tournament, league, []);
        (index, playCount, isQualified, rank, rewardClaimed) = (round, 0, true, 0, false);
    }
}
