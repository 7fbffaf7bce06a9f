using static Rimvale.Game.MultiplayerState;

namespace Rimvale.Game;

/// <summary>Brings the player and a friend into one room. Who has challenged opens it, and tells the other one until they are there.</summary>
public sealed class FriendMeeting(MainGameHandler game, FriendDuel duel, Multiplayer rooms) : Component
{
    /// <summary>The real seconds after which the friend is told again.</summary>
    const float BetweenWords = 2;

    /// <summary>So much longer than both have to get ready the player waits. Who pressed Play in the last moment still has a way.</summary>
    const int Way = 10;

    protected override void OnCreated()
    {
        Listen(rooms.OnMultiplayerStateChange, OnMultiplayerStateChange);
        Run(Meet());
    }

    IEnumerator<Wait> Meet()
    {
        yield return Wait.Until(() => rooms.state == NetworkInitialized && duel.Room != "");
        // It is the match's name, too.
        game.match!.matchId = duel.Room;
        if (!duel.IsChallenger)
        {
            rooms.JoinRoom(duel.Room);
            yield break;
        }
        rooms.CreateRoom(duel.Room);
        yield return Wait.Until(() => rooms.state == ConnectedAsServer);
        var word = InGameMessage.Of(new PvpMessage(PvpMessage.OnRoomCreated, duel.Room, duel.Challenge)).Write();
        while (rooms.state == ConnectedAsServer)
        {
            game.chatServiceHelper.chatController.SendMessageToUser(duel.Friend, word);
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
