using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>Asks for the player's letters, in the order in which they came.</summary>
[Get("messages/get", "getMail")]
public sealed record MailRequest(string username) : RestRequest<MailAnswer>;

public sealed record MailAnswer(IReadOnlyList<EmailModel> messages) : RestAnswer;

/// <summary>A letter from another player.</summary>
public sealed record EmailModel(string id, string message, [property: JsonPropertyName("message_type")] EMailMessageType type);

/// <summary>Writes a letter. One that invites to a team lets its reader in.</summary>
/// <param name="neighbours">The one who receives it.</param>
[Get("messages/write", "sendMail", Changes = true)]
public sealed record WriteMailRequest(string username, string neighbours, EMailMessageType messageType, string message) : RestRequest;

/// <summary>Throws letters away.</summary>
/// <param name="messageId">Their ids.</param>
[Get("messages/mark-read", "markMailRead", Changes = true)]
public sealed record MarkMailReadRequest(string username, List<string> messageId) : RestRequest;
