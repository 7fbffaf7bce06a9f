using static Rimvale.Game.MultiplayerState;

namespace Rimvale.Game;

/// <summary>
/// The component that brings the player and a friend into the same match room. The challenger opens the room, and sends its name to the
/// friend until they have joined.
/// </summary>
public sealed class FriendMeeting(MainGameHandler game, FriendsWatch friends, FriendDuel duel, Multiplayer rooms) : Component
{
    /// <summary>The interval at which the room's name is sent again, in real seconds.</summary>
    const float BetweenWords = 2;

    /// <summary>
    /// How many seconds the player waits for the friend after the time to get ready is up. A friend who pressed Play at the last moment
    /// needs time to connect.
    /// </summary>
    const int Way = 10;

    protected override void OnCreated()
    {
        Listen(rooms.OnMultiplayerStateChange, OnMultiplayerStateChange);
        Run(Meet());
    }

    IEnumerator<Wait> Meet()
    {
        yield return Wait.Until(() => rooms.state == NetworkInitialized && duel.Room != "");
        // The room's name is also the match's id.
        game.match!.matchId = duel.Room;
        if (!duel.IsChallenger)
        {
            rooms.JoinRoom(duel.Room);
            yield break;
        }
        rooms.CreateRoom(duel.Room);
        yield return Wait.Until(() => rooms.state == ConnectedAsServer);
        var word = InGameMessage.Of(new PvpMessage(PvpMessage.OnRoomCreated, duel.Room, duel.Challenge));
        while (rooms.state == ConnectedAsServer)
        {
            friends.Send(duel.Friend, word);
            yield return Wait.RealSeconds(BetweenWords);
        }
    }

    protected override void OnFrame()
    {
        if (Clock.RealNow > duel.End + Way) game.playVsFriendsController.Fail();
    }

    void OnMultiplayerStateChange(MultiplayerState state)
    {
        if (state is ConnectionDropped or OpponentDisconnected or RoomDisconnectWithException or RoomCreateFailed or RoomJoinFailed)
            game.playVsFriendsController.Fail();
    }
}
