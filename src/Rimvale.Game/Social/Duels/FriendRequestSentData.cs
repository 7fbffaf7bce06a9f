using System.Globalization;

namespace Rimvale.Game;

/// <summary>A challenge that the player has sent.</summary>
/// <param name="userId">The friend's <see cref="VdFriendInfo.Id"/>.</param>
/// <param name="epochTime">When it was sent, in milliseconds of the server's clock.</param>
/// <param name="name">The friend's name.</param>
/// <param name="court">The court on which they would play.</param>
public sealed record FriendRequestSentData(string userId, long epochTime, string name, WagerGateWayInfo court)
{
    /// <summary>The id by which both games know the challenge.</summary>
    public string Id { get; } = epochTime.ToString(CultureInfo.InvariantCulture);
}
