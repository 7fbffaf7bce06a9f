namespace Rimvale.Game;

/// <summary>How the connection with the other player stands. The numbers are those that both sides know.</summary>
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

    /// <summary>In a room, alone.</summary>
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

/// <summary>
/// The way to another player, through rooms for two. What goes wrong is told as a state, and never thrown.
/// </summary>
public abstract class Multiplayer : Component
{
    public MultiplayerState state { get; private set; }

    /// <summary>Told once for each change of the state.</summary>
    public Signal<Action<MultiplayerState>> OnMultiplayerStateChange { get; } = new();

    /// <summary>The other player's message, and the path of the ball that it may be about.</summary>
    public Signal<Action<string, RGBall.BallPath?>> OnMessageReceived { get; } = new();

    /// <summary>How a ball of the other player moves, by the number that they gave it.</summary>
    public Signal<Action<int, RGNetworkedBall.BallFullSnapShot>> OnBallState { get; } = new();

    /// <summary>The other player says that a match is over, and that they have won. It waits for <see cref="Finish"/> or <see cref="DisputeEnd"/>.</summary>
    public Signal<Action<MatchScores>> OnWinClaimed { get; } = new();

    /// <summary>How a match was played to its end. Both players hear the same.</summary>
    public Signal<Action<MatchScores>> OnFinished { get; } = new();

    /// <summary>Who is gone for good. Both players hear the same; nothing is told with it when the rooms couldn't be reached.</summary>
    public Signal<Action<RoomVerdict?>> OnDecided { get; } = new();

    /// <summary>Whether the other player can be reached.</summary>
    public abstract bool IsOtherThere { get; }

    /// <summary>Whether nothing comes, not even from the rooms.</summary>
    public abstract bool ReceivesNothing { get; }

    /// <summary>The game's connection, which outlives scenes.</summary>
    public static Multiplayer Of(MainGameHandler game) =>
        (game.Object.Find(nameof(Multiplayer)) ?? game.Object.Add(nameof(Multiplayer))) is var own && own.Find<Multiplayer>() is { } known
            ? known
            : own.Add(new RoomMultiplayerGame(game));

    /// <summary>Begins to connect. Rooms can be asked for once the state says so.</summary>
    public abstract void CheckAndCreateOrJoinMatch();

    public abstract void CreateRoom(string name);

    public abstract void JoinRoom(string name);

    /// <summary>Sends a message to the other player. All that travels is encrypted.</summary>
    /// <param name="callback">Told once: whether it went on to them.</param>
    public abstract void SendMessage(string message, Action<bool>? callback = null, RGBall.BallPath? path = null);

    /// <summary>Shows the other player how a ball moves, 10 to 20 times a second. It may get lost, and delays no message.</summary>
    public abstract void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state);

    /// <summary>Says how a match ended here. <see cref="OnFinished"/> tells both when that is settled.</summary>
    public abstract void Finish(MatchScores scores);

    /// <summary>Says that the match isn't over, whatever the other player claims. It counts for neither then.</summary>
    public abstract void DisputeEnd();

    /// <summary>Ends the connection.</summary>
    public virtual void Shutdown(MultiplayerState last) => SetMultiplayerState(last);

    public void SetMultiplayerState(MultiplayerState next)
    {
        if (next == state) return;
        state = next;
        OnMultiplayerStateChange.Tell?.Invoke(next);
    }
}
