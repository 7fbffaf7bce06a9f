using System.Globalization;

namespace Rimvale.Server;

/// <summary>The beginning and end of matches. Coins only change at the end.</summary>
static class Matches
{
    const int MaxCards = 6;

    /// <summary>The maximum length of a match's id: a GUID, followed by a number for further matches in the same room.</summary>
    const int MaxIdLength = Caller.GuidLength + 5;

    /// <summary>The number of last matches whose scores are averaged to measure the player's strength.</summary>
    const int RecentMatches = 5;

    /// <summary>The maximum number of unclaimed losses saved per player. Each allows one opponent to claim the win.</summary>
    const int MaxLosses = 10;

    /// <summary>
    /// How long after the end of an event or a tournament round its last match can still begin, in seconds. The player may have been
    /// searching for an opponent when it ended.
    /// </summary>
    public const long LongestSearch = 120;

    /// <summary>
    /// The minimum time between two early wins because an opponent left, in seconds. Finding the next opponent and the countdown take about
    /// as long.
    /// </summary>
    const long BetweenLeavers = 10;

    [GameStateQuery]
    static UpdateResult Validate(RequestContext context, Caller caller, Player player, GameValidationRequest request) =>
        MayBegin(context, caller, player, new(
            "", Code(request.entity_id), (RGGameType)request.game_type, Code(request.ball), request.cards, "", request.is_free_entry,
            fee: request.fee))
            ? new()
            : UpdateResult.Refused;

    [GameStateQuery]
    static UpdateResult Begin(RequestContext context, Caller caller, Player player, GameStartRequest request)
    {
        if (request.room_service_id.Length > MaxIdLength
            || Array.Exists([request.opponent_id, request.cards], static text => text.Length > Caller.GuidLength))
            throw new RequestException("An id or the list of cards is too long.");
        // The player began the open match in another window or on another machine, or their game couldn't report its end.
        if (player.match is not null) EndInAbsence(player, () => End(context, caller, player, hasWon: false), MissedEnd.Lost);

        var ball = request.ball is { } number ? Code(number) : VDConstants.DEFAULT_BALL;
        var id = string.IsNullOrWhiteSpace(request.room_service_id) ? Guid.NewGuid().ToString() : request.room_service_id;
        var match = new OpenMatch(
            id, Code(request.entity_id), (RGGameType)request.game_type, ball, request.cards, request.opponent_id, request.is_free_entry,
            caller.Time, context.Now.ToUnixTimeSeconds(), request.is_bot, opponent_name: PlayerName.Filter(request.opponent_name),
            opponent_face: request.opponent_face.Length <= Caller.GuidLength ? request.opponent_face : "", fee: request.fee);
        if (!MayBegin(context, caller, player, match)) return UpdateResult.Refused;

        if (ball != VDConstants.DEFAULT_BALL) player.balls.Find(owned => owned.ball_id == ball)!.balls_count--;
        if (match.is_free_entry) player.specialStats.has_unused_video = false;
        player.profile.stats.selected_ball_id = ball;
        if (match.kind == RGGameType.Tournament_Streak) player.tournament.playCount++;
        (player.match, player.match_box) = (match, null);
        // On a slow connection, the player may have left the match before the server learns of its beginning.
        if (FindEnd(context, player, match) is { } end) Tournaments.RankLoss(context, end);
        return new MatchBegun(id);
    }

    [GameStateQuery]
    static UpdateResult End(RequestContext context, Caller caller, Player player, GameResultRequest request)
    {
        Check(request);
        // The player may have begun another match since, in another window or on another machine, and so lost this one.
        if (player.match is not { } match || match.id != request.match_id) return UpdateResult.Refused;
        // A refused match stays open. After the refusal, the game has to reload, and then ends the match with GiveUp.
        if (FindEnd(context, player, match) is { } end && WasWonTooSoon(context, caller, player, match, end)) return UpdateResult.Refused;
        if (!IsBelieved(context, caller, player, match, request)) return UpdateResult.Refused;

        var box = End(context, caller, player, request.match_result == GameResultRequest.Won, request.total_booster_cards_used,
            request.total_game_points);
        player.profile.stats.Add(request);
        var stats = player.specialStats;
        if (request is { total_game_points: > 0, match_time: > 0 })
        {
            player.recent_scores =
                [.. player.recent_scores.Append((float)request.total_game_points / request.match_time).TakeLast(RecentMatches)];
            stats.avgBallPerSec = player.recent_scores.Average();
        }
        return new MatchEnded(stats.avgBallPerSec, stats.main_win_streak_progress, stats.main_win_streak_start_time, stats.is_cf_ws,
            box is null ? "{}" : Answer.JsonText(MatchRewards.Of(box)));
    }

    [GameStateQuery]
    static UpdateResult GiveUp(RequestContext context, Caller caller, Player player, PendingGameResultRequest request)
    {
        if (player.match is not { } match || match.id != request.match_id)
        {
            // The match has already ended, but the game doesn't know that, or the server refused its result. When the game starts, it
            // counts the match for quests, perhaps for the second time. Count it again here as well, because the server's count limits the
            // progress of quests.
            if (player.last_match == request.match_id) player.deeds.Add(QuestEventType.COMPLETE_GAMES);
            player.last_match = "";
            return new();
        }
        // This can't wait for the commit, because the room decides how the match ends. It is right even if the update fails: the player has
        // left the match, as if their game had left the room. When the game sends the update again, the room's decision is the same.
        if (!match.is_bot && FindEnd(context, player, match) is null) context.Outcomes.GiveUp?.Invoke(player.id);
        var missed = Decide();
        EndInAbsence(player, () =>
        {
            if (missed == MissedEnd.Void) CallOff(context, player);
            else End(context, caller, player, hasWon: missed == MissedEnd.Won);
        }, missed);
        return new();

        MissedEnd Decide()
        {
            if (match.is_lost) return MissedEnd.Lost;
            // If the match rooms don't know how the match ended, the player loses. But a restart of the server may have interrupted the
            // match. In that case, it is void, unless the game reports a loss.
            if (FindEnd(context, player, match) is not { } end)
                return IsForgotten(context, match) && !request.is_lost && !match.is_ranked ? MissedEnd.Void : MissedEnd.Lost;
            if (WasWonTooSoon(context, caller, player, match, end)) return MissedEnd.Void;
            // After a restart of the server, the rooms may decide the match again, and differently if the opponent has left since.
            if (match.is_ranked) return MissedEnd.Lost;
            return end.For(player.id) switch
            {
                LiveOutcome.Lost => MissedEnd.Lost,
                LiveOutcome.Void => MissedEnd.Void,
                // The win counts if enough time has passed since the player's last wins, and if the match was long enough or the opponent
                // has lost it by leaving. Otherwise, the match is void.
                _ =>
                    player.HasTimeForWin(context.Now.ToUnixTimeSeconds())
                    && (MayHaveWon() || TryClaimForfeitWin(context, player, match, end)) ? MissedEnd.Won : MissedEnd.Void,
            };
        }

        bool MayHaveWon()
        {
            var now = context.Now.ToUnixTimeSeconds();
            return FindLength(context, player, match) is not { } seconds
                || MatchLimits.MayBeWon(match.GetLength(caller.Time, player.GetFreeSince(now), now), seconds,
                    context.Game.IsTugOfWarMode());
        }
    }

    /// <summary>Removes a match from the missed ones, because the player has been told about it or saw its end.</summary>
    [GameStateQuery]
    static UpdateResult See(Player player, SeeMissedMatchRequest request)
    {
        player.missed.matches = [.. player.missed.matches.Where(match => match.match_id != request.match_id)];
        return new();
    }

    /// <summary>Ends a match without the player, and saves the outcome to tell them later.</summary>
    static void EndInAbsence(Player player, Action end, MissedEnd how)
    {
        var (match, scores) = (player.match!, player.profile.scores);
        var (coins, trophies) = (scores.coins, scores.trophies);
        end();
        // Older games don't send the opponent's name and never show missed matches. Don't save any for them, or their players would be told
        // about old matches after an update.
        if (match.opponent_name is "") return;
        player.missed.Add(new(match.id, match.opponent_name, match.opponent_face, how, scores.coins - coins, scores.trophies - trophies));
    }

    /// <summary>
    /// Ends a match that is neither won nor lost. The player gets their ball back, and can repeat the match if it belongs to the
    /// tournament.
    /// </summary>
    static void CallOff(RequestContext context, Player player)
    {
        if (player.match!.kind == RGGameType.Tournament_Streak) Tournaments.UncountMatch(context, player, player.match);
        if (player.balls.Find(owned => owned.ball_id == player.match!.ball) is { } ball && ball.ball_id != VDConstants.DEFAULT_BALL)
            ball.balls_count++;
        // The match was played, so it counts for quests that only ask for played matches.
        player.deeds.Add(QuestEventType.COMPLETE_GAMES);
        (player.last_match, player.match) = (player.match!.id, null);
    }

    /// <summary>
    /// Whether the match was against another player, and the server has been restarted since. The server's rooms may then have forgotten
    /// how the match ended.
    /// </summary>
    static bool IsForgotten(RequestContext context, OpenMatch match) => !match.is_bot && context.Outcomes.MayHaveForgotten(match.heard);

    static LiveEnd? FindEnd(RequestContext context, Player player, OpenMatch match) =>
        match.is_bot ? null : context.Outcomes.Find(player.id, match.id);

    /// <summary>
    /// Whether the match was played to its end faster than anybody can win it. One of the games was tampered with then, and nobody can say
    /// which one, so the match counts for neither player.
    /// </summary>
    static bool WasWonTooSoon(RequestContext context, Caller caller, Player player, OpenMatch match, LiveEnd end)
    {
        if (!end.IsPlayed || FindLength(context, player, match) is not { } seconds) return false;
        var ended = end.Time.ToUnixTimeSeconds();
        return !MatchLimits.MayBeWon(match.GetLength(caller.Time, player.GetFreeSince(ended), ended), seconds,
            context.Game.IsTugOfWarMode());
    }

    /// <summary>
    /// Lets the player win because the opponent left, and returns whether that is possible. The opponent's game must have reported that it
    /// began the same match. Each match can be claimed only once.
    /// </summary>
    static bool TryClaimForfeitWin(RequestContext context, Player player, OpenMatch match, LiveEnd end)
    {
        var now = context.Now.ToUnixTimeSeconds();
        if (Math.Abs(now - player.left_alone) < BetweenLeavers || end.FindOpponent(player.id) is not { } opponent
            || context.Players.Find(opponent) is not { } other)
            return false;
        var loss = LostMatch.Of(match);
        if (other.match is { is_bot: false, is_lost: false } open && LostMatch.Of(open) == loss) other.match = open with { is_lost = true };
        else if (!other.lost_matches.Remove(loss)) return false;
        player.left_alone = now;
        return true;
    }

    /// <returns>The box that the player won, or null.</returns>
    static BoxesSessionInfo? End(RequestContext context, Caller caller, Player player, bool hasWon, int cardsUsed = 0, int points = 0)
    {
        var open = player.match!;
        (player.match, player.last_match) = (null, open.id);
        if (FindEnd(context, player, open) is { IsPlayed: true } end)
        {
            player.has_finished_live_match = true;
            context.Players.File.AfterCommit.Add(() =>
            {
                if (end.Counted.Add(player.id)) context.Matchmaker.MarkMatchFinished(player.id);
            });
        }
        var now = context.Now.ToUnixTimeSeconds();
        var free = player.GetFreeSince(now);
        player.played_until = Math.Max(free, Math.Min(caller.Time, now));
        player.deeds.Add(QuestEventType.COMPLETE_GAMES);
        if (hasWon)
        {
            player.UseTimeForWin(now);
            player.deeds.Add(QuestEventType.WIN_GAME);
        }
        player.deeds.Add(QuestEventType.SCORE_POINT,
            MatchLimits.GetMostBalls(open.GetLength(caller.Time, free, now), FindLength(context, player, open) ?? 0));
        if (!open.is_bot && !open.is_lost && !hasWon)
            player.lost_matches = [.. player.lost_matches.TakeLast(MaxLosses - 1), LostMatch.Of(open)];
        if (open.kind == RGGameType.FriendVsFriend) Friends.RecordMatch(context, player, open.opponent, hasWon);
        if (open.kind == RGGameType.SpecialEvent_PVP_Streak) SpecialEvents.RecordMatch(context, player, hasWon);
        // The configuration may no longer have the match's court.
        if (FindCourt(context, player, open) is not { } court) return null;
        var match = new DecidedMatch(open.kind, court, open.is_free_entry, hasWon, cardsUsed);
        player.ApplyDue(context.Game, context.Now);
        var endedStreak = match.CountsForStreak ? WinStreaks.FindEnded(player, caller) : null;
        var (coins, trophies) = match.RecordResult(
            context.Game, player.profile.stats, endedStreak?.streak ?? player.specialStats, player.FindRoom(court.ID));
        if (endedStreak is not null) WinStreaks.Close(context.Game, player, endedStreak);
        if (!hasWon) coins = Math.Min(coins, open.fee ?? coins);
        player.profile.scores.Change(coins, 0, trophies, isDeduction: !hasWon);
        if (hasWon)
        {
            player.OpenRooms(context.Game);
            player.deeds.Add(QuestEventType.WIN_CURRENCY, coins);
            player.deeds.Add(QuestEventType.GET_CROWNS, trophies);
        }
        if (open.kind == RGGameType.Tournament_Streak) Tournaments.RecordMatch(context, player, open, hasWon, points);
        if (open.kind is RGGameType.Regular or RGGameType.Tournament_Streak)
        {
            LeagueGroup.EnsureGroup(context, player.id);
            // League points are the trophies for a win on this court. The player gets them even if the match brought no trophies, because
            // the court has given its maximum or the match was in the tournament. A loss costs no points.
            if (hasWon) player.league_points += context.Game.itemListInfo.Find(own => own.ID == court.ID)!.rewards[0].WinTrophys;
        }

        var box = match.DropBox(context.Game, player.specialStats.cycles, player.regularBoxes);
        if (box is not null) player.Fill(box, context.Game, court.ID);
        player.match_box = box?.slot_number == BoxesSessionInfo.NoSlot ? box : null;
        return box;
    }

    /// <summary>
    /// Whether the reported result is possible: there must have been time for the match and for everything that the player did in it, and a
    /// win against another player must agree with what the rooms saw. A game whose win is refused must reload, so honest results have to
    /// stay far away from the limits in <see cref="MatchLimits"/>.
    /// </summary>
    static bool IsBelieved(RequestContext context, Caller caller, Player player, OpenMatch match, GameResultRequest result)
    {
        var now = context.Now.ToUnixTimeSeconds();
        var free = player.GetFreeSince(now);
        var end = FindEnd(context, player, match);
        var isWon = result.match_result == GameResultRequest.Won;
        if (isWon && (match.is_lost || match.is_ranked || end?.For(player.id) is LiveOutcome.Lost or LiveOutcome.Void
            || !player.HasTimeForWin(now)))
            return false;
        // The rooms know the end of a match before any game reports it, so this match is still being played.
        if (isWon && end is null && !match.is_bot && context.Outcomes.KnowsAllSince(match.heard)) return false;
        if (FindLength(context, player, match) is not { } seconds) return true;
        var length = match.GetLength(caller.Time, free, now);
        if (isWon && end is null && !IsForgotten(context, match) && !MatchLimits.HasLead(result, length, seconds)) return false;
        if (Allow(hasOpponentLeft: false)) return true;
        if (end?.For(player.id) is not (LiveOutcome.Won or LiveOutcome.WonEarly) || !Allow(hasOpponentLeft: true)) return false;
        // The opponent's game may not have reported the beginning of the match yet. Until it does, the player's game has to retry. If it
        // never does, the win is accepted once the match could have been won without the opponent leaving.
        return TryClaimForfeitWin(context, player, match, end) ? true
            : throw new RequestException("The opponent hasn't lost this match yet. Try again later.", StatusCodes.Status429TooManyRequests);

        bool Allow(bool hasOpponentLeft) =>
            MatchLimits.IsPlausible(result, length, seconds, context.Game.IsTugOfWarMode(), hasOpponentLeft);
    }

    /// <summary>
    /// Returns the playing time of a match in match seconds, or null if it is unknown. Events and tournaments have their own. Matches
    /// against friends can last longer than this returns: their time isn't that of the court.
    /// </summary>
    static int? FindLength(RequestContext context, Player player, OpenMatch match) => match.kind switch
    {
        RGGameType.SpecialEvent_PVP_Streak => (int?)SpecialEvents.FindJoined(context.Game, player)?.duration,
        RGGameType.Tournament_Streak => (int?)context.Game.tournamentStreak?.duration,
        _ => context.Game.itemListInfo.Find(court => court.ID == match.room_id)?.gametimer,
    };

    static bool MayBegin(RequestContext context, Caller caller, Player player, OpenMatch match)
    {
        // When a game starts, it opens courts by itself and doesn't report it. Do the same here.
        player.OpenRooms(context.Game);
        var cards = match.cards.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        var isInEvent = match.kind == RGGameType.SpecialEvent_PVP_Streak && SpecialEvents.MayPlay(context, caller, player);
        return (isInEvent || match.kind is RGGameType.Regular or RGGameType.FriendVsFriend
            || (match.kind == RGGameType.Tournament_Streak && Tournaments.MayPlay(context, player)))
            // Events can take place on courts that the player hasn't reached yet.
            && (isInEvent || player.FindRoom(match.room_id) is not null)
            && FindCourt(context, player, match) is { } court
            // A video only pays for ordinary matches on the first court.
            && (match.is_free_entry
                ? match.kind == RGGameType.Regular && court.ID == VDConstants.FIRST_ROOM && player.specialStats.has_unused_video
                : player.profile.scores.coins >= court.Cost[0].Coins)
            // Refuse the match if the player saw a lower fee, because the configuration has changed since the game started.
            && !(match.fee < court.Cost[0].Coins)
            && (match.ball == VDConstants.DEFAULT_BALL || player.balls.Exists(ball => ball.ball_id == match.ball && ball.balls_count > 0))
            && cards.Length <= MaxCards
            && player.OwnsCards([.. cards.Select(static number => $"o{number}")]);
    }

    /// <summary>Returns the court of a match, with the costs and rewards that apply to this kind of match.</summary>
    static WagerGateWayInfo? FindCourt(RequestContext context, Player player, OpenMatch match) =>
        context.Game.itemListInfo.Find(court => court.ID == match.room_id) is not { } court ? null
        : match.kind == RGGameType.SpecialEvent_PVP_Streak ? RGStreak.MakeCourt(court)
        : match.kind == RGGameType.Tournament_Streak ? Tournaments.FindClass(context, player)?.MakeCourt(court)
        : court;

    static void Check(GameResultRequest request)
    {
        (int Made, int Thrown)[] shots =
        [
            (request.pt1_success_goals, request.pt1_total_goals),
            (request.pt2_success_goals, request.pt2_total_goals),
            (request.pt3_success_goals, request.pt3_total_goals),
        ];
        if (request.match_result is not (GameResultRequest.Won or GameResultRequest.Lost)
            || Math.Min(request.total_game_points, request.total_booster_cards_used) < 0
            || shots.Any(static shot => shot.Made < 0 || shot.Made > shot.Thrown))
            throw new RequestException("The match's result isn't valid.");
    }

    static string Code(int number) => string.Create(CultureInfo.InvariantCulture, $"o{number}");
}
