namespace Rimvale.Game.Tests;

public sealed class FriendNotesTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_friends_gift_counts_for_a_day()
    {
        var notes = _game.Root.friendNotes;
        notes.AddAndSaveToSession("ann");
        Assert.Equal((true, false), (notes.DidUserSentGift("ann"), notes.DidUserSentGift("bob")));
        notes.UpdateFbAcceptAndSave("ann", isTimerCompleted: false);
        Assert.False(notes.DidUserSentGift("ann"));
        Assert.Equal(2, notes.CheckFBGiftAccept("ann")!.count);
        notes.RemoveFbAcceptAndSave("ann");
        Assert.Null(notes.CheckFBGiftAccept("ann"));
    }

    [Fact]
    public void What_an_older_game_noted_is_carried_over_once()
    {
        _game.Session.userLocalDB.gameLocalData.friendsMatchesResultList.Add(new() { userId = "ann", matchResult = "won" });
        var notes = new FriendNotes(_game.Root);
        Assert.Single(notes.GetPreviousMatchesInfo("ann"));
        notes.AddFriendMatchResult(new() { userId = "bob", matchResult = "lost" });

        _game.Session.userLocalDB.gameLocalData.friendsMatchesResultList.Clear();
        var later = new FriendNotes(_game.Root);
        Assert.Equal(["won", "lost"], [later.GetPreviousMatchesInfo("ann")[0].matchResult, later.GetPreviousMatchesInfo("bob")[0].matchResult]);
    }
}
