/*
 * Names what a RoomConnection reports and converts it to the state that Multiplayer takes on.
 * RoomConnection raises the values through OnRoomStateChange, and Translate maps them one at a
 * time, without keeping any state. A value that has no arm in the switch, such as a timeout, gives
 * null, and so does a newly added one until it gets an arm.
 */
using static Rimvale.Game.MultiplayerState;

namespace Rimvale.Game;

/// <summary>The states and events that a <see cref="RoomConnection"/> reports.</summary>
public enum RoomConnectState
{
    /// <summary>
    /// Passed to End when there is no error to report, so that listeners get only kDisconnect.
    /// </summary>
    kNone,
    kConnecting,
    kMatchCreated,
    kMatchCreationFailed,
    kLeftRoom,
    kMatchJoiningFailed,
    /// <summary>
    /// Raised by the server's welcome, before which room requests are ignored. After a lost
    /// connection the seat is reclaimed instead, without this event.
    /// </summary>
    kNetworkInitialized,
    kNetworkError,
    /// <summary>
    /// The player is seated but the other one is absent, which can also happen on a return.
    /// </summary>
    kConnectedAsServer,
    kConnectedAsClient,
    kConnectionEstablished,
    kConnectionDropping,
    kConnectionDropped,
    kConnectionDroppingFailed,
    kOpponentDisconnected,
    kMessageSent,
    kMessageSendingFailed,
    kRelayConnected,
    kRelayDisconnected,

    /// <summary>The connection is lost or has ended. If an error has ended it, that error is reported first.</summary>
    kDisconnect,
    /// <summary>
    /// Raised only if no seat was held. Otherwise kDisconnect comes alone and reconnecting starts.
    /// </summary>
    kDisconnectByServerTimeout,
    kDisconnectByClientTimeout,
    kDisconnecMaxCCUReached,
    kSearchTimeout,
    kSearchFinished,
    kSearchStopped,
    kRoomCreateFailed,
    kRoomJoinFailed,
    kRoomCreated,
}

/// <summary>
/// kConnectionEstablished and kSearchFinished give the same state, so a result can't be mapped
/// back.
/// </summary>
static class RoomConnectStates
{
    /// <summary>Returns the state to which <see cref="Multiplayer"/> changes, or null if its state stays the same.</summary>
    public static MultiplayerState? Translate(this RoomConnectState state) => state switch
    {
        RoomConnectState.kConnecting => Connecting,
        RoomConnectState.kMatchCreated => MatchCreated,
        RoomConnectState.kMatchCreationFailed => MatchCreationFailed,
        RoomConnectState.kMatchJoiningFailed => MatchJoiningFailed,
        RoomConnectState.kNetworkInitialized => NetworkInitialized,
        RoomConnectState.kNetworkError => NetworkError,
        RoomConnectState.kConnectedAsServer => ConnectedAsServer,
        RoomConnectState.kConnectedAsClient => ConnectedAsClient,
        RoomConnectState.kConnectionEstablished or RoomConnectState.kSearchFinished => ConnectionEstablished,
        RoomConnectState.kConnectionDropping => ConnectionDropping,
        RoomConnectState.kConnectionDropped => ConnectionDropped,
        RoomConnectState.kOpponentDisconnected => OpponentDisconnected,
        RoomConnectState.kMessageSent => MessageSent,
        RoomConnectState.kMessageSendingFailed => MessageSendingFailed,
        RoomConnectState.kRelayConnected => RelayConnected,
        RoomConnectState.kRelayDisconnected => RelayDisconnected,
        RoomConnectState.kDisconnect => RoomDisconnectWithException,
        RoomConnectState.kRoomCreateFailed => RoomCreateFailed,
        RoomConnectState.kRoomJoinFailed => RoomJoinFailed,
        RoomConnectState.kRoomCreated => RoomCreated,
        _ => null,
    };
}
