namespace Rimvale.Rules;

/// <summary>Makes friends of the player and who gave them a link. Who opens their own link stays as they are.</summary>
/// <param name="friendName">Who gave the link.</param>
/// <param name="code">The code in it, a <see cref="FriendLink"/>.</param>
[Post("users/addFriend", "addFriend")]
public sealed record AddFriendRequest(string username, string friendName, string code) : RestRequest<AddedFriend>;

public sealed record AddedFriend(VdFriendInfo friend) : RestAnswer;

/// <summary>Asks for all friends.</summary>
[Get("clans/userFriends", "userFriends")]
public sealed record FriendsRequest(string username) : RestRequest<FriendsModel>;

/// <summary>A player's friends.</summary>
/// <param name="activefriends">Those whose accounts are friends too, if the player has one.</param>
/// <param name="nonFBfriends">All others.</param>
public sealed record FriendsModel(IReadOnlyList<VdFriendInfo> activefriends, IReadOnlyList<VdFriendInfo> nonFBfriends) : RestAnswer
{
    public int friendsCount => activefriends.Count + nonFBfriends.Count;
}

/// <param name="username">The id by which the friend goes, also at the chat.</param>
/// <param name="facebookId">The id of their account, if they have one.</param>
/// <param name="stage">How many courts they have reached.</param>
/// <param name="colour">That of their face, if they have no picture.</param>
/// <param name="picture">The file with their face.</param>
/// <param name="won">The matches that the player has won against them.</param>
/// <param name="giftSent">When the player gave them something last, in seconds of the server's time; 0 if they never did.</param>
/// <param name="giftReceived">When they gave the player what waits since; 0 if nothing does.</param>
public sealed record VdFriendInfo(
    string username, string facebookId = "", string profileName = "", string deviceName = "", string trophies = "",
    int stage = 1, int colour = 0,
    string picture = "", int won = 0, int lost = 0, long giftSent = 0, long giftReceived = 0);

/// <summary>Sends a friend a message that their desktop tells of. It fails when their game isn't open.</summary>
/// <param name="friendName">Who shall get it.</param>
/// <param name="key1">The payload, in Base64.</param>
[Post("users/sendPush", "sendPush")]
public sealed record SendPushRequest(string username, string friendName, string key1) : RestRequest;
