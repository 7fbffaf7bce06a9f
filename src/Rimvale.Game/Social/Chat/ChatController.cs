using System.Text;

namespace Rimvale.Game;

/// <summary>
/// The player's only connection to the chat, which carries messages and the friends' status. It identifies players by their user ids. When
/// the connection is lost, it reconnects at once, and after failures with increasing pauses.
/// </summary>
public sealed class ChatController(MainGameHandler game)
{
    /// <summary>The seconds before each attempt to reconnect.</summary>
    static readonly double[] Pauses = [0, 1, 2, 5, 10, 20];

    /// <summary>A connection that lasts longer than this many seconds counts as stable.</summary>
    const double Steady = 10;

    readonly HashSet<string> _friends = [];
    ChatConnection? _connection;
    PlayerStatus _status = PlayerStatus.Online;
    int _attempts;
    double _nextAttempt;
    double _openSince;
    double _rested;

    /// <summary>
    /// The value of <see cref="InternetValidator.Contacts"/> when the connection was lost or the last attempt failed. Null if the server
    /// closed the connection soon after accepting it.
    /// </summary>
    int? _contacts;

    /// <summary>Whether to keep a connection. This is the case while the player is signed in.</summary>
    public bool canChatInit { get; private set; }

    public bool isChatConnected => _connection is { IsOpen: true, IsOver: false };

    public Signal<Action> OnConnectionSuccess { get; } = new();

    /// <summary>The connection has ended. Until the next one, the friends' status is unknown.</summary>
    public Signal<Action> OnConnectionLost { get; } = new();

    /// <summary>The id and current status of a friend or team member. Raised for all after each connect, then for each change.</summary>
    public Signal<Action<string, PlayerStatus>> OnFriendsStatusChange { get; } = new();

    /// <summary>The sender's id, and the text.</summary>
    public Signal<Action<string, string>> OnPrivateMessageReceived { get; } = new();

    /// <summary>The id of the player's team, and a new line in its chat.</summary>
    public Signal<Action<string, MessagesDataInfo>> TeamMessgeRecived { get; } = new();

    /// <summary>
    /// The player's team, a role in it, their mail or their gifts have changed, or a team has refused to let them in. The message doesn't
    /// say which, so ask the server.
    /// </summary>
    public Signal<Action> OnTeamNews { get; } = new();

    /// <summary>The player's token for push messages. The server sends it after each connect.</summary>
    public Signal<Action<string>> OnTokenReceived { get; } = new();

    public Signal<Action<PushMessage>> OnPushReceived { get; } = new();

    double Now => game.Host.Clock.RealNow + _rested;

    /// <summary>Whether to try to reconnect: the pause is over, or another request has reached the server meanwhile.</summary>
    bool CanConnect => Now >= _nextAttempt || (_contacts is { } before && before != game.InternetValidator.Contacts);

    /// <summary>Connects with the next frame, and stays connected until <see cref="DisConnect"/>.</summary>
    public void Connect()
    {
        if (!canChatInit) (canChatInit, _attempts, _nextAttempt) = (true, 0, 0);
    }

    public void DisConnect()
    {
        canChatInit = false;
        End();
    }

    /// <summary>Connects if necessary, and handles the messages that have arrived. Must be called each frame.</summary>
    public void OnUpdate()
    {
        if (!canChatInit || (_connection is null && !CanConnect)) return;
        var connection = _connection ??= new(new(game.Servers.RoomsAddress), game.PlayerIdentity, Hear);
        connection.Poll();
        // A listener may have closed the connection while it handled a message.
        if (connection == _connection && connection.IsOver) OnDisconnected(connection);
    }

    /// <summary>
    /// Does the same as <see cref="OnUpdate"/> while the window is minimised, so that friends can still reach the player.
    /// </summary>
    public void OnRested(float seconds)
    {
        _rested += seconds;
        OnUpdate();
    }

    /// <summary>Subscribes to the status of these players.</summary>
    /// <returns>Whether at least one of them is new and the server was told.</returns>
    public bool AddFriends(IEnumerable<string> userIds)
    {
        string[] added = [.. userIds.Where(id => id != "" && _friends.Add(id))];
        return added.Length > 0 && Follow(added);
    }

    public void ChangePlayerStatus(PlayerStatus status)
    {
        _status = status;
        if (isChatConnected) _connection!.Send(RoomMessageType.Status, [(byte)status]);
    }

    /// <summary>Sends a text to another player, who must be connected. It may get lost if either player's connection breaks.</summary>
    /// <returns>Whether there is a connection to send it on.</returns>
    public bool SendMessageToUser(string userId, string text)
    {
        if (isChatConnected) _connection!.Send(RoomMessageType.Say, new ChatMessage(userId, text).Write());
        return isChatConnected;
    }

    void Hear(RoomMessageType call, byte[] content)
    {
        switch (call)
        {
            case RoomMessageType.Welcome:
                _openSince = Now;
                ChangePlayerStatus(_status);
                Follow(_friends);
                OnConnectionSuccess.Listeners?.Invoke();
                break;
            case RoomMessageType.Status when content is [var status, .. var id]:
                OnFriendsStatusChange.Listeners?.Invoke(Encoding.UTF8.GetString(id), (PlayerStatus)status);
                break;
            case RoomMessageType.Say when ChatMessage.Read(content) is var (sender, text):
                OnPrivateMessageReceived.Listeners?.Invoke(sender, text);
                break;
            case RoomMessageType.TeamLine when ChatMessage.Read(content) is var (team, text) && MessagesDataInfo.Read(text) is { } line:
                TeamMessgeRecived.Listeners?.Invoke(team, line);
                break;
            case RoomMessageType.TeamNews:
                OnTeamNews.Listeners?.Invoke();
                break;
            case RoomMessageType.PushToken:
                OnTokenReceived.Listeners?.Invoke(Encoding.UTF8.GetString(content));
                break;
            case RoomMessageType.Push when PushMessage.Read(content) is { } push:
                OnPushReceived.Listeners?.Invoke(push);
                break;
            default:
                Log.Error($"The chat sent something that can't be read: {call}, {content.Length} bytes.");
                break;
        }
    }

    bool Follow(IReadOnlyCollection<string> ids)
    {
        if (isChatConnected && ids.Count > 0) _connection!.Send(RoomMessageType.Follow, Encoding.UTF8.GetBytes(string.Join(',', ids)));
        return isChatConnected;
    }

    void OnDisconnected(ChatConnection connection)
    {
        // If the server accepts the player only to disconnect them soon, keep increasing the pauses.
        var isSentAway = connection.IsOpen && Now - _openSince <= Steady;
        if (connection.IsOpen && !isSentAway) _attempts = 0;
        _contacts = isSentAway ? null : game.InternetValidator.Contacts;
        _nextAttempt = Now + Pauses[Math.Min(_attempts++, Pauses.Length - 1)];
        End();
    }

    void End()
    {
        if (_connection is not { } connection) return;
        var wasOpen = connection.IsOpen;
        _connection = null;
        connection.End();
        if (wasOpen) OnConnectionLost.Listeners?.Invoke();
    }
}
