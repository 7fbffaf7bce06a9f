namespace Rimvale.Game;

/// <summary>A match that the player and a friend have agreed on, from the accepted challenge to the last rematch.</summary>
/// <param name="challenge">The id of the challenge that led to it.</param>
/// <param name="friend">The friend's <see cref="VdFriendInfo.Id"/>.</param>
/// <param name="name">The friend's name.</param>
/// <param name="court">The court on which they play.</param>
/// <param name="isChallenger">Whether the player sent the challenge. The challenger opens the room.</param>
/// <param name="end">The time by which both must be ready, on the clock of <see cref="Clock.RealNow"/>.</param>
public sealed class FriendDuel(string challenge, string friend, string name, WagerGateWayInfo court, bool isChallenger, double end)
{
    bool _hasBegun;

    public string Challenge { get; private set; } = challenge;

    public string Friend => friend;

    public string Name => name;

    public WagerGateWayInfo Court { get; private set; } = court;

    public bool IsChallenger { get; private set; } = isChallenger;

    public double End { get; private set; } = end;

    /// <summary>
    /// The name of the match room, which nobody else can guess. If the friend is the challenger, it is empty until their room is open.
    /// </summary>
    public string Room { get; internal set; } = isChallenger ? MakeRoom() : "";

    /// <summary>The friend's picture; null until it is loaded.</summary>
    public Picture? Face { get; set; }

    /// <summary>Whether the friend has chosen their ball.</summary>
    public bool IsFriendReady { get; set; }

    /// <summary>Whether the game has begun to open the choice of the ball for the player.</summary>
    internal bool IsOpened { get; set; }

    /// <summary>Whether the player has chosen their ball.</summary>
    internal bool IsReady { get; set; }

    /// <summary>Whether the match has begun.</summary>
    internal bool IsPlayed { get; set; }

    /// <summary>
    /// Sets the deadline when the challenger has received the player's acceptance. Only the first call counts, because messages may be
    /// repeated.
    /// </summary>
    /// <param name="end">The time by which both must be ready, on the clock of <see cref="Clock.RealNow"/>.</param>
    internal void Begin(double end)
    {
        if (!_hasBegun) (_hasBegun, End) = (true, end);
    }

    /// <summary>Replaces the friend's challenge with the player's own, which the friend accepted at the same moment.</summary>
    internal void UseOwnChallenge(FriendRequestSentData own) =>
        (IsChallenger, Challenge, Court, Room) = (true, own.Id, own.court, MakeRoom());

    static string MakeRoom() => Guid.NewGuid().ToString();
}
