using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Server;

/// <summary>The push messages between friends. They only reach games that are connected to the chat, whatever screen these show.</summary>
static class Pushes
{
    const int TokenLength = 32;

    /// <summary>
    /// Returns the device token of a player. The chat gives it to the player's game, which only gets push messages once it has saved the
    /// token in the player's profile.
    /// </summary>
    public static string MakeToken(string secret) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), "Rimvale push"u8))[..TokenLength];

    [RestCall]
    static RestAnswer Send(RequestContext context, PublicPlayer player, SendPushRequest request)
    {
        var (friend, key1) = (context.Players.Public.Get(request.friendName), request.key1);
        if (Friends.Find(context, player.id).All(other => other.player.id != friend.id))
            throw new RequestException($"{friend.name} isn't a friend of the sender.", StatusCodes.Status403Forbidden);
        if (key1.Length > PushMessage.Longest || !Convert.TryFromBase64String(key1, new byte[key1.Length], out _))
            throw new RequestException("The payload isn't valid Base64, or is too long.");
        var isReached = context.Secrets.Find(friend.id) is { } secret && context.Players.Get(friend.id).device_token == MakeToken(secret)
            && context.Players.Public.Push(friend.id, new(player.userID, key1, player.name));
        return new() { status = isReached ? RestAnswer.Success : "failed" };
    }
}
