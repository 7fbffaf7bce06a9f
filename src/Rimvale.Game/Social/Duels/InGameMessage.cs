using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Game;

/// <summary>The types of messages between friends' games. Some are never sent.</summary>
public enum InGameMessageType
{
    Notification,
    Message,

    /// <summary>The sender's progress, as a <see cref="FriendOnlineStatus"/>.</summary>
    OnlineStatusUpdate,

    /// <summary>A step in the preparation of a match that both have agreed on, as a <see cref="PvpMessage"/>.</summary>
    pvpMessage,

    /// <summary>The sender cancels the match that both have agreed on.</summary>
    FvsFQuit,
    FriendsData,
    FriendWaiting,
    FriendQuitMatch,
    FriendOnlineStatusChanged,

    /// <summary>A challenge, as a <see cref="NotificationData"/>. The next three types are the answers to it, in the same format.</summary>
    PvpRequest,
    PvpAccepted,
    PvpRejected,
    PvpTimeOut,

    /// <summary>The challenge with this id can't be answered any more: the sender has cancelled it, or has received an answer.</summary>
    FvsFForceQuit,

    /// <summary>A challenge as a push message, for a friend who isn't looking at the game.</summary>
    PushNotification,

    /// <summary>Asks for an <see cref="OnlineStatusUpdate"/>.</summary>
    RequestMaxUnlockedCourt,
}

/// <summary>A message from one friend's game to another's. Its type decides whether the data is JSON or plain text.</summary>
public sealed record InGameMessage(InGameMessageType messageType = default, string data = "")
{
    /// <summary>Makes a message about a challenge.</summary>
    public static InGameMessage About(InGameMessageType kind, NotificationData notice, PvpRequestModel challenge) =>
        new(kind, Write(notice with { data = Write(challenge, DuelFormat.Default.PvpRequestModel) }, DuelFormat.Default.NotificationData));

    /// <summary>Reads a message. Returns null if the text isn't a valid one.</summary>
    public static InGameMessage? Read(string text) => Read(text, DuelFormat.Default.InGameMessage);

    public string Write() => Write(this, DuelFormat.Default.InGameMessage);

    /// <summary>Returns the challenge that the message is about, or null if there is none.</summary>
    public PvpRequestModel? ReadChallenge() =>
        Read(data, DuelFormat.Default.NotificationData) is { } notice ? Read(notice.data, DuelFormat.Default.PvpRequestModel) : null;

    public PvpMessage? ReadPvpMessage() => Read(data, DuelFormat.Default.PvpMessage);

    public FriendOnlineStatus? ReadStatus() => Read(data, DuelFormat.Default.FriendOnlineStatus);

    static string Write<T>(T content, JsonTypeInfo<T> format) => JsonSerializer.Serialize(content, format);

    static T? Read<T>(string text, JsonTypeInfo<T> format) where T : class
    {
        try
        {
            return JsonSerializer.Deserialize(text, format);
        }
        catch (JsonException)
        {
            // The text comes from another player's game, so it can be anything.
            return null;
        }
    }

    public static InGameMessage Of(PvpMessage message) => new(InGameMessageType.pvpMessage, Write(message, DuelFormat.Default.PvpMessage));

    public static InGameMessage Of(FriendOnlineStatus status) =>
        new(InGameMessageType.OnlineStatusUpdate, Write(status, DuelFormat.Default.FriendOnlineStatus));

    /// <summary>Makes the message that cancels the match to which a challenge has led.</summary>
    public static InGameMessage ConstructCancelPvp(string challenge) =>
        Of(new PvpMessage(PvpMessage.OnQuit, challenge: challenge)) with { messageType = InGameMessageType.FvsFQuit };
}

public enum InGameNotificationType { None, PvpRequest, PvpRequestRejected, Online, PvpRequestAccepted, TimeOut, PushNotification }

/// <summary>The envelope of a challenge and of the answers to it.</summary>
/// <param name="notificationPeriod">How long the challenge can be answered, in seconds. This version of the game doesn't read it.</param>
/// <param name="data">The challenge.</param>
public sealed record NotificationData(
    InGameNotificationType notificationType = default, int notificationPeriod = 0, string data = "",
    NotificationData.NotificationRespose notificationRespose = default)
{
    public enum NotificationRespose { Dismissed, PositiveAction, NegativeAction }
}

/// <summary>A challenge. Each answer contains the challenge that it answers.</summary>
public sealed record PvpRequestModel
{
    /// <summary>The name of the player who sent this message.</summary>
    public string userName { get; init; } = "";

    /// <summary>The name of the challenged player.</summary>
    public string FriendName { get; init; } = "";

    /// <summary>The user id of the challenger.</summary>
    public string userId { get; init; } = "";

    public string uiText { get; init; } = "";

    /// <summary>The key of a text. In a challenge and its acceptance, the court's fee follows after a hyphen.</summary>
    public string stageInfoUiText { get; init; } = "";

    /// <summary>"SendingRequest" in a challenge. In an answer, the user id of the player who accepts, or else "Rejected".</summary>
    public string rommName { get; init; } = "";

    /// <summary>The id of the court.</summary>
    public string satgeID { get; init; } = "";

    public bool timeout { get; init; }

    /// <summary>The user id of the challenged player.</summary>
    public string retryUserId { get; init; } = "";

    /// <summary>The challenge as it was first sent, as JSON.</summary>
    public string retryData { get; init; } = "";

    /// <summary>When the challenge was sent, in milliseconds of the server's clock. This is also the challenge's id.</summary>
    public string requestId { get; init; } = "";

    public NotificationResponse response { get; init; } = new();

    /// <summary>Returns the challenge with a copy of itself in <see cref="retryData"/>, ready to be sent for the first time.</summary>
    public PvpRequestModel Begin() => this with { retryData = JsonSerializer.Serialize(this, DuelFormat.Default.PvpRequestModel) };
}

public sealed record NotificationResponse(InGameNotificationType notificationType = default, bool response = false);

/// <param name="roomName">The room in which the sender waits; empty in messages that don't name one.</param>
/// <param name="challenge">
/// The id of the challenge that led to the match. Older games leave it empty, and mean the match that is being prepared.
/// </param>
public sealed record PvpMessage(string message = "", string roomName = "", string challenge = "")
{
    public const string OnPlayClick = "OnPlayClick";
    public const string OnRoomCreated = "OnRoomCreated";
    public const string OnQuit = "OnQuit";
}

/// <param name="userId">The user id of the friend who receives this.</param>
/// <param name="maxUnlockedRoomCount">How many courts the sender has reached.</param>
/// <param name="name">The sender's name.</param>
public sealed record FriendOnlineStatus(string userId = "", int maxUnlockedRoomCount = 1,
    PlayerStatus playerStatus = PlayerStatus.Online, string name = "");

[JsonSourceGenerationOptions(RespectNullableAnnotations = true)]
[JsonSerializable(typeof(InGameMessage))]
[JsonSerializable(typeof(NotificationData))]
[JsonSerializable(typeof(PvpRequestModel))]
[JsonSerializable(typeof(PvpMessage))]
[JsonSerializable(typeof(FriendOnlineStatus))]
sealed partial class DuelFormat : JsonSerializerContext;
