/*
 * Links a match to the server's rooms through one RoomConnection at a time, which
 * CheckAndCreateOrJoinMatch makes and Leave drops. Calls from the match go on to that connection,
 * and what it reports goes to the listeners of the base class while OnFrame polls it. Without a
 * connection, calls do nothing, except that SendMessage reports false. The ends of dropped
 * connections gather in _farewell, which OnDestroyed waits for.
 */
namespace Rimvale.Game;

/// <summary>The connection to another player through the rooms of the game's server.</summary>
public sealed class RoomMultiplayerGame(MainGameHandler game) : Multiplayer
{
    /// <summary>
    /// Null before the first CheckAndCreateOrJoinMatch and again after Leave.
    /// </summary>
    RoomConnection? _connection;
    Task _farewell = Task.CompletedTask;

    public override bool IsOtherThere => _connection is { IsOtherThere: true };

    /// <summary>
    /// Also true without a connection, because null fails the inner pattern; it takes a connection
    /// whose own value is false to make this false.
    /// </summary>
    public override bool ReceivesNothing => _connection is not { ReceivesNothing: false };

    public override void CheckAndCreateOrJoinMatch()
    {
        Leave();
        // A local variable, so that the handler can tell an earlier connection's state changes from this one's.
        var connection = _connection = new(game.PlayerIdentity.Account, game.PlayerIdentity.CreateRoomCipher);
        connection.OnRoomStateChange.Add(state =>
        {
            // A state for which Translate gives null leaves the current multiplayer state as it
            // is.
            if (connection == _connection && state.Translate() is { } next) SetMultiplayerState(next);
        });
        connection.OnRoomMessageReceived.Add((text, path) => OnMessageReceived.Listeners?.Invoke(text, path));
        connection.OnBallState.Add((ball, state) => OnBallState.Listeners?.Invoke(ball, state));
        connection.OnWinClaimed.Add(scores => OnWinClaimed.Listeners?.Invoke(scores));
        connection.OnFinished.Add(scores => OnFinished.Listeners?.Invoke(scores));
        connection.OnDecided.Add(verdict => OnDecided.Listeners?.Invoke(verdict));
        var rooms = new Uri(game.Servers.RoomsAddress);
        // Connecting comes after all handlers are added, so that nothing the connection reports
        // finds them missing.
        connection.Connect(rooms.DnsSafeHost, rooms.Port);
    }

    public override void CreateRoom(string name) => _connection?.CreateRoom(name);

    public override void JoinRoom(string name) => _connection?.JoinRoom(name);

    public override void SendMessage(string message, Action<bool>? callback = null, RGBall.BallPath? path = null)
    {
        if (_connection is null) callback?.Invoke(false);
        else _connection.Send(message, path, callback);
    }

    public override void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state) => _connection?.SendBallState(ball, state);

    public override void Finish(MatchScores scores) => _connection?.Finish(scores);

    public override void DisputeEnd() => _connection?.DisputeEnd();

    public override void Shutdown(MultiplayerState last)
    {
        // Leaving first clears the field, so a state that the old connection still reports can't
        // replace the last one.
        Leave();
        base.Shutdown(last);
    }

    protected override void OnFrame() => _connection?.Poll();

    protected override void OnPaused() => _connection?.SetAway(true);

    protected override void OnResumed(TimeSpan away) => _connection?.SetAway(false);

    protected override void OnDestroyed()
    {
        Leave();
        // The game may be quitting. Wait, or the last messages wouldn't be sent.
        _farewell.Wait();
    }

    void Leave()
    {
        if (_connection is not { } connection) return;
        // Cleared before Disconnect runs, so that state changes raised during it already fail the
        // handler's comparison.
        _connection = null;
        // An earlier connection may still be sending its last messages.
        _farewell = Task.WhenAll(_farewell, connection.Disconnect());
    }
}
