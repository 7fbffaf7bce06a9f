using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Game;

/// <summary>What friends' games tell each other. Some kinds are never sent.</summary>
public enum InGameMessageType
{
    Notification,
    Message,

    /// <summary>How far the sender has come, as <see cref="FriendOnlineStatus"/>.</summary>
    OnlineStatusUpdate,

    /// <summary>What happens on the way to a match that both have agreed on, as <see cref="PvpMessage"/>.</summary>
    pvpMessage,

    /// <summary>The sender won't come to that match.</summary>
    FvsFQuit,
    FriendsData,
    FriendWaiting,
    FriendQuitMatch,
    FriendOnlineStatusChanged,

    /// <summary>A challenge, as a <see cref="NotificationData"/>. So are the three answers to it.</summary>
    PvpRequest,
    PvpAccepted,
    PvpRejected,
    PvpTimeOut,

    /// <summary>The challenge with this id waits no longer: the sender has taken it back, or has got the answer.</summary>
    FvsFForceQuit,

    /// <summary>A challenge that reaches who isn't looking.</summary>
    PushNotification,

    /// <summary>Asks for an <see cref="OnlineStatusUpdate"/>.</summary>
    RequestMaxUnlockedCourt,
}

/// <summary>A message from one friend's game to another's. Its content is JSON in a text, or a plain text, as its kind says.</summary>
public sealed record InGameMessage(InGameMessageType messageType = default, string data = "")
{
    /// <summary>Makes a message about a challenge.</summary>
    public static InGameMessage About(InGameMessageType kind, NotificationData notice, PvpRequestModel challenge) =>
        new(kind, Write(notice with { data = Write(challenge, DuelFormat.Default.PvpRequestModel) }, DuelFormat.Default.NotificationData));

    /// <summary>Reads a message, or answers nothing when it is none.</summary>
    public static InGameMessage? Read(string text) => Read(text, DuelFormat.Default.InGameMessage);

    public string Write() => Write(this, DuelFormat.Default.InGameMessage);

    /// <summary>The challenge that the message is about.</summary>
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
            // Anybody can send anything.
            return null;
        }
    }

    public static InGameMessage Of(PvpMessage message) => new(InGameMessageType.pvpMessage, Write(message, DuelFormat.Default.PvpMessage));

    public static InGameMessage Of(FriendOnlineStatus status) =>
        new(InGameMessageType.OnlineStatusUpdate, Write(status, DuelFormat.Default.FriendOnlineStatus));

    /// <summary>Tells that the player won't come to the match that a challenge has led to.</summary>
    public static InGameMessage ConstructCancelPvp(string challenge) =>
        Of(new PvpMessage(PvpMessage.OnQuit, challenge: challenge)) with { messageType = InGameMessageType.FvsFQuit };
}

public enum InGameNotificationType { None, PvpRequest, PvpRequestRejected, Online, PvpRequestAccepted, TimeOut, PushNotification }

/// <summary>The envelope of a challenge and of the answers to it.</summary>
/// <param name="notificationPeriod">The seconds that it is shown.</param>
/// <param name="data">The challenge.</param>
public sealed record NotificationData(
    InGameNotificationType notificationType = default, int notificationPeriod = 0, string data = "",
    NotificationData.NotificationRespose notificationRespose = default)
{
    public enum NotificationRespose { Dismissed, PositiveAction, NegativeAction }
}

/// <summary>A challenge. Each answer has the one that it answers.</summary>
public sealed record PvpRequestModel
{
    /// <summary>Who wrote it last.</summary>
    public string userName { get; init; } = "";

    /// <summary>Who is challenged.</summary>
    public string FriendName { get; init; } = "";

    /// <summary>Who challenges.</summary>
    public string userId { get; init; } = "";

    public string uiText { get; init; } = "";

    /// <summary>The key of a text, and in a challenge also the fee.</summary>
    public string stageInfoUiText { get; init; } = "";

    /// <summary>Says how the challenge stands.</summary>
    public string rommName { get; init; } = "";

    /// <summary>The court.</summary>
    public string satgeID { get; init; } = "";

    public bool timeout { get; init; }

    /// <summary>Who is challenged.</summary>
    public string retryUserId { get; init; } = "";

    /// <summary>The challenge as it was sent first.</summary>
    public string retryData { get; init; } = "";

    /// <summary>When it was sent, in milliseconds of the server's clock. The challenge is known by it.</summary>
    public string requestId { get; init; } = "";

    public NotificationResponse response { get; init; } = new();

    /// <summary>The same challenge as it goes out for the first time.</summary>
    public PvpRequestModel Begin() => this with { retryData = JsonSerializer.Serialize(this, DuelFormat.Default.PvpRequestModel) };
}

public sealed record NotificationResponse(InGameNotificationType notificationType = default, bool response = false);

/// <param name="roomName">Where the sender waits, if they say so.</param>
/// <param name="challenge">
/// The id of the challenge that led to the match. Older games leave it empty, and mean the match that is being prepared.
/// </param>
public sealed record PvpMessage(string message = "", string roomName = "", string challenge = "")
{
    public const string OnPlayClick = "OnPlayClick";
    public const string OnRoomCreated = "OnRoomCreated";
    public const string OnQuit = "OnQuit";
}

/// <param name="userId">Whom it is told.</param>
/// <param name="maxUnlockedRoomCount">How many courts the sender has reached.</param>
/// <param name="name">The sender's.</param>
public sealed record FriendOnlineStatus(string userId = "", int maxUnlockedRoomCount = 1,
    PlayerStatus playerStatus = PlayerStatus.Online, string name = "");

[JsonSourceGenerationOptions(RespectNullableAnnotations = true)]
[JsonSerializable(typeof(InGameMessage))]
[JsonSerializable(typeof(NotificationData))]
[JsonSerializable(typeof(PvpRequestModel))]
[JsonSerializable(typeof(PvpMessage))]
[JsonSerializable(typeof(FriendOnlineStatus))]
sealed partial class DuelFormat : JsonSerializerContext;
