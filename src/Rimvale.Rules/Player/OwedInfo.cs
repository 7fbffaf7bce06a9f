namespace Rimvale.Rules;

/// <summary>
/// The prizes that wait for the player, such as the reward of a calendar day that ended before they claimed it. They are saved until the
/// player takes them.
/// </summary>
[SessionPart("getOwedInfo")]
public sealed record OwedInfo
{
    public List<OwedPrize> prizes { get; set; } = [];

    /// <summary>The next time at which prizes may be added because something ends, such as a quest. Seconds of the server's time.</summary>
    [Since("1.1")]
    public long due { get; set; }

    public void Add(OwedFor reason, string reward, long number = 0, string code = "") => prizes.Add(new(reason, reward, number, code));
}

/// <param name="reward">The reward's code and count, such as "oc2-o1-100" for 100 coins.</param>
/// <param name="number">
/// The day, the number of wins or hits, the quest's goal, the challenge points or the rank in the tournament, depending on the reason.
/// </param>
/// <param name="code">The quest, event, challenge or calendar month that the prize is for. Older servers didn't save the month.</param>
/// <param name="difficulty">The difficulty of the challenge: boxes of harder challenges contain more. Older servers didn't save it.</param>
public sealed record OwedPrize(
    OwedFor reason, string reward, long number, string code,
    [property: Since("1.1")] CHALLENGE_MODETYPE difficulty = CHALLENGE_MODETYPE.NONE);

/// <summary>The reason for a prize. The numbers are saved with the players, so they must not change.</summary>
public enum OwedFor
{
    /// <summary>The prize was saved by an older server, which didn't save the reason.</summary>
    Unknown = 0,

    /// <summary>A day of the calendar.</summary>
    Day = 1,
    WinStreak = 2,
    Quest = 3,
    Event = 4,
    FriendsGift = 5,
    NewFriend = 6,
    Challenge = 7,

    /// <summary>The final rank in a tournament.</summary>
    Cup = 8,
}

/// <summary>
/// A request to take the prizes that wait for the player. If there are very many, each request only takes the first ones.
/// </summary>
[Update("takeOwed")]
public sealed record TakeOwedRequest : UpdateRequest<OwedTaken>;

/// <param name="rewards">The contents of each prize that the player got, as JSON.</param>
public sealed record OwedTaken(string rewards) : UpdateResult;
