using System.Text;

namespace Rimvale.Game;

/// <summary>
/// The player's only connection to the chat: how friends are, and what two say to each other. People go by their user ids there. A lost line comes back at
/// once, and when that fails, after pauses that grow.
/// </summary>
public sealed class ChatController(MainGameHandler game)
{
    /// <summary>The seconds before each attempt to come back.</summary>
    static readonly double[] Pauses = [0, 1, 2, 5, 10, 20];

    /// <summary>After so many seconds a line counts as a good one.</summary>
    const double Steady = 10;

    readonly HashSet<string> _friends = [];
    ChatConnection? _connection;
    PlayerStatus _status = PlayerStatus.Online;
    int _attempts;
    double _nextAttempt;
    double _openSince;
    double _rested;

    /// <summary>
    /// How often any request had reached the server when the connection was lost. Null if the server itself has just closed it.
    /// </summary>
    int? _contacts;

    /// <summary>Whether the player may be there, which is while they are signed in.</summary>
    public bool canChatInit { get; private set; }

    public bool isChatConnected => _connection is { IsOpen: true, IsOver: false };

    public Signal<Action> OnConnectionSuccess { get; } = new();

    /// <summary>The connection has ended. Until there is another one, nobody knows how the friends are.</summary>
    public Signal<Action> OnConnectionLost { get; } = new();

    /// <summary>A friend's id and how they are now. After each connection it tells so of all.</summary>
    public Signal<Action<string, PlayerStatus>> OnFriendsStatusChange { get; } = new();

    /// <summary>The sender's id, and the text.</summary>
    public Signal<Action<string, string>> OnPrivateMessageReceived { get; } = new();

    /// <summary>The player's team, and a new line there.</summary>
    public Signal<Action<string, MessagesDataInfo>> TeamMessgeRecived { get; } = new();

    /// <summary>The player is in another team, has another role there, a letter or a gift. The server knows what it is.</summary>
    public Signal<Action> OnTeamNews { get; } = new();

    /// <summary>The player's address for push messages. It comes after each connection.</summary>
    public Signal<Action<string>> OnTokenReceived { get; } = new();

    public Signal<Action<PushMessage>> OnPushReceived { get; } = new();

    double Now => game.Host.Clock.RealNow + _rested;

    /// <summary>Whether the server may be reachable again: the pause is over, or a request has got there meanwhile.</summary>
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

    /// <summary>Hears what has come since the last time. To be called each frame.</summary>
    public void OnUpdate()
    {
        if (!canChatInit || (_connection is null && !CanConnect)) return;
        var connection = _connection ??= new(new(game.Servers.RoomsAddress), game.PlayerIdentity, Hear);
        connection.Poll();
        // Whoever heard something may have ended it.
        if (connection == _connection && connection.IsOver) OnDisconnected(connection);
    }

    /// <summary>The same while the window is minimised, which is when friends call.</summary>
    public void OnRested(float seconds)
    {
        _rested += seconds;
        OnUpdate();
    }

    /// <summary>Follows these from now on.</summary>
    /// <returns>Whether somebody new is among them, and the server knows.</returns>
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

    /// <summary>Sends a text to somebody who is connected now. It may get lost when either connection breaks.</summary>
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
                OnConnectionSuccess.Tell?.Invoke();
                break;
            case RoomMessageType.Status when content is [var status, .. var id]:
                OnFriendsStatusChange.Tell?.Invoke(Encoding.UTF8.GetString(id), (PlayerStatus)status);
                break;
            case RoomMessageType.Say when ChatMessage.Read(content) is var (sender, text):
                OnPrivateMessageReceived.Tell?.Invoke(sender, text);
                break;
            case RoomMessageType.TeamLine when ChatMessage.Read(content) is var (team, text) && MessagesDataInfo.Read(text) is { } line:
                TeamMessgeRecived.Tell?.Invoke(team, line);
                break;
            case RoomMessageType.TeamNews:
                OnTeamNews.Tell?.Invoke();
                break;
            case RoomMessageType.PushToken:
                OnTokenReceived.Tell?.Invoke(Encoding.UTF8.GetString(content));
                break;
            case RoomMessageType.Push when PushMessage.Read(content) is { } push:
                OnPushReceived.Tell?.Invoke(push);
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
        // A server that lets the player in only to send them away again isn't asked without end.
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
        if (wasOpen) OnConnectionLost.Tell?.Invoke();
    }
}
