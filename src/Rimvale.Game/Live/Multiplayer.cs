namespace Rimvale.Game;

/// <summary>The state of the connection to the other player.</summary>
public enum MultiplayerState
{
    None,
    NoInternet,
    Connecting,
    MatchCreated,
    MatchCreationFailed,
    MatchJoined,
    MatchJoiningFailed,

    /// <summary>Rooms can be created and joined.</summary>
    NetworkInitialized,
    NetworkError,

    /// <summary>The player is alone in a room.</summary>
    ConnectedAsServer,
    ConnectedAsClient,

    /// <summary>Both players are in the room.</summary>
    ConnectionEstablished,
    ConnectionDropping,
    ConnectionDropped,
    ConnectionDroppingFailed,
    RelayConnected,
    RelayDisconnected,
    OpponentDisconnected,
    MessageSent,
    MessageSendingFailed,
    ConnectionReEstablished,
    InBackGround,
    OpponentInBackGround,
    RoomDisconnectWithException,
    RoomCreateFailed,
    RoomJoinFailed,
    RoomCreated,
}

/// <summary>The connection to another player, through a match room for two. Errors are reported as a state, never thrown.</summary>
public abstract class Multiplayer : Component
{
    public MultiplayerState state { get; private set; }

    /// <summary>Raised once for each change of the state.</summary>
    public Signal<Action<MultiplayerState>> OnMultiplayerStateChange { get; } = new();

    /// <summary>Raised for each message of the other player, with the path of a ball if the message contains one.</summary>
    public Signal<Action<string, RGBall.BallPath?>> OnMessageReceived { get; } = new();

    /// <summary>
    /// Raised when the position and movement of one of the other player's balls arrive. The number is the ball's id in their game, or 0 for
    /// a heartbeat, which has no ball.
    /// </summary>
    public Signal<Action<int, RGNetworkedBall.BallFullSnapShot>> OnBallState { get; } = new();

    /// <summary>
    /// Raised when the other player's game claims to have won a match. Reply with <see cref="Finish"/>, or with <see cref="DisputeEnd"/> if
    /// the match isn't over in the player's game.
    /// </summary>
    public Signal<Action<MatchScores>> OnWinClaimed { get; } = new();

    /// <summary>Raised when the final scores of a match are settled. Both players get the same result.</summary>
    public Signal<Action<MatchScores>> OnFinished { get; } = new();

    /// <summary>
    /// Raised when the room has ended, with the server's verdict on who has left for good. The verdict is null if the player couldn't get
    /// back into the room.
    /// </summary>
    public Signal<Action<RoomVerdict?>> OnDecided { get; } = new();

    /// <summary>Whether the other player can be reached.</summary>
    public abstract bool IsOtherThere { get; }

    /// <summary>Whether the connection to the server is lost, or seems to be because no packets arrive.</summary>
    public abstract bool ReceivesNothing { get; }

    /// <summary>Returns the game's connection, which outlives scenes. The first call creates it.</summary>
    public static Multiplayer Of(MainGameHandler game) =>
        (game.Object.Find(nameof(Multiplayer)) ?? game.Object.Add(nameof(Multiplayer))) is var own && own.Find<Multiplayer>() is { } known
            ? known
            : own.Add(new RoomMultiplayerGame(game));

    /// <summary>Starts to connect. Rooms can be created and joined from <see cref="MultiplayerState.NetworkInitialized"/> on.</summary>
    public abstract void CheckAndCreateOrJoinMatch();

    public abstract void CreateRoom(string name);

    public abstract void JoinRoom(string name);

    /// <summary>Sends an encrypted message to the other player.</summary>
    /// <param name="callback">Called once, with whether the server has passed the message on to the other player.</param>
    public abstract void SendMessage(string message, Action<bool>? callback = null, RGBall.BallPath? path = null);

    /// <summary>
    /// Sends a ball's position and movement once. A flying ball's state is sent 10 to 20 times a second: it can get lost, but it never
    /// delays messages.
    /// </summary>
    public abstract void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state);

    /// <summary>Reports how a match ended in the player's game. <see cref="OnFinished"/> is raised once the result is settled.</summary>
    public abstract void Finish(MatchScores scores);

    /// <summary>
    /// Reports that the match isn't over, although the other player claims to have won. It then counts for neither player.
    /// </summary>
    public abstract void DisputeEnd();

    /// <summary>Closes the connection.</summary>
    /// <param name="last">The state from then on.</param>
    public virtual void Shutdown(MultiplayerState last) => SetMultiplayerState(last);

    public void SetMultiplayerState(MultiplayerState next)
    {
        if (next == state) return;
        state = next;
        OnMultiplayerStateChange.Listeners?.Invoke(next);
    }
}
