namespace Rimvale.Game;

/// <summary>The player's league and their place in it, and what they know of both.</summary>
public sealed class LeagueStanding(MainGameHandler game)
{
    readonly LocalNotes<LeagueNotes> _notes = new(game, "League");
    LeagueWeek? _ended;

    /// <summary>The place that counts as seen. Who has no points yet is behind everybody, wherever the list has them.</summary>
    public int Place { get; set; }

    public string currentLeagueId { get; set; } = "";

    /// <summary>The id of the player's group. There is another one each week.</summary>
    public string currentLeagueUniqueId { get; set; } = "";

    /// <summary>Whether the last match has brought the player to a place that is worth more, and the menu still has to show it.</summary>
    public bool checkToShowLB { get; set; }

    /// <summary>What the player was last shown.</summary>
    public LeagueNotes Known => _notes.Known;

    /// <summary>Whether the place is a better one than the player knows, in the league that they know.</summary>
    public bool IsPlaceBetter => Place != 0 && Place < Known.leaguePreviousRank && currentLeagueId == Known.previousLeagueID;

    /// <summary>How that week has ended; nothing if the player had no points in it.</summary>
    public LeagueWeek? EndedWeek => _ended?.group == Known.previousLeagueUniqueId ? _ended : null;

    /// <summary>Whether a week has ended, and the player hasn't seen what came of it.</summary>
    public bool HasWeekEnded =>
        Known.previousLeagueUniqueId is not "" && currentLeagueUniqueId is not "" && currentLeagueUniqueId != Known.previousLeagueUniqueId;

    /// <summary>Whether that has brought the player into another league.</summary>
    public bool HasLeagueChanged => HasWeekEnded && currentLeagueId != Known.previousLeagueID;

    /// <summary>Takes over in which league the server has the player. The first one counts as known.</summary>
    public void Enter(string league)
    {
        currentLeagueId = league;
        if (Known.previousLeagueID is not "") return;
        Known.previousLeagueID = league;
        _notes.Save();
    }

    /// <summary>Takes over what the player's group tells. The first group and the first place are no news.</summary>
    /// <param name="own">The player's row in it.</param>
    public void ApplyServerData(League group, User? own)
    {
        (currentLeagueUniqueId, _ended) = (group.leagueUniqueId, group.ended);
        if (own is not null) currentLeagueId = own.lgid;
        Place = own is null ? 0 : LeaderboardController.GetPoints(own) > 0 ? own.rank : group.users.Count;
        var (isFirstGroup, isFirstPlace) =
            (Known.previousLeagueUniqueId is "" && group.leagueUniqueId is not "", Known.leaguePreviousRank <= 0 && own is not null);
        if (isFirstGroup) (Known.previousLeagueUniqueId, Known.previousLeagueID) = (currentLeagueUniqueId, currentLeagueId);
        if (isFirstPlace) Known.leaguePreviousRank = Place;
        if (isFirstGroup || isFirstPlace) _notes.Save();
    }

    /// <summary>The player has seen in which league they are now.</summary>
    public void MarkLeagueSeen()
    {
        (Known.previousLeagueID, Known.leaguePreviousRank) = (currentLeagueId, 0);
        _notes.Save();
    }

    /// <summary>Everything is said and given about the weeks that have ended before a group began.</summary>
    public void MarkWeekSeen(string group)
    {
        (Known.previousLeagueUniqueId, Known.leaguePreviousRank) = (group, Place);
        _notes.Save();
    }

    /// <returns>The place at which the player saw somebody last in this group; 0 if they had no points.</returns>
    public int FindSeenPlace(League group, string id) => Known.placesOf == group.leagueUniqueId ? Known.places.GetValueOrDefault(id) : 0;

    /// <summary>The player sees the places of their group.</summary>
    /// <returns>Those that they saw last, by the ids of the players.</returns>
    public IReadOnlyDictionary<string, int> MarkPlacesSeen(League group)
    {
        var before = Known.placesOf == group.leagueUniqueId ? Known.places : [];
        (Known.placesOf, Known.leaguePreviousRank) = (group.leagueUniqueId, Place);
        Known.places = group.users.Where(static user => LeaderboardController.GetPoints(user) > 0)
            .ToDictionary(static user => user.un, static user => user.rank);
        _notes.Save();
        return before;
    }
}

/// <summary>The league, its group and the places that a player was last shown.</summary>
public sealed record LeagueNotes
{
    public string previousLeagueID { get; set; } = "";
    public string previousLeagueUniqueId { get; set; } = "";
    public int leaguePreviousRank { get; set; }

    /// <summary>The places of everybody who had points, by their ids, and the group that they belong to.</summary>
    public Dictionary<string, int> places { get; set; } = [];
    public string placesOf { get; set; } = "";
}
