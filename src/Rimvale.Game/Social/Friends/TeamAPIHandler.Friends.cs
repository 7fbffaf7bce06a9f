using System.Text.Json.Serialization;

namespace Rimvale.Game;

// The calls about friends.
partial class TeamAPIHandler
{
    /// <summary>The player has a new friend.</summary>
    public Signal<Action> AddFriendRequest { get; } = new();

    /// <summary>Makes friends of the player and who gave them a link.</summary>
    /// <param name="friend">The user id in the link.</param>
    /// <param name="code">The link's <see cref="PlayerIdentity.FriendCode"/>.</param>
    /// <param name="answered">Hears who that is, which may be the player; nothing when they aren't friends.</param>
    public void AddFriendToUser(string friend, string code, Action<VdFriendInfo?> answered) => game.Run(game.webRequestHandler.Request(
        WEB_REQUEST_TYPE.POST, $"{game.URL_PREFIX}/users/addFriend.json", "addFriend", reply =>
        {
            var added = reply.Read(FriendsFormat.Default.AddedFriend, "The new friend")?.friend;
            answered(added);
            if (added is not null) AddFriendRequest.Tell?.Invoke();
        },
        [new("username", game.gameSessionManager.UserID), new("friendName", friend), new("code", code)]));

    /// <summary>Asks for all friends.</summary>
    /// <param name="answered">Hears them, or nothing when the server can't tell.</param>
    public void GetFriendForUser(Action<FriendsModel?> answered) => game.Run(game.webRequestHandler.Request(
        WEB_REQUEST_TYPE.GET, RVWebRequestHandler.AddQuery($"{game.URL_PREFIX}/clans/userFriends.json", ("username", game.gameSessionManager.UserID)), "userFriends",
        reply => answered(reply.Read(FriendsFormat.Default.FriendsModel, "The list of friends"))));
}

/// <summary>A player's friends.</summary>
/// <param name="activefriends">Those whose accounts are friends too, if the player has one.</param>
/// <param name="nonFBfriends">All others.</param>
public sealed record FriendsModel(IReadOnlyList<VdFriendInfo> activefriends, IReadOnlyList<VdFriendInfo> nonFBfriends);

sealed record AddedFriend(VdFriendInfo friend);

/// <param name="username">The id by which the friend goes, also at the chat.</param>
/// <param name="facebookId">The id of their account, if they have one.</param>
/// <param name="stage">How many courts they have reached.</param>
/// <param name="colour">That of their face, if they have no picture.</param>
/// <param name="picture">The file with their face.</param>
/// <param name="won">The matches that the player has won against them.</param>
/// <param name="giftSent">When the player gave them something last, in seconds of the server's time; 0 if they never did.</param>
/// <param name="giftReceived">When they gave the player what waits since; 0 if nothing does.</param>
public sealed record VdFriendInfo(
    string username, string facebookId = "", string profileName = "", string deviceName = "", string trophies = "", int stage = 1, int colour = 0,
    string picture = "", int won = 0, int lost = 0, long giftSent = 0, long giftReceived = 0);

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(FriendsModel))]
[JsonSerializable(typeof(AddedFriend))]
sealed partial class FriendsFormat : JsonSerializerContext;
