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

    void Expect(string next)
    {
        _games.RunUntil(() => _heard.Count > 0);
        Assert.Equal([next], _heard);
        _heard.Clear();
    }
}
