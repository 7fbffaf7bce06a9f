using static Rimvale.Game.MultiplayerState;

namespace Rimvale.Game;

/// <summary>What a <see cref="RoomConnection"/> tells of itself.</summary>
public enum RoomConnectState
{
    kNone,
    kConnecting,
    kMatchCreated,
    kMatchCreationFailed,
    kLeftRoom,
    kMatchJoiningFailed,
    kNetworkInitialized,
    kNetworkError,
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

    /// <summary>The line is gone. It follows every failure that ends one.</summary>
    kDisconnect,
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

static class RoomConnectStates
{
    /// <summary>What the match makes of it, if anything.</summary>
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
