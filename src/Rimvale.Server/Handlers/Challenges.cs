using System.Globalization;

namespace Rimvale.Server;

/// <summary>Challenges that players play alone: their entries, points and prizes.</summary>
static class Challenges
{
    /// <summary>Forgets the runs whose points can no longer be spent. The best prize that they would still pay for waits for the player.</summary>
    public static void Turn(Player player, RG_VDDataHolder game, long now)
    {
        var records = player.profile.challenges;
        foreach (var record in records)
            if (FindRun(game, record.unique_id) is { Run: var run })
                (record.start_time, record.end_time) = (run.start_time, run.end_time);
        foreach (var record in records.FindAll(record => record.end_time > 0 && record.end_time + ChallengeRuns.Grace <= now))
        {
            records.Remove(record);
            if (FindRules(game, record) is var (challenge, rules) && record.FindBest(rules) is { } prize)
                player.owed.Add(OwedFor.Challenge, ContentOf(prize), prize.milestoneThreshold, CodeOf(challenge));
        }
        foreach (var record in records)
            if (record.end_time > 0)
                player.due = Math.Min(player.due, record.end_time + ChallengeRuns.Grace);
    }

    /// <summary>Lets the player in for a ticket, a free one first, or for a video.</summary>
    public static UpdateResult Enter(World world, Player player, EventEntryRequest request)
    {
        var now = world.Now.ToUnixTimeSeconds();
        if (FindRun(world.Game, request.unique_id) is not { Challenge: var challenge, Run: var run }
            || now < run.start_time || (run.end_time > 0 && now >= run.end_time)
            || !HasCourt(world.Game, player, challenge)) return UpdateResult.Refused;

        var record = player.profile.challenges.Find(record => record.unique_id == run.unique_id);
        if (record is null) player.profile.challenges.Add(record = ChallengeSessionInfo.Begin(challenge, run));
        var stats = player.specialStats;
        if (request.is_free_entry is true)
        {
            if (!stats.has_unused_video) return UpdateResult.Refused;
            stats.has_unused_video = false;
        }
        else if (record.free_tickets > 0) record.free_tickets--;
        else if (stats.challenge_tickets > 0) stats.challenge_tickets--;
        else return UpdateResult.Refused;
        (player.challenge_match, player.challenge_begun) = (run.unique_id, now);
        player.Turn(world.Game, world.Now);
        return new EventEntered(run.unique_id, 0);
    }

    [GameStateQuery]
    static UpdateResult End(World world, Player player, ChallengeEndRequest request)
    {
        if (request.points < 0) throw new RequestException("No match brings less than nothing.");
        // Its time may be over by now, and its points with it. What ended before brings nothing again.
        if (player.profile.challenges.Find(record => record.unique_id == request.unique_id) is not { } record) return new ChallengeEnded(0);
        if (player.challenge_match != request.unique_id || FindRules(world.Game, record) is not var (challenge, rules)) return new ChallengeEnded(record.points);
        var now = world.Now.ToUnixTimeSeconds();
        var seconds = now - player.challenge_begun;
        // When the clock was set back, nobody knows.
        var balls = seconds < 0 ? challenge.shotsallowed : Math.Min(challenge.shotsallowed, MatchLimits.GetMostBalls(seconds, rules));
        if (request.points > ChallengeRuns.GetMostPoints(world.Game, rules, (int)balls) || !player.MayWin(now)) return UpdateResult.Refused;
        player.AddWin(now);
        player.challenge_match = "";
        return new ChallengeEnded(record.points += request.points);
    }

    [GameStateQuery]
    static UpdateResult Claim(World world, Player player, ChallengePrizeRequest request)
    {
        // Its time was up a moment before, and its prize waits.
        if (player.profile.challenges.Find(record => record.unique_id == request.unique_id) is not { } record) return new Granted("");
        if (FindRules(world.Game, record) is not var (challenge, rules)
            || !int.TryParse(request.reward_index, NumberStyles.None, CultureInfo.InvariantCulture, out var place)
            || place >= rules.mileStones.Count) return UpdateResult.Refused;
        if (record.IsRewardClaimed(place)) return new Granted("");
        if (!record.CanClaim(rules, place)) return UpdateResult.Refused;

        record.Claim(rules, place);
        return Rewards.Grant(player, player.Unpack(world.Game, ContentOf(rules.mileStones[place]), challenge.challengeMode));
    }

    /// <summary>How hard the challenge was that a prize is for. Its boxes hold more for that.</summary>
    public static CHALLENGE_MODETYPE GetMode(RG_VDDataHolder game, OwedPrize prize) => prize.reason != OwedFor.Challenge ? CHALLENGE_MODETYPE.NONE
        : game.challengeMainConfigDetails.Find(challenge => CodeOf(challenge) == prize.code)?.challengeMode ?? CHALLENGE_MODETYPE.NONE;

    /// <summary>A game deletes what it takes to be over. Points that can still be spent stay, whatever its clock says, and so does a run in whose match the player is.</summary>
    [GameStateQuery]
    static UpdateResult Delete(World world, Player player, DeleteChallengeRequest request)
    {
        var now = world.Now.ToUnixTimeSeconds();
        player.profile.challenges.RemoveAll(record =>
            record.unique_id == request.unique_id && record.unique_id != player.challenge_match
            && record.end_time > 0 && now >= record.end_time
            && !(FindRules(world.Game, record) is var (_, rules) && record.CanClaimAny(rules)));
        return new();
    }

    /// <summary>Challenges open with one court, and each needs its own.</summary>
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

    static string ContentOf(SinglePlayerMileStone prize) => string.Join(',', prize.completionRewards.Select(static reward => $"{reward.rewardId}-{reward.rewardCount}"));
}
