namespace Rimvale.Game;

/// <summary>The player's league and their place in it, and what they know of both.</summary>
public sealed class LeagueStanding(MainGameHandler game)
{
    readonly LocalNotes<LeagueNotes> _notes = new(game, "League");

    public string currentLeagueId { get; set; } = "";

    /// <summary>The id of the week in which the player is in this league.</summary>
    public string currentLeagueUniqueId { get; set; } = "";

    /// <summary>The player's place in the league; 0 as long as nobody knows it.</summary>
    public int currentUserRankInMyLeague { get; set; }

    /// <summary>Whether the menu still has to show the player that their place is a better one.</summary>
    public bool checkToShowLB { get; set; }

    /// <summary>The league as it was last read.</summary>
    public string leagueLbContent { get; set; } = "";

    /// <summary>What the player was last shown.</summary>
    public LeagueNotes Known => _notes.Known;

    /// <summary>Whether the place is another one than the player knows, in the league that they know.</summary>
    public bool IsPlaceNew => currentUserRankInMyLeague != 0 && Known.leaguePreviousRank != 0
        && currentUserRankInMyLeague != Known.leaguePreviousRank && currentLeagueId == Known.previousLeagueID;

    /// <summary>Takes over in which league the server has the player. The first one counts as known.</summary>
    public void Enter(string league)
    {
        currentLeagueId = league;
        if (Known.previousLeagueID is not "") return;
        Known.previousLeagueID = league;
        _notes.Save();
    }

    /// <summary>The first league and the first place that the player has are no news.</summary>
    public void NoteFirst()
    {
        var (isFirstLeague, isFirstPlace) = (Known.previousLeagueUniqueId is "" && currentLeagueUniqueId is not "", Known.leaguePreviousRank <= 0);
        if (isFirstLeague) (Known.previousLeagueUniqueId, Known.previousLeagueID) = (currentLeagueUniqueId, currentLeagueId);
        if (isFirstPlace) Known.leaguePreviousRank = currentUserRankInMyLeague;
        if (isFirstLeague || isFirstPlace) _notes.Save();
    }

    /// <summary>Whether the player is in another league than they know of. If so, they are taken to know it now.</summary>
    public bool TakeNews()
    {
        if (Known.previousLeagueUniqueId is "" || currentLeagueUniqueId is "" || currentLeagueUniqueId == Known.previousLeagueUniqueId
            || currentLeagueId == Known.previousLeagueID)
            return false;
        (Known.previousLeagueUniqueId, Known.leaguePreviousRank) = (currentLeagueUniqueId, 0);
        if (currentLeagueId is not "") Known.previousLeagueID = currentLeagueId;
        _notes.Save();
        return true;
    }
}

/// <summary>The league, its week and the place that a player was last shown.</summary>
public sealed record LeagueNotes
{
    public string previousLeagueID { get; set; } = "";
    public string previousLeagueUniqueId { get; set; } = "";
    public int leaguePreviousRank { get; set; }
}
