using System.Text.Json;

namespace Rimvale.Game.Tests;

public sealed class FriendRecordsTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_friend_keeps_their_id_when_they_sign_in_unless_another_friend_plays_the_saved_game_with_that_id()
    {
        Load(new VdFriendInfo("old game", profileName: "Cleo", playerId: "old game"));
        Load(new VdFriendInfo("Cleo's account", profileName: "Cleo", playerId: "old game"));
        Assert.Equal(["old game"], Ids());

        _game.Root.friendsList.UpdateStatus("Cleo's account", PlayerStatus.Online);

        // Cleo has linked another saved game. Somebody else goes on with the old one, and becomes the player's friend.
        Load(new("Cleo's account", profileName: "Cleo", playerId: "new game"), new("old game", profileName: "Dan", playerId: "old game"));
        Assert.Equal(["Cleo's account", "old game"], Ids());
        Assert.Equal([true, false], Ids().Select(_game.Root.friendsList.IsFriendOnline));
    }

    IEnumerable<string> Ids() => _game.Root.FriendRecords.Friends!.Select(static friend => friend.Id);

    void Load(params VdFriendInfo[] friends)
    {
        _game.Server.Answer = _ => (200, JsonSerializer.Serialize(new FriendsModel([], friends)));
        var isLoaded = false;
        _game.Root.FriendRecords.Load(isRead => isLoaded = isRead);
        _game.RunUntil(() => isLoaded);
    }
}
