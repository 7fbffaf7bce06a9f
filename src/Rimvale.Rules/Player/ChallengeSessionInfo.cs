using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>The player's progress in one run of a challenge.</summary>
public sealed record ChallengeSessionInfo
{
    /// <summary>The points that the player has collected and not spent yet.</summary>
    public int points { get; set; }

    public int challenge_id { get; set; }
    public int free_tickets { get; set; }

    /// <summary>
    /// The start time of the match whose result is still missing, in seconds since 1970, or 0 if there is none. If the game was closed
    /// before the server confirmed the payment, the match was never played. Then the player can enter again without paying.
    /// </summary>
    [Since("1.1")]
    public long match_begun { get; set; }

    /// <summary>The indexes of the milestones whose rewards were claimed, joined by ",".</summary>
    public string reward_progress { get; set; } = "";

    public long start_time { get; set; }
    public long end_time { get; set; }
    public string unique_id { get; set; } = "";

    /// <summary>
    /// The number of matches that cost nothing: one for each free ticket, and the match that was paid for but never played.
    /// </summary>
    [JsonIgnore]
    public int FreeMatches => free_tickets + (match_begun > 0 ? 1 : 0);

    [JsonIgnore]
    public IEnumerable<int> MilestoneIndexes => reward_progress.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse);

    /// <summary>Returns the player's record at the beginning of a challenge run.</summary>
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

    /// <summary>Whether the rewards of all milestones were claimed. False if there are no milestones.</summary>
    public bool HasClaimedAll(SinglePlayerRulesModel rules) =>
        rules.mileStones is not [] && Enumerable.Range(0, rules.mileStones.Count).All(IsRewardClaimed);

    /// <summary>Returns the most expensive unclaimed milestone that the points can pay for, or null.</summary>
    public SinglePlayerMileStone? FindBest(SinglePlayerRulesModel rules) =>
        rules.mileStones.Where((_, index) => CanClaim(rules, index)).MaxBy(static mileStone => mileStone.milestoneThreshold);

    /// <summary>Spends points on a milestone's reward, and marks it as claimed.</summary>
    public void Claim(SinglePlayerRulesModel rules, int index)
    {
        points -= rules.mileStones[index].milestoneThreshold;
        reward_progress = string.Join(',', MilestoneIndexes.Append(index));
    }
}

/// <summary>A reward of an event against other players, and whether it was claimed.</summary>
public sealed record PVPEventRewardClaimed
{
    public int RewardIndex { get; set; }
    public bool claimed { get; set; }
}

/// <summary>The last special event match that the player played alone, and its prizes.</summary>
[SessionPart("getEventRun")]
public sealed record EventRun
{
    /// <summary>The code of the event. Empty if the player has never played one.</summary>
    public string event_id { get; set; } = "";

    public string match_id { get; set; } = "";

    /// <summary>The number of prizes that the player has reached in the match.</summary>
    public int prizes { get; set; }

    /// <summary>The prizes that the player has taken, as bits: 1 for the first prize, 2 for the second, 4 for the third.</summary>
    public long taken { get; set; }

    /// <summary>When the match began, in seconds since 1970.</summary>
    public long begun { get; set; }

    public bool is_over { get; set; }

    /// <summary>
    /// Whether it is possible that the player has paid for the match but never played it. Only the game that played it knows for sure.
    /// </summary>
    [JsonIgnore]
    public bool MayNotHaveBegun => match_id != "" && !is_over && prizes == 0;

    /// <summary>Whether the player has reached a prize and not taken it yet.</summary>
    /// <param name="place">The prize's position in the match, from 0.</param>
    public bool CanTake(int place) => place < prizes && (taken >> place & 1) == 0;

    public void Take(int place) => taken |= 1L << place;
}
