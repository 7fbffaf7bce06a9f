using System.Text.Json.Serialization;

namespace Rimvale.Game;

// What the teams' chat asks of the server.
partial class TeamAPIHandler
{
    /// <summary>Asks for the last lines of the player's team; the oldest comes first.</summary>
    /// <param name="answered">Hears them, or nothing when they can't be had.</param>
    public void GetTeamChatHistory(string teamId, Action<IReadOnlyList<MessagesDataInfo>?> answered) => game.Run(game.webRequestHandler.Request(
        WEB_REQUEST_TYPE.GET, RVWebRequestHandler.AddQuery(game.Servers.Locate("/chat/public-chat"), ("channel_name", teamId)), "getTeamChatHistory",
        reply => answered(reply.Read(ChatFormat.Default.ChatHistory, "A team's chat") is { message: "Success" } history
            ? [.. history.data.Select(MessagesDataInfo.Read).OfType<MessagesDataInfo>()]
            : null)));

    /// <summary>Says something in the player's team.</summary>
    /// <param name="answered">Hears the new line's number, or nothing when it wasn't taken.</param>
    internal void Say(string teamId, ChatMessageType type, string message, Action<long?> answered)
    {
        long? number = null;
        Change(
            "sendGroupMessage", "clans/say", reply => number = reply.number, _ => answered(number),
            ("username", Own), ("clanId", teamId), ("type", Numbers.Write((int)type)), ("message", message));
    }

    /// <summary>Lets a team know that the player would like to join.</summary>
    internal void AskToJoin(string teamId, Action<bool> answered) =>
        Change("askToJoinClan", "clans/askToJoin", static _ => { }, answered, ("username", Own), ("clanId", teamId));
}

sealed record ChatHistory(string status, string message, IReadOnlyList<string> data);

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(ChatHistory))]
sealed partial class ChatFormat : JsonSerializerContext;
