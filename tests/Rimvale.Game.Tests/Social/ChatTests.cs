namespace Rimvale.Game.Tests;

public sealed class ChatTests : IDisposable
{
    readonly LiveGames _games = new();
    readonly List<string> _heard = [];

    public void Dispose() => _games.Dispose();

    [Fact]
    public void Friends_see_each_others_status_and_can_exchange_messages()
    {
        var (ann, ben) = (_games.Players[0], _games.Players[1]);
        var (annsChat, bensChat) = (ann.Root.chatServiceHelper.chatController, ben.Root.chatServiceHelper.chatController);
        var id = ben.Root.gameSessionManager.UserID;
        annsChat.OnFriendsStatusChange.Add((friend, status) => _heard.Add($"{friend == id} {status}"));
        annsChat.OnPrivateMessageReceived.Add((friend, text) => _heard.Add($"{friend == id} {text}"));
        // Ann can follow players before she is connected. The server is told later.
        Assert.False(annsChat.AddFriends([id, "nobody"]));
        _games.RunFor(0.2);
        Assert.False(annsChat.isChatConnected);

        ann.Root.fbManager.Login("Ann", "a password");
        Expect("True Offline");
        ben.Root.fbManager.Login("Ben", "a password");
        Expect("True Online");
        bensChat.ChangePlayerStatus(PlayerStatus.Playing);
        Expect("True Playing");
        bensChat.SendMessageToUser(ann.Root.gameSessionManager.UserID, "{\"a\":\"ü,:\"}");
        Expect("True {\"a\":\"ü,:\"}");

        // After a lost connection, and after a restart of the server, Ann receives Ben's status again. If he changes it while he
        // is disconnected, it is sent later.
        ann.Line.IsCut = true;
        _games.RunUntil(() => !annsChat.isChatConnected);
        ann.Line.IsCut = false;
        Expect("True Playing");
        _games.RestartServer();
        _games.RunUntil(() => !bensChat.isChatConnected);
        bensChat.ChangePlayerStatus(PlayerStatus.Away);
        _games.RunUntil(() => _heard.Contains("True Away"));
        _heard.Clear();

        ben.Root.fbManager.Logout();
        Expect("True Offline");
        Assert.False(bensChat.isChatConnected);
    }

    [Fact]
    public void A_friend_who_sends_hundreds_of_requests_does_not_disturb_the_players_chat()
    {
        _games.Add(2);
        _games.RunUntil(() => _games.Players.TrueForAll(static player => player.Root.runTimeInfoHandler.launchOperationsCompleted));
        var (ann, ben, cleo) = (_games.Players[0].Root, _games.Players[1].Root, _games.Players[2].Root);
        foreach (var (player, name) in new[] { (ann, "Ann"), (ben, "Ben"), (cleo, "Cleo") }) player.fbManager.Login(name, "a password");
        _games.RunUntil(() => _games.Players.TrueForAll(static player => player.Root.chatServiceHelper.chatController.isChatConnected));
        var benId = ben.gameSessionManager.UserID;
        // Ben's game learns about each new friend at once.
        var opened = ben.Host.Clock.RealNow;
        foreach (var friend in new[] { ann, cleo })
        {
            Assert.NotNull(_games.Ask<VdFriendInfo?>(tell =>
                friend.teamAPIHandler.AddFriendToUser(benId, ben.PlayerIdentity.FriendCode, tell)));
            _games.RunUntil(() => ben.FriendRecords.FindPlayer(friend.gameSessionManager.UserID) is not null);
        }
        Assert.InRange(ben.Host.Clock.RealNow - opened, 0, 15);
        var (annsChat, bensChat, cleosChat) =
            (ann.chatServiceHelper.chatController, ben.chatServiceHelper.chatController, cleo.chatServiceHelper.chatController);
        // Ben's game answers its friends' requests.
        annsChat.OnPrivateMessageReceived.Add((_, text) => _heard.Add(text));
        _games.RunUntil(() =>
        {
            Request();
            return _heard.Count > 0;
        });

        var (lost, received, hello) = (0, 0, new InGameMessage(InGameMessageType.Message, "Hello").Write());
        bensChat.OnConnectionLost.Add(() => lost++);
        cleosChat.OnPrivateMessageReceived.Add((_, text) => received += text == hello ? 1 : 0);
        for (var i = 0; i < 25; i++)
        {
            for (var repeated = 0; repeated < 20; repeated++) Request();
            Assert.True(bensChat.SendMessageToUser(cleo.gameSessionManager.UserID, hello));
            _games.RunForReal(0.2);
        }
        _games.RunUntil(() => received == 25);
        Assert.Equal(0, lost);

        void Request() =>
            annsChat.SendMessageToUser(benId, new InGameMessage(InGameMessageType.RequestMaxUnlockedCourt, "MaxUnlockedCourt").Write());
    }

    void Expect(string next)
    {
        _games.RunUntil(() => _heard.Count > 0);
        Assert.Equal([next], _heard);
        _heard.Clear();
    }
}
