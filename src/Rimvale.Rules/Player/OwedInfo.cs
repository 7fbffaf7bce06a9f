namespace Rimvale.Rules;

/// <summary>What players were given while they weren't there to take it, such as the reward of a day that is over. It waits until they take it.</summary>
[SessionPart("getOwedInfo")]
public sealed record OwedInfo
{
    public List<OwedPrize> prizes { get; set; } = [];

    /// <summary>When something ends next that may add prizes, in seconds of the server's time.</summary>
    [Since("1.1")]
    public long due { get; set; }

    public void Add(OwedFor reason, string reward, long number = 0, string code = "") => prizes.Add(new(reason, reward, number, code));
}

/// <param name="reward">Such as "oc2-o1-100".</param>
/// <param name="number">The day, the wins, what the quest asked for, the points of the challenge, or the place in the cup.</param>
/// <param name="code">Which quest, event or challenge it was, or the month of the day. Older servers didn't note that one.</param>
/// <param name="difficulty">That of the challenge: boxes of harder ones hold more. Older servers didn't note it.</param>
public sealed record OwedPrize(
    OwedFor reason, string reward, long number, string code,
    [property: Since("1.1")] CHALLENGE_MODETYPE difficulty = CHALLENGE_MODETYPE.NONE);

/// <summary>What a prize is for. The numbers are kept with the players.</summary>
public enum OwedFor
{
    /// <summary>Older servers didn't note it.</summary>
    Unknown = 0,

    /// <summary>A day of the calendar.</summary>
    Day = 1,
    WinStreak = 2,
    Quest = 3,
    Event = 4,
    FriendsGift = 5,
    NewFriend = 6,
    Challenge = 7,

    /// <summary>A place in the tournament.</summary>
    Cup = 8,
}

/// <summary>Takes all of it.</summary>
[Update("takeOwed")]
public sealed record TakeOwedRequest : UpdateRequest<OwedTaken>;

/// <param name="rewards">What was in each of the prizes, as JSON.</param>
public sealed record OwedTaken(string rewards) : UpdateResult;
