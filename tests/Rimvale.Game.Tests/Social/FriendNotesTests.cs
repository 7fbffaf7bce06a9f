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
}
