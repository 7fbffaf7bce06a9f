using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>How far the player is in one run of a challenge.</summary>
public sealed record ChallengeSessionInfo
{
    /// <summary>What they have collected and not spent yet.</summary>
    public int points { get; set; }

    public int challenge_id { get; set; }
    public int free_tickets { get; set; }

    /// <summary>
    /// When the match began that was paid and has no result yet, in seconds since 1970; 0 for none. If no game plays or reports it, the
    /// game was closed before it heard of the match, and the player can enter it again.
    /// </summary>
    [Since("1.1")]
    public long match_begun { get; set; }

    /// <summary>The places of the milestones whose reward was claimed, joined by ",".</summary>
    public string reward_progress { get; set; } = "";

    public long start_time { get; set; }
    public long end_time { get; set; }
    public string unique_id { get; set; } = "";

    /// <summary>The matches that cost nothing: one for each free ticket, and the one that was paid and never played.</summary>
    [JsonIgnore]
    public int FreeMatches => free_tickets + (match_begun > 0 ? 1 : 0);

    [JsonIgnore]
    public IEnumerable<int> MilestoneIndexes => reward_progress.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse);

    /// <summary>What a player begins a run with.</summary>
    public static ChallengeSessionInfo Begin(ChallengeMainConfigInfo challenge, ActiveEventInfo run) => new()
    {
        challenge_id = challenge.objectId,
        free_tickets = challenge.freetickets,
        start_time = run.start_time,
        end_time = run.end_time,
        unique_id = run.unique_id,
    };

    public bool IsRewardClaimed(int index) => MilestoneIndexes.Contains(index);

    /// <summary>Whether a milestone is reached and its reward not claimed yet.</summary>
    public bool CanClaim(SinglePlayerRulesModel rules, int index) =>
        points >= rules.mileStones[index].milestoneThreshold && !IsRewardClaimed(index);

    public bool CanClaimAny(SinglePlayerRulesModel rules) =>
        Enumerable.Range(0, rules.mileStones.Count).Any(index => CanClaim(rules, index));

    /// <summary>Whether there is nothing left to win.</summary>
    public bool HasClaimedAll(SinglePlayerRulesModel rules) =>
        rules.mileStones is not [] && Enumerable.Range(0, rules.mileStones.Count).All(IsRewardClaimed);

    /// <summary>The dearest milestone that the points still pay for.</summary>
    public SinglePlayerMileStone? FindBest(SinglePlayerRulesModel rules) =>
        rules.mileStones.Where((_, index) => CanClaim(rules, index)).MaxBy(static mileStone => mileStone.milestoneThreshold);

    /// <summary>Spends points for a milestone's reward.</summary>
    public void Claim(SinglePlayerRulesModel rules, int index)
    {
        points -= rules.mileStones[index].milestoneThreshold;
        reward_progress = string.Join(',', MilestoneIndexes.Append(index));
    }
}

/// <summary>Whether one of the rewards of an event against other players was claimed.</summary>
public sealed record PVPEventRewardClaimed
{
    public int RewardIndex { get; set; }
    public bool claimed { get; set; }
}

/// <summary>The match of a special event that the player played last, and its prizes.</summary>
[SessionPart("getEventRun")]
public sealed record EventRun
{
    /// <summary>The code of the event; empty for who never played one.</summary>
    public string event_id { get; set; } = "";

    public string match_id { get; set; } = "";

    /// <summary>How many prizes it has passed, from the first one on.</summary>
    public int prizes { get; set; }

    /// <summary>How many of these the player has taken, as bits: 1 for the first one, 2 for the second, 4 for the third.</summary>
    public long taken { get; set; }

    /// <summary>When it began, in seconds since 1970.</summary>
    public long begun { get; set; }

    public bool is_over { get; set; }

    /// <summary>Whether a prize waits for the player.</summary>
    /// <param name="place">Its place on the way, from 0.</param>
    public bool CanTake(int place) => place < prizes && (taken >> place & 1) == 0;

    public void Take(int place) => taken |= 1L << place;
}
