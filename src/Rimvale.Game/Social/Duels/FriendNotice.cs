using Response = Rimvale.Game.NotificationData.NotificationRespose;

namespace Rimvale.Game;

/// <summary>
/// A notice about a friend: they are online, challenge the player, or have declined or not answered a challenge. It is answered once.
/// </summary>
/// <param name="Friend">The friend's <see cref="VdFriendInfo.Id"/>.</param>
/// <param name="Name">The friend's name.</param>
/// <param name="Answered">Called with the player's answer, or with <see cref="Response.Dismissed"/> if they don't answer in time.</param>
public sealed record FriendNotice(InGameNotificationType Kind, string Friend, string Name, Action<Response> Answered)
{
    /// <summary>How long a notice without an <see cref="End"/> is shown, in real seconds.</summary>
    public const float Seconds = 6;

    /// <summary>The court of a challenge; null for all other notices.</summary>
    public WagerGateWayInfo? Court { get; init; }

    /// <summary>The id of a challenge; empty for all other notices.</summary>
    public string Challenge { get; init; } = "";

    /// <summary>The challenger's user id as the challenge names it, because a push message about the challenge names it too.</summary>
    public string Challenger { get; init; } = "";

    /// <summary>
    /// The time until which a challenge can be answered, in milliseconds of the server's clock. With 0, the notice waits in the queue
    /// without a limit.
    /// </summary>
    public long End { get; init; }

    /// <summary>The names of more friends who are online. Only for <see cref="InGameNotificationType.Online"/>.</summary>
    public IReadOnlyList<string> Others { get; init; } = [];

    /// <summary>Called when the notice has been visible for long enough to be read.</summary>
    public Action Seen { get; init; } = static () => { };

    /// <summary>Returns why the player can't accept the notice now, or null if they can.</summary>
    public Func<Wording?> FindHindrance { get; init; } = static () => null;

    /// <summary>The notice's text, and the label of the button that accepts it.</summary>
    public (Wording Text, string Yes) Words => Kind switch
    {
        InGameNotificationType.PvpRequest => (About("wants_to_play"), "play"),
        InGameNotificationType.Online => Others switch
        {
            [] => (About("is_online"), "challenge"),
            [var other] => (new("is_online_both", Parameter: new object[] { Name, other }), "vs_friends"),
            _ => (new("is_online_more", Parameter: new object[] { Name, Others.Count }), "vs_friends"),
        },
        InGameNotificationType.PvpRequestRejected => (About("Alert_User_has_rejected_your_request"), "play_another_frnd"),
        InGameNotificationType.TimeOut => (About("timed_out"), "Retry"),
        _ => throw new InvalidOperationException($"There is no text for a notice of type {Kind}."),
    };

    Wording About(string key) => new(key, Parameter: Name);
}
