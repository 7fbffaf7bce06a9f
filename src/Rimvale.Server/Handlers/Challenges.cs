using System.Globalization;

namespace Rimvale.Server;

/// <summary>Challenges that players play alone: their entries, points and prizes.</summary>
static class Challenges
{
    /// <summary>
    /// Finds the runs of challenges that the player has entered. A run's points can still be spent for a while after its end.
    /// </summary>
    public static IEnumerable<Ending> FindEndings(Player player, RG_VDDataHolder game, DateTimeOffset now)
    {
        foreach (var record in player.profile.challenges)
        {
            var run = FindRun(game, record.unique_id)?.Run;
            if (run is not null) (record.start_time, record.end_time) = (run.start_time, run.end_time);
            var prizes = FindPrizes(game, player, record);
            // A run without an end is over when the configuration no longer has it.
            var end = record.end_time > 0 ? record.end_time + ChallengeRuns.Grace : run is null ? 0 : long.MaxValue;
            yield return new(end, () => Close(player, record, prizes));
        }
    }

    /// <summary>Begins a match of a challenge. It costs a ticket, free tickets first, or a video.</summary>
    public static UpdateResult Enter(RequestContext context, Player player, EventEntryRequest request)
    {
        var now = context.Now.ToUnixTimeSeconds();
        if (FindRun(context.Game, request.unique_id) is not { Challenge: var challenge, Run: var run }
            || !SpecialEvents.CanEnter(context, run.start_time, run.end_time > 0 ? run.end_time : now)
            || !HasCourt(context.Game, player, challenge)) return UpdateResult.Refused;

        var record = player.profile.challenges.Find(record => record.unique_id == run.unique_id);
        if (record is null) player.profile.challenges.Add(record = ChallengeSessionInfo.Begin(challenge, run));
        var stats = player.specialStats;
        // The last match was paid for and has no result. Most likely, the game was closed before it got the answer.
        if (record.match_begun > 0)
        {
            record.match_begun = now;
            return new EventEntered(run.unique_id, 0);
        }
        if (request.is_free_entry is true)
        {
            if (!stats.has_unused_video) return UpdateResult.Refused;
            stats.has_unused_video = false;
        }
        else if (record.free_tickets > 0) record.free_tickets--;
        else if (stats.challenge_tickets > 0) stats.challenge_tickets--;
        else return UpdateResult.Refused;
        record.match_begun = now;
        player.ApplyDue(context.Game, context.Now);
        return new EventEntered(run.unique_id, 0);
    }

    [GameStateQuery]
    static UpdateResult End(RequestContext context, Player player, ChallengeEndRequest request)
    {
        if (request.points < 0) throw new RequestException("The points of a match can't be negative.");
        if (player.profile.challenges.Find(record => record.unique_id == request.unique_id) is not { } record) return new ChallengeEnded(0);
        // If the result was reported before, it brings no more points.
        if (record.match_begun is 0) return new ChallengeEnded(record.points);
        var now = context.Now.ToUnixTimeSeconds();
        var most = GetMostPoints(context.Game, player, record, now - record.match_begun);
        if (request.points > most || !player.HasTimeForWin(now)) return UpdateResult.Refused;
        player.UseTimeForWin(now);
        record.match_begun = 0;
        record.points += request.points;
        // If it is too late for the player to spend the run's points, this turns them into prizes.
        player.ApplyDue(context.Game, context.Now);
        return new ChallengeEnded(record.points);
    }

    [GameStateQuery]
    static UpdateResult Claim(RequestContext context, Player player, ChallengePrizeRequest request)
    {
        // The run ended a moment ago, and its prizes are among those that the player is owed.
        if (player.profile.challenges.Find(record => record.unique_id == request.unique_id) is not { } record) return new Granted("");
        var list = FindPrizes(context.Game, player, record);
        var rules = MakeRules(list);
        if (!int.TryParse(request.reward_index, NumberStyles.None, CultureInfo.InvariantCulture, out var place)
            || place >= list.prizes.Count) return UpdateResult.Refused;
        if (record.IsRewardClaimed(place)) return new Granted("");
        if (!record.CanClaim(rules, place)) return UpdateResult.Refused;

        record.Claim(rules, place);
        return Rewards.Grant(player, player.Unpack(context.Game, list.prizes[place].reward, list.prizes[place].difficulty));
    }

    /// <summary>Returns the difficulty of the challenge that a prize comes from. Boxes from harder challenges contain more.</summary>
    public static CHALLENGE_MODETYPE GetMode(RG_VDDataHolder game, OwedPrize prize) =>
        prize.reason != OwedFor.Challenge || prize.difficulty != CHALLENGE_MODETYPE.NONE ? prize.difficulty
        : game.challengeMainConfigDetails.Find(challenge => CodeOf(challenge) == prize.code)?.challengeMode ?? CHALLENGE_MODETYPE.NONE;

    /// <summary>
    /// Deletes a run of a challenge when the game reports that the run is over. The run stays if it hasn't ended by the server's clock, if
    /// its points can still be spent, or if one of its matches is open.
    /// </summary>
    [GameStateQuery]
    static UpdateResult Delete(RequestContext context, Player player, DeleteChallengeRequest request)
    {
        var now = context.Now.ToUnixTimeSeconds();
        if (player.profile.challenges.Find(record => record.unique_id == request.unique_id) is not { end_time: > 0 and var end } record
            || now < end) return new();
        var prizes = FindPrizes(context.Game, player, record);
        if (!record.CanClaimAny(MakeRules(prizes))) Endings.Close(player, new(end, () => Close(player, record, prizes)));
        return new();
    }

    /// <summary>
    /// Spends the remaining points on prizes, the most expensive one first, and ends the run for the player unless a match is still open.
    /// </summary>
    static List<OwedPrize> Close(Player player, ChallengeSessionInfo record, PrizeList list)
    {
        var rules = MakeRules(list);
        var prizes = new List<OwedPrize>();
        while (record.FindBest(rules) is { } best)
        {
            var place = rules.mileStones.IndexOf(best);
            record.Claim(rules, place);
            prizes.Add(list.prizes[place]);
        }
        // Keep the run while a match is open, because its points are still missing. If the game was closed during the match, it reports
        // them when it starts again.
        if (record.match_begun is 0)
        {
            player.profile.challenges.Remove(record);
            player.prize_lists.Remove(record.unique_id);
        }
        return prizes;
    }

    /// <summary>
    /// Returns the prizes of a run: as configured while the configuration has the run, and later as they were saved last.
    /// </summary>
    static PrizeList FindPrizes(RG_VDDataHolder game, Player player, ChallengeSessionInfo record)
    {
        var id = record.unique_id;
        // Older servers saved no list. In that case, use the present prizes of the challenge, which are the same for each run.
        if ((FindRun(game, id) is not null || !player.prize_lists.ContainsKey(id)) && FindRules(game, record) is var (challenge, rules))
        {
            var most = ChallengeRuns.GetMostPoints(game, rules, challenge.shotsallowed);
            player.prize_lists[id] = new(rules.mileStones.ConvertAll(MakePrize), most_points: most);
        }
        return player.prize_lists.GetValueOrDefault(id) ?? new([]);

        OwedPrize MakePrize(SinglePlayerMileStone prize) =>
            new(OwedFor.Challenge, prize.Rewards, prize.milestoneThreshold, CodeOf(challenge), challenge.challengeMode);
    }

    /// <summary>Returns rules that only contain the points that each prize costs.</summary>
    static SinglePlayerRulesModel MakeRules(PrizeList list) => new()
    {
        mileStones = list.prizes.ConvertAll(static prize => new SinglePlayerMileStone { milestoneThreshold = (int)prize.number }),
    };

    /// <summary>Returns the maximum number of points that a match can bring in this time.</summary>
    static int GetMostPoints(RG_VDDataHolder game, Player player, ChallengeSessionInfo record, long seconds)
    {
        var most = FindPrizes(game, player, record).most_points;
        // A negative time means that the clock was set back, so the time can't be checked.
        if (seconds < 0 || FindRules(game, record) is not var (challenge, rules)) return most;
        return ChallengeRuns.GetMostPoints(game, rules, (int)Math.Min(challenge.shotsallowed, MatchLimits.GetMostBalls(seconds, rules)));
    }

    /// <summary>
    /// Whether the player has the court with which all challenges are unlocked, and the one on which this challenge is played.
    /// </summary>
    static bool HasCourt(RG_VDDataHolder game, Player player, ChallengeMainConfigInfo challenge) =>
        player.FindRoom(Codes.GetSecondPartOfCodeSeperatedByDash(game.RGMasterValues.challengeUnlockRoom)) is not null
        && ChallengeRuns.FindRules(game, challenge) is { } rules
        && game.itemListInfo.Exists(court => court.courtID == rules.courtId && player.FindRoom(court.ID) is not null);

    static (ChallengeMainConfigInfo Challenge, ActiveEventInfo Run)? FindRun(RG_VDDataHolder game, string? id)
    {
        foreach (var challenge in game.challengeMainConfigDetails)
            if (ChallengeRuns.RunOf(challenge) is var run && run.unique_id == id)
                return (challenge, run);
        return null;
    }

    static (ChallengeMainConfigInfo, SinglePlayerRulesModel)? FindRules(RG_VDDataHolder game, ChallengeSessionInfo record) =>
        game.challengeMainConfigDetails.Find(challenge => challenge.objectId == record.challenge_id) is { } challenge
        && ChallengeRuns.FindRules(game, challenge) is { } rules ? (challenge, rules) : null;

    static string CodeOf(ChallengeMainConfigInfo challenge) => challenge.objectId.ToString(CultureInfo.InvariantCulture);
}
