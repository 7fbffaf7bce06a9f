using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>A request to become friends with the player who shared a link. It changes nothing if players open their own link.</summary>
/// <param name="friendName">The id of the player who shared the link.</param>
/// <param name="code">The code in the link, made by <see cref="FriendLink"/>.</param>
[Post("users/addFriend", "addFriend")]
public sealed record AddFriendRequest(string username, string friendName, string code) : RestRequest<AddedFriend>;

public sealed record AddedFriend(VdFriendInfo friend) : RestAnswer;

/// <summary>A query for all of the player's friends.</summary>
[Get("clans/userFriends", "userFriends")]
public sealed record FriendsRequest(string username) : RestRequest<FriendsModel>;

/// <summary>A player's friends.</summary>
/// <param name="activefriends">The friends with a social account, if the player has one too.</param>
/// <param name="nonFBfriends">All other friends.</param>
public sealed record FriendsModel(IReadOnlyList<VdFriendInfo> activefriends, IReadOnlyList<VdFriendInfo> nonFBfriends) : RestAnswer
{
    public int friendsCount => activefriends.Count + nonFBfriends.Count;
}

/// <param name="username">The friend's user id, which the chat uses too. It changes when the friend signs in for the first time.</param>
/// <param name="facebookId">The id of the friend's social account, or empty.</param>
/// <param name="stage">The number of courts that the friend has reached.</param>
/// <param name="colour">The friend's profile colour, which is shown if they have no picture.</param>
/// <param name="picture">The file name of the friend's picture.</param>
/// <param name="won">The matches that the player has won against this friend.</param>
/// <param name="giftSent">When the player last gave this friend a gift, in seconds of the server's time, or 0 if they never did.</param>
/// <param name="giftReceived">When this friend gave the gift that waits for the player, or 0 if there is none.</param>
/// <param name="playerId">
/// The id of the friend's saved game, which was also their user id before their first sign-in. Older servers don't send it.
/// </param>
public sealed record VdFriendInfo(
    string username, string facebookId = "", string profileName = "", string deviceName = "", string trophies = "",
    int stage = 1, int colour = 0,
    string picture = "", int won = 0, int lost = 0, long giftSent = 0, long giftReceived = 0,
    string playerId = "")
{
    /// <summary>
    /// The id by which the game recognizes the friend: the first user id that it has loaded for them. Unlike the present one, it stays the
    /// same when they sign in. Don't send it to the server: it may belong to a saved game that the friend has replaced.
    /// </summary>
    [JsonIgnore]
    public string Id { get => field ?? username; init; }
}

/// <summary>
/// A request to send a friend a <see cref="PushMessage"/>. It fails if the friend's game isn't connected to the chat, or if the player has
/// sent the friend several messages just now.
/// </summary>
/// <param name="friendName">The id of the friend.</param>
/// <param name="key1">The payload, in Base64.</param>
[Post("users/sendPush", "sendPush", Changes = false)]
public sealed record SendPushRequest(string username, string friendName, string key1) : RestRequest;
