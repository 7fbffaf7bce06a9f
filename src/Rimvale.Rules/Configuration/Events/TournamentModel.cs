namespace Rimvale.Rules;

/// <summary>The rules of the tournament, with one entry for each group of leagues.</summary>
public sealed record TournamentModel
{
    const string FirstLeague = "1";

    public List<TournamentData> tournamentsData { get; set; } = [];

    /// <summary>The points that a won match brings, and that a lost one costs.</summary>
    public int tournamentLoosePoints { get; set; }

    /// <summary>How long before its start the tournament is announced, in seconds.</summary>
    public int comingsoontimer { get; set; }

    /// <summary>How long the leaderboard is shown after the end, in seconds.</summary>
    public int leaderboarddisplaytime { get; set; }

    /// <summary>The seconds from one start to the next, or 0 if the tournament is played only once.</summary>
    public int repeattimer { get; set; }

    /// <summary>Whether the players of a league can join. Players in the first league can't, because they are still too new.</summary>
    public bool IsOpenTo(string leagueId) => leagueId is not ("" or FirstLeague) && FindClass(leagueId) is not null;

    /// <summary>Returns the class in which the players of a league compete, or null.</summary>
    public TournamentData? FindClass(string leagueId) =>
        tournamentsData.Find(entry => entry.leagueId.Contains(leagueId, StringComparison.Ordinal));

    internal static TournamentModel Read(ConfigEntry entity) => new()
    {
        tournamentsData = [.. entity.Rows("eventdata").Select(TournamentData.Read)],
        tournamentLoosePoints = entity.Defaulted("loosepoints", 0),
        comingsoontimer = entity.Defaulted("comingsoontimer", 0),
        leaderboarddisplaytime = entity.Defaulted("leaderboarddisplaytime", 0),
        repeattimer = entity.Defaulted("repeattimer", 0),
    };
}

/// <summary>The prices and prizes of the tournament for one group of leagues.</summary>
public sealed record TournamentData
{
    public string leagueName { get; set; } = "";
    public string leagueId { get; set; } = "";
    public int tournamentBetAmount { get; set; }
    public int tournamentWinAmount { get; set; }
    public int tournamentEntryAmount { get; set; }
    public int tournamentQulifierMatches { get; set; }
    public int tournamentOpeningMatches { get; set; }
    public int tournamentWeekendMatches { get; set; }

    /// <summary>The prizes for the ranks 1 to 5, and then the prize for all other ranks.</summary>
    public List<string> rankwise_rawardList { get; set; } = [];

    /// <summary>
    /// Returns how many matches a player can play in a round. Rounds are numbered as in <see cref="TournamentTimers.Rounds"/>.
    /// </summary>
    public int GetMatches(int round) => round switch
    {
        TournamentTimers.OpeningRound => tournamentOpeningMatches,
        TournamentTimers.WeekendRound => tournamentWeekendMatches,
        _ => tournamentQulifierMatches,
    };

    /// <summary>Returns the type of the box for a rank. Ranks start at 1.</summary>
    public string GetPrize(int rank) =>
        Codes.GetSecondPartOfCodeSeperatedByDash(rankwise_rawardList[Math.Min(rank, rankwise_rawardList.Count) - 1]);

    /// <summary>
    /// Returns the court for a tournament match: the player's newest one, with the tournament's fee and prize, and without trophies.
    /// </summary>
    public WagerGateWayInfo MakeCourt(WagerGateWayInfo newest) =>
        newest with { Cost = [new() { Coins = tournamentBetAmount }], rewards = [new() { Coins = tournamentWinAmount }] };

    internal static TournamentData Read(ConfigEntry row) => new()
    {
        leagueName = row.Required("LeagueName"),
        leagueId = row.Required("LeagueId"),
        tournamentBetAmount = row.Required<int>("BetAmount"),
        tournamentWinAmount = row.Required<int>("WinAmount"),
        tournamentEntryAmount = row.Required<int>("EntryCost"),
        tournamentQulifierMatches = row.Required<int>("QualifierMatches"),
        tournamentOpeningMatches = row.Required<int>("OpeningMatches"),
        tournamentWeekendMatches = row.Required<int>("WeekwndMatches"),
        rankwise_rawardList =
        [
            row.Required("Rank1"), row.Required("Rank2"), row.Required("Rank3"), row.Required("Rank4"), row.Required("Rank5"),
            row.Required("others"),
        ],
    };
}

/// <summary>Start and end of the three qualifying days, the opening round and the weekend round, in seconds since 1970.</summary>
public sealed record TournamentInfoModelUpdated
{
    public long qr1_st { get; set; }
    public long qr1_et { get; set; }
    public long qr2_st { get; set; }
    public long qr2_et { get; set; }
    public long qr3_st { get; set; }
    public long qr3_et { get; set; }
    public long or_st { get; set; }
    public long or_et { get; set; }
    public long fr_st { get; set; }
    public long fr_et { get; set; }

    internal static TournamentInfoModelUpdated Read(ConfigEntry timings) => new()
    {
        qr1_st = timings.Required<long>("qr1_st"),
        qr1_et = timings.Required<long>("qr1_et"),
        qr2_st = timings.Required<long>("qr2_st"),
        qr2_et = timings.Required<long>("qr2_et"),
        qr3_st = timings.Required<long>("qr3_st"),
        qr3_et = timings.Required<long>("qr3_et"),
        or_st = timings.Required<long>("or_st"),
        or_et = timings.Required<long>("or_et"),
        fr_st = timings.Required<long>("fr_st"),
        fr_et = timings.Required<long>("fr_et"),
    };
}
