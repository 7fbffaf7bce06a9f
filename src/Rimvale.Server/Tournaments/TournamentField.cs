using System.Globalization;

namespace Rimvale.Server;

/// <summary>
/// A group of 100 players and bots who compete in one round of the tournament, all of the same class. Bots take the places that players
/// leave free. The better half goes on to the next round. Matches of earlier rounds count as well.
/// </summary>
sealed record TournamentField : SharedRecord
{
    const int Size = TournamentUsers.Places;

    /// <summary>When the tournament began, in seconds since 1970.</summary>
    public required long tournament { get; init; }

    /// <summary>One of the leagues in the group's class. Players from the other leagues of the class can be in the group too.</summary>
    public required string league { get; init; }

    public required int round { get; init; }

    public required long begin { get; init; }

    public required long end { get; init; }

    /// <summary>The seed from which the bots are generated.</summary>
    public required int seed { get; init; }

    /// <summary>Whether the final ranking of the tournament is decided. The group is kept a while longer to show it.</summary>
    public bool isOver { get; set; }

    public List<TournamentEntrant> entrants { get; init; } = [];

    /// <summary>Puts a player into a group of a round.</summary>
    /// <param name="before">The player's results so far, if they come from an earlier round.</param>
    public static void Enter(RequestContext context, Player player, TournamentTimers timers, int round, TournamentEntrant? before = null)
    {
        var league = player.tournament.leagueID;
        var field = context.SharedRecords.FindOrAddOpen<TournamentField>(
            GetKeys(context, league, timers, round), static field => field.entrants.Count >= Size, key =>
                Make(key, league, timers, round, Random.Shared.Next()) with
                {
                    due = timers.Rounds[round].roundEnd + TournamentTimers.TOURNAMENT_RESULT_WAITING_TIME,
                });
        field.entrants.Add(before ?? new() { id = player.id });
        player.tournament_field = field.key;
    }

    /// <summary>
    /// Returns a group that players who aren't in the tournament can look at. If no player has reached the round that is shown, the group
    /// consists of bots.
    /// </summary>
    /// <param name="league">The league of the player who looks at it.</param>
    public static TournamentField FindShown(RequestContext context, string league, TournamentTimers timers)
    {
        var keys = GetKeys(context, league, timers, timers.ShownRound);
        // A group of bots isn't saved. The seed from its key gives the same bots each time.
        return context.SharedRecords.FindLast<TournamentField>(keys)
            ?? Make(keys, league, timers, timers.ShownRound, keys.Aggregate(0, static (seed, letter) => seed * 31 + letter));
    }

    /// <summary>Ends the player's round if it is due, and then the following ones that are due as well.</summary>
    public static void CatchUp(RequestContext context, string id)
    {
        while (context.Players.Find(id) is { } player && context.SharedRecords.Find<TournamentField>(player.tournament_field) is { } field
            && field.due <= context.Now.ToUnixTimeSeconds()) field.ApplyDue(context);
    }

    /// <summary>
    /// Ends the round: the best go on to the next one, and the others are out. After the last round, everybody who played gets a prize, and
    /// the group is kept until its ranking is no longer shown.
    /// </summary>
    public override void ApplyDue(RequestContext context)
    {
        if (context.Now.ToUnixTimeSeconds() < due) return;
        var timers = context.Game.tournamentStreak is { } known ? new TournamentTimers(known, end) : null;
        // The configuration may have changed since, and no longer have this tournament.
        if (timers?.Start != tournament) timers = null;
        if (!isOver)
        {
            foreach (var row in GetRows(context, end))
                if (entrants.Find(entrant => entrant.id == row.Id) is { } entrant && context.Players.Find(row.Id) is { } player
                    && player.tournament_field == key)
                    Release(context, player, entrant, row.Rank, timers);
        }
        var isShown = !isOver && round == TournamentTimers.WeekendRound && timers is not null;
        if (isShown) (isOver, due) = (true, timers!.End + context.Game.tournamentStreak!.tournamentModel.leaderboarddisplaytime);
        else context.SharedRecords.Remove(this);
    }

    /// <summary>
    /// Returns all players and bots in the group, from the first place to the last. With equal results, players come before bots.
    /// </summary>
    public IEnumerable<TournamentRow> GetRows(RequestContext context, long now)
    {
        var players = entrants.Select(entrant => (Entrant: entrant, Player: context.Players.Public.Find(entrant.id)))
            .Where(static entrant => entrant.Player is not null)
            .Select(static entrant => new TournamentRow(entrant.Entrant.id, entrant.Player!.userID, entrant.Player.name,
                entrant.Entrant.won, entrant.Entrant.lost)).ToList();
        var rivals = Rival.Generate(context.Game, seed, Size - players.Count).Select((rival, place) =>
        {
            var matches = Play(context, rival, place, now).ToList();
            var won = matches.Count(static match => match.HasWon);
            return new TournamentRow(rival.Id, rival.Id, rival.Name, won, matches.Count - won);
        });
        return players.Concat(rivals).OrderByDescending(static row => row.Won - row.Lost).ThenByDescending(static row => row.Won)
            .Select(static (row, place) => row with { Rank = place + 1 });
    }

    /// <summary>Returns the scores of a player or bot in each match, or null if the id is unknown.</summary>
    public List<int>? FindScores(RequestContext context, string id)
    {
        if (entrants.Find(entrant => entrant.id == id) is { } known) return known.scores;
        var (rival, place) = Rival.Generate(context.Game, seed, Size).Select(static (rival, place) => (rival, place))
            .FirstOrDefault(other => other.rival.Id == id);
        return rival is null ? null : [.. Play(context, rival, place, context.Now.ToUnixTimeSeconds()).Select(static match => match.Score)];
    }

    /// <summary>Returns the prefix that the keys of a round's groups share, for the tournament class that the league belongs to.</summary>
    static string GetKeys(RequestContext context, string league, TournamentTimers timers, int round)
    {
        var model = context.Game.tournamentStreak!.tournamentModel;
        return string.Create(CultureInfo.InvariantCulture,
            $"{timers.Start}-{model.tournamentsData.IndexOf(model.FindClass(league)!)}-{round}-");
    }

    static TournamentField Make(string key, string league, TournamentTimers timers, int round, int seed) => new()
    {
        key = key,
        tournament = timers.Start,
        league = league,
        round = round,
        begin = timers.Rounds[round].roundStart,
        end = timers.Rounds[round].roundEnd,
        seed = seed,
    };

    void Release(RequestContext context, Player player, TournamentEntrant entrant, int rank, TournamentTimers? timers)
    {
        var info = player.tournament;
        // The last round has a prize for every place, even if the configuration no longer has the tournament. After earlier rounds, players
        // only go on if the configuration still has it.
        info.isQualified = info.playCount > 0
            && (round == TournamentTimers.WeekendRound || timers is not null && rank <= TournamentUsers.Best);
        if (round == TournamentTimers.WeekendRound)
        {
            info.rank = rank;
            player.ApplyDue(context.Game, context.Now);
            return;
        }
        player.tournament_field = "";
        if (info.isQualified)
        {
            (info.index, info.playCount) = (TournamentTimers.GetNext(round), 0);
            Enter(context, player, timers!, info.index, entrant);
        }
        else if (round < TournamentTimers.QualifyingDays)
        {
            info.disqualifiedDays.Add(round);
        }
    }

    /// <summary>Returns the matches that a bot has played by now. The earlier it comes in the list of bots, the stronger it is.</summary>
    IEnumerable<(bool HasWon, int Score)> Play(RequestContext context, Rival rival, int place, long now)
    {
        const int MostNumbers = 1000;
        const int Weakest = 14;
        const int Spread = 18;
        var entry = context.Game.tournamentStreak?.tournamentModel.FindClass(league);
        int[] rounds = round < TournamentTimers.OpeningRound
            ? [round]
            : [0, .. Enumerable.Range(TournamentTimers.OpeningRound, round - TournamentTimers.OpeningRound + 1)];
        var strength = 1 - (double)place / Size;
        foreach (var played in rounds)
        {
            // Bots with too few wins wouldn't have got through the earlier rounds.
            var worst = played < round ? 0.5 : round < TournamentTimers.OpeningRound ? 0.25 : 0.4;
            var chance = worst + (0.8 - worst) * strength;
            var most = entry?.GetMatches(played) ?? 0;
            var first = played * MostNumbers;
            var all = most - (int)(most / 2.0 * rival.GetLuck(first));
            var until = played < round ? all : rival.GetPoints(all, 1, At(begin), At(end), At(now));
            for (var match = 1; match <= until; match++)
            {
                var hasWon = rival.GetLuck(first + 2 * match) < chance;
                yield return (hasWon, Weakest + (hasWon ? 4 : 0) + (int)(Spread * rival.GetLuck(first + 2 * match + 1)));
            }
        }

        static DateTimeOffset At(long seconds) => DateTimeOffset.FromUnixTimeSeconds(seconds);
    }
}

/// <summary>A player in a group, with all results since they joined the tournament.</summary>
sealed record TournamentEntrant
{
    public required string id { get; init; }
    public int won { get; set; }
    public int lost { get; set; }

    /// <summary>The player's points in each match.</summary>
    public List<int> scores { get; init; } = [];
}

/// <summary>The place and results of a player or bot in the group.</summary>
/// <param name="UserId">The id by which games know the player or bot.</param>
readonly record struct TournamentRow(string Id, string UserId, string Name, int Won, int Lost, int Rank = 0);
