using Response = Rimvale.Game.NotificationData.NotificationRespose;

namespace Rimvale.Game;

/// <summary>What the player is to know of a friend: that they are here, want to play, or don't. It is answered once.</summary>
/// <param name="Kind">What it says.</param>
/// <param name="Friend">The friend's id at the chat.</param>
/// <param name="Name">The friend's name.</param>
/// <param name="Answered">Hears what the player says to it; <see cref="Response.Dismissed"/> when they say nothing in time.</param>
public sealed record FriendNotice(InGameNotificationType Kind, string Friend, string Name, Action<Response> Answered)
{
    /// <summary>The real seconds that a notice is shown which has no end of its own.</summary>
    public const float Seconds = 6;

    /// <summary>The court of a challenge.</summary>
    public WagerGateWayInfo? Court { get; init; }

    /// <summary>By which a challenge is known.</summary>
    public string Challenge { get; init; } = "";

    /// <summary>Until when it can be answered, in milliseconds of the server's clock. Without an end it waits for its turn as long as it takes.</summary>
    public long End { get; init; }

    /// <summary>Tells why the player can't say yes now, if so.</summary>
    public Func<Wording?> FindHindrance { get; init; } = static () => null;

    /// <summary>What it says, and what can be said to it.</summary>
    public (string Text, string Yes) Words => Kind switch
    {
        InGameNotificationType.PvpRequest => ("wants_to_play", "play"),
        InGameNotificationType.Online => ("is_online", "challenge"),
        InGameNotificationType.PvpRequestRejected => ("Alert_User_has_rejected_your_request", "play_another_frnd"),
        InGameNotificationType.TimeOut => ("timed_out", "Retry"),
        _ => throw new InvalidOperationException($"{Kind} is nothing to tell."),
    };
}
