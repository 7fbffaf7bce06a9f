using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>A query for the messages that the player has received, the oldest first.</summary>
[Get("messages/get", "getMail")]
public sealed record MailRequest(string username) : RestRequest<MailAnswer>;

public sealed record MailAnswer(IReadOnlyList<EmailModel> messages) : RestAnswer;

/// <summary>A message from another player.</summary>
public sealed record EmailModel(string id, string message, [property: JsonPropertyName("message_type")] EMailMessageType type);

/// <summary>A request to invite another player to the sender's team. The invitation lets the receiver join it.</summary>
/// <param name="neighbours">The id of the receiver.</param>
/// <param name="messageType">Always <see cref="EMailMessageType.TEAMJOIN"/>. The server refuses other messages.</param>
/// <param name="message">The server ignores this, and writes the invitation itself.</param>
[Get("messages/write", "sendMail", Changes = true)]
public sealed record WriteMailRequest(string username, string neighbours, EMailMessageType messageType, string message) : RestRequest;

/// <summary>A request to delete messages.</summary>
/// <param name="messageId">The ids of the messages.</param>
[Get("messages/mark-read", "markMailRead", Changes = true)]
public sealed record MarkMailReadRequest(string username, List<string> messageId) : RestRequest;
