namespace Rimvale.Server;

/// <summary>The tournament: joining it, its matches, rankings and prizes.</summary>
static class Tournaments
{
    /// <summary>
    /// The tolerance for differences between the game's clock and the server's, and for the time that a request takes, in seconds.
    /// </summary>
    const long Grace = 2;

    /// <summary>The key of the tournament's prizes in <see cref="Player.prize_lists"/>.</summary>
    const string Cup = "cup";

    [GameStateQuery]
    static TournamentInfo GetInfo(RequestContext context, Player player)
    {
        FindField(context, player);
        return player.tournament;
    }

    [GameStateQuery]
    static UpdateResult Join(RequestContext context, Player player, JoinTournamentRequest request)
    {
        if (context.Game.tournamentStreak is not { } tournament) return UpdateResult.Refused;
        // First end the previous tournament for the player: its ranking may be undecided, and its prize unclaimed.
        TournamentField.CatchUp(context, player.id);
        player.ApplyDue(context.Game, context.Now);
        var now = context.Now.ToUnixTimeSeconds();
        if (!new TournamentTimers(tournament, now).IsQualifying) now -= Grace;
        var timers = new TournamentTimers(tournament, now);
        var (info, league) = (player.tournament, player.specialStats.leagueId);
        if ((request.tournament, request.round) != (timers.Start, timers.CurrentRound) || !info.CanJoin(timers))
            return UpdateResult.Refused;
        if (info.startTime == timers.Start) league = info.leagueID;
        if (!tournament.tournamentModel.IsOpenTo(league)
            || tournament.tournamentModel.FindClass(league)!.tournamentEntryAmount != request.fee
            || player.profile.scores.coins < request.fee) return UpdateResult.Refused;

        player.profile.scores.coins -= request.fee;
        info.Join(timers.Start, request.round, league);
        player.prize_lists[Cup] = ListPrizes(FindClass(context, player)!);
        TournamentField.Enter(context, player, timers, request.round);
        return new();
    }

    [GameStateQuery]
    static UpdateResult Claim(RequestContext context, Player player, ClaimTournamentPrizeRequest request)
    {
        var info = player.tournament;
        if (info is not { isQualified: true, rank: > 0 } || info.startTime != request.tournament) return UpdateResult.Refused;
        // The player either has the prize already or is owed it.
        if (info.rewardClaimed || FindPrize(context.Game, player) is not { } prize) return new Granted("");
        info.rewardClaimed = true;
        return Rewards.Grant(player, player.Unpack(context.Game, prize.reward));
    }

    [RestCall]
    static TournamentLeaderBoardModel GetPlaces(RequestContext context, Player player, TournamentPlacesRequest request)
    {
        var (page, limit) = (request.page, request.limit);
        if (page < 1 || limit is < 1 or > TournamentUsers.Places)
            throw new RequestException($"There is no page {page} with {limit} players.");
        var points = context.Game.tournamentStreak?.tournamentModel.tournamentLoosePoints ?? 0;
        var rows = FindShown(context, player)?.GetRows(context, context.Now.ToUnixTimeSeconds()).ToList() ?? [];
        var users = rows.Select(row =>
            new TournamentUser(row.Rank, row.UserId, row.Name, points * (row.Won - row.Lost), row.Won, row.Lost));
        return new(new([.. users.Skip((page - 1) * limit).Take(limit)], rows.Find(row => row.Id == player.id).Rank));
    }

    [RestCall(Access = Access.Players)]
    static ScoreCardModel GetScores(RequestContext context, Caller caller, MatchScoresRequest request)
    {
        var id = context.Players.Public.Find(request.username)?.id ?? request.username;
        return FindShown(context, context.Players.Get(caller.Id!))?.FindScores(context, id) is { } scores
            ? new(scores)
            : throw new RequestException($"\"{request.username}\" isn't in this tournament.", StatusCodes.Status404NotFound);
    }

    /// <summary>Returns the class in which the player competes, or null if there is none.</summary>
    public static TournamentData? FindClass(RequestContext context, Player player) => FindClass(context.Game, player);

    /// <summary>Finds the prize of the last round. The player can claim it as long as the final ranking is shown.</summary>
    public static IEnumerable<Ending> FindEndings(Player player, RG_VDDataHolder game, DateTimeOffset now)
    {
        if (player.tournament is not { isQualified: true, rank: > 0, rewardClaimed: false } info
            || FindPrize(game, player) is not { } prize) yield break;
        // If the tournament has begun again since, or the configuration has new dates for it, the old ranking isn't shown any more.
        var end = game.tournamentStreak is { } known && new TournamentTimers(known, now.ToUnixTimeSeconds()) is var timers
            && timers.Start == info.startTime ? timers.End + known.tournamentModel.leaderboarddisplaytime : 0;
        yield return new(end, () =>
        {
            info.rewardClaimed = true;
            return [prize];
        });
    }

    /// <summary>
    /// Whether the player can still begin a match in their round of the tournament: the round must be open, and the player must have
    /// matches left.
    /// </summary>
    public static bool MayPlay(RequestContext context, Player player)
    {
        var now = context.Now.ToUnixTimeSeconds();
        return context.SharedRecords.Find<TournamentField>(player.tournament_field) is { } field && field.begin - Grace < now
            && now < field.end + Matches.LongestSearch
            && player.tournament.playCount < FindClass(context, player)?.GetMatches(field.round);
    }

    /// <summary>
    /// Counts a finished match for the player's round of the tournament. The match doesn't count if the round's results were decided before
    /// the match ended.
    /// </summary>
    public static void RecordMatch(RequestContext context, Player player, OpenMatch match, bool hasWon, int score)
    {
        if (FindEntrant(context, player, match) is not { } entrant) return;
        // The loss already counts, but only the player's game knows their points.
        if (match.is_ranked) entrant.scores.RemoveAt(entrant.scores.Count - 1);
        else if (hasWon) entrant.won++;
        else entrant.lost++;
        entrant.scores.Add(score);
    }

    /// <summary>
    /// Counts a match as lost in the ranking if the match rooms have decided that, without waiting for the report of the player's game.
    /// Everything else that the match changes still waits for it.
    /// </summary>
    public static void RankLoss(RequestContext context, LiveEnd end)
    {
        foreach (var (account, outcome) in end.Players)
        {
            if (outcome != LiveOutcome.Lost || context.Players.Find(account) is not { } player
                || player.match is not { kind: RGGameType.Tournament_Streak, is_bot: false, is_ranked: false } match || !end.IsOf(match.id)
                || FindEntrant(context, player, match) is null) continue;
            RecordMatch(context, player, match, hasWon: false, score: 0);
            player.match = match with { is_ranked = true };
        }
    }

    /// <summary>Lets the player repeat a match that was neither won nor lost.</summary>
    public static void UncountMatch(RequestContext context, Player player, OpenMatch match)
    {
        if (FindEntrant(context, player, match) is not { } entrant) return;
        player.tournament.playCount--;
        if (!match.is_ranked) return;
        entrant.lost--;
        entrant.scores.RemoveAt(entrant.scores.Count - 1);
    }

    /// <summary>
    /// Returns the prize for the player's rank. If an older server saved no list of prizes, uses that of the configuration.
    /// </summary>
    static OwedPrize? FindPrize(RG_VDDataHolder game, Player player)
    {
        var rank = player.tournament.rank;
        var list = player.prize_lists.GetValueOrDefault(Cup) ?? (FindClass(game, player) is { } entry ? ListPrizes(entry) : null);
        return list is null ? null : list.prizes[Math.Min(rank, list.prizes.Count) - 1] with { number = rank };
    }

    /// <summary>Returns the prizes of the first places, followed by the one for all other places.</summary>
    static PrizeList ListPrizes(TournamentData entry) => new(entry.rankwise_rawardList.ConvertAll(static box =>
        new OwedPrize(OwedFor.Cup, $"{Codes.Qualify(VDConstants.REWARDBOX_TYPES, box)}-1", 0, "")));

    static TournamentData? FindClass(RG_VDDataHolder game, Player player) =>
        game.tournamentStreak?.tournamentModel.FindClass(player.tournament.leagueID);

    /// <summary>
    /// Returns the player's results in their group, or null if the match began before the group's round or the final ranking is decided.
    /// </summary>
    /// <remarks>
    /// If a match has already been ranked but the player has no results, it was ranked in an earlier round. That can only happen if the
    /// configuration leaves no pause between rounds.
    /// </remarks>
    static TournamentEntrant? FindEntrant(RequestContext context, Player player, OpenMatch match) =>
        context.SharedRecords.Find<TournamentField>(player.tournament_field) is { isOver: false } field && match.heard > field.begin - Grace
            ? field.entrants.Find(entrant => entrant.id == player.id && (!match.is_ranked || entrant.scores.Count > 0))
            : null;

    /// <summary>
    /// Returns the group whose ranking the player sees: their own, if they are in the tournament. Otherwise it is any group of their class
    /// once nobody can join any more, and null before.
    /// </summary>
    static TournamentField? FindShown(RequestContext context, Player player)
    {
        if (FindField(context, player) is { } own) return own;
        var now = context.Now.ToUnixTimeSeconds();
        if (context.Game.tournamentStreak is not { } tournament || new TournamentTimers(tournament, now) is not { IsClosed: true } timers)
            return null;
        var league = player.tournament.startTime == timers.Start ? player.tournament.leagueID : player.specialStats.leagueId;
        if (tournament.tournamentModel.FindClass(league) is null) return null;
        var field = TournamentField.FindShown(context, league, timers);
        return field.due > now
            ? field
            : throw new OverdueException(late => late.SharedRecords.Find<TournamentField>(field.key)?.ApplyDue(late));
    }

    /// <summary>Returns the player's group, or null if they aren't in one.</summary>
    /// <exception cref="OverdueException">The group's results are due, and must be decided first.</exception>
    static TournamentField? FindField(RequestContext context, Player player)
    {
        var field = context.SharedRecords.Find<TournamentField>(player.tournament_field);
        return field is null || field.due > context.Now.ToUnixTimeSeconds() ? field
            : throw new OverdueException(late => TournamentField.CatchUp(late, player.id));
    }
}
