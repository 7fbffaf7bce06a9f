namespace Rimvale.Game;

/// <summary>A match that the player and a friend have agreed on, from the yes to its last rematch.</summary>
/// <param name="challenge">The id of the challenge that led to it.</param>
/// <param name="friend">The friend's id at the chat.</param>
/// <param name="name">Their name.</param>
/// <param name="court">Where they play.</param>
/// <param name="isChallenger">Whether the player has asked. Who asked opens the room.</param>
/// <param name="end">Until when both must be ready, in real seconds of this run.</param>
public sealed class FriendDuel(string challenge, string friend, string name, WagerGateWayInfo court, bool isChallenger, double end)
{
    bool _hasBegun;

    public string Challenge { get; private set; } = challenge;

    public string Friend => friend;

    public string Name => name;

    public WagerGateWayInfo Court { get; private set; } = court;

    public bool IsChallenger { get; private set; } = isChallenger;

    public double End { get; private set; } = end;

    /// <summary>Where they meet. Nobody else can guess it. Who was challenged hears of it when the friend is there.</summary>
    public string Room { get; internal set; } = isChallenger ? MakeRoom() : "";

    /// <summary>The friend's face, as soon as it is found.</summary>
    public Picture? Face { get; set; }

    /// <summary>Whether the friend has chosen their ball.</summary>
    public bool IsFriendReady { get; set; }

    /// <summary>Whether the player has come to choose their ball.</summary>
    internal bool IsOpened { get; set; }

    /// <summary>Whether they have chosen it.</summary>
    internal bool IsReady { get; set; }

    /// <summary>Whether the way to the match is over, for it has begun.</summary>
    internal bool IsPlayed { get; set; }

    /// <summary>The challenger has got the player's yes. Repetitions of that message change nothing.</summary>
    /// <param name="end">Until when both must be ready, in real seconds of this run.</param>
    internal void Begin(double end)
    {
        if (!_hasBegun) (_hasBegun, End) = (true, end);
    }

    /// <summary>The player's own challenge, to which the friend has said yes in the same moment, takes the place of the friend's.</summary>
    internal void Lead(FriendRequestSentData own) => (IsChallenger, Challenge, Court, Room) = (true, own.Id, own.court, MakeRoom());

    static string MakeRoom() => Guid.NewGuid().ToString();
}
