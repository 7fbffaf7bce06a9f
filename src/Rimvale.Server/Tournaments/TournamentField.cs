using System.Globalization;

namespace Rimvale.Server;

/// <summary>
/// A hundred of a class who play a round of the tournament against each other: some players, and in the places that are left simulated ones. The better
/// half goes on. What they have won in earlier rounds counts as well.
/// </summary>
sealed record TournamentField : SharedRecord
{
    const int Size = TournamentUsers.Places;

    /// <summary>When the tournament began.</summary>
    public required long tournament { get; init; }

    /// <summary>One of the leagues whose players meet.</summary>
    public required string league { get; init; }

    public required int round { get; init; }

    public required long begin { get; init; }

    public required long end { get; init; }

    /// <summary>Whom the simulated ones are made of.</summary>
    public required int seed { get; init; }

    /// <summary>Whether the last places are known. They can be seen for some days.</summary>
    public bool isOver { get; set; }

    public List<TournamentEntrant> entrants { get; init; } = [];

    /// <summary>Lets a player into a round.</summary>
    /// <param name="before">What they did in the rounds before, if they were there.</param>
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

    /// <summary>Finds a hundred to look at for who isn't in the tournament. Where no player has come so far, simulated ones are among themselves.</summary>
    /// <param name="league">Theirs.</param>
    public static TournamentField FindShown(RequestContext context, string league, TournamentTimers timers)
    {
        var keys = GetKeys(context, league, timers, timers.ShownRound);
        // That one isn't kept, so it must have the same ones whenever somebody looks.
        return context.SharedRecords.FindLast<TournamentField>(keys)
            ?? Make(keys, league, timers, timers.ShownRound, keys.Aggregate(0, static (seed, letter) => seed * 31 + letter));
    }

    /// <summary>Lets happen what is late for a player. There may be several rounds.</summary>
    public static void CatchUp(RequestContext context, string id)
    {
        while (context.Players.Find(id) is { } player && context.SharedRecords.Find<TournamentField>(player.tournament_field) is { } field
            && field.due <= context.Now.ToUnixTimeSeconds()) field.ApplyDue(context);
    }

    /// <summary>Ends the round: some go on, the others have lost. After the last one, everybody who played has won something.</summary>
    public override void ApplyDue(RequestContext context)
    {
        if (context.Now.ToUnixTimeSeconds() < due) return;
        var timers = context.Game.tournamentStreak is { } known ? new TournamentTimers(known, end) : null;
        // Another configuration may have other tournaments.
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

    /// <summary>Everybody from the first place to the last. Who has as many points as others comes first as a player.</summary>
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

    /// <summary>What somebody scored in each match; nothing for who isn't here.</summary>
    public List<int>? FindScores(RequestContext context, string id)
    {
        if (entrants.Find(entrant => entrant.id == id) is { } known) return known.scores;
        var (rival, place) = Rival.Generate(context.Game, seed, Size).Select(static (rival, place) => (rival, place))
            .FirstOrDefault(other => other.rival.Id == id);
        return rival is null ? null : [.. Play(context, rival, place, context.Now.ToUnixTimeSeconds()).Select(static match => match.Score)];
    }

    /// <summary>What the keys of all begin with who play a round in the class of a league.</summary>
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
        // The last round pays for each place, whatever comes after it. The earlier ones lead on only while the tournament keeps its dates.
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

    /// <summary>The matches that a simulated player has behind them. The first of them are the better ones.</summary>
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
            // Only who was good has come so far.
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

/// <summary>A player who competes in a tournament, with all that they did there since they joined.</summary>
sealed record TournamentEntrant
{
    public required string id { get; init; }
    public int won { get; set; }
    public int lost { get; set; }

    /// <summary>Their points in each match.</summary>
    public List<int> scores { get; init; } = [];
}

/// <summary>Somebody's place among a hundred.</summary>
/// <param name="UserId">By which games know them.</param>
readonly record struct TournamentRow(string Id, string UserId, string Name, int Won, int Lost, int Rank = 0);
