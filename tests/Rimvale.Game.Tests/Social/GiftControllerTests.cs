namespace Rimvale.Game.Tests;

public sealed class GiftControllerTests : IDisposable
{
    readonly LiveGames _games = new();

    public void Dispose() => _games.Dispose();

    [Fact]
    public void A_gift_brings_its_coins_once_even_if_the_response_is_lost()
    {
        var (ann, ben) = (_games.Players[0], _games.Players[1]);
        Run(tell => ben.Root.teamAPIHandler.AddFriendToUser(ann.Root.gameSessionManager.UserID, ann.Root.PlayerIdentity.FriendCode,
            friend => tell(friend is not null)));
        foreach (var (player, name) in new[] { (ann, "Ann"), (ben, "Ben") })
        {
            player.Root.fbManager.Login(name, "a password");
            _games.RunUntil(() => player.Root.fbManager.IsLoggedIn);
            Run(player.Root.fbManager.LinkGame);
            Run(player.Root.FriendRecords.Load);
        }
        Run(ann.Root.FriendRecords.Load);
        var before = ben.Has.Coins;

        // Simulate that Ben has changed accounts since Ann's game loaded her friends.
        var known = FriendOf(ann);
        ann.Root.FriendRecords.SetFriends([known with { facebookId = "his last one" }]);
        ann.Root.giftController.SendGift(FriendOf(ann));
        _games.RunUntil(() => ann.Root.popupController.CurrentAlertInfo is not null && FriendOf(ann) == known);
        Assert.Equal(["failed_to_update"], ann.Root.popupController.Unanswered.Select(static alert => alert.Description.Text));

        ann.Root.giftController.SendGift(FriendOf(ann));
        _games.RunUntil(() => StateOf(ann) == GiftState.CoolDownTimer);
        // Ben's game learns about the gift by itself.
        _games.RunUntil(() => StateOf(ben) == GiftState.Received);
        Assert.Equal(1, ben.Root.giftController.Waiting);

        // Ben's game ends when the server has given him the coins, but before the response arrives.
        ben.Root.giftController.AcceptAll(ben.Host.Scenes.Persistent.Root);
        _games.RunUntil(() => ben.Root.Outbox.Waiting.Count > 0);
        ben.Host.Frame(0.01f);
        ben.Host.Pause();
        _games.RunUntil(() =>
        {
            Run(ann.Root.FriendRecords.Load);
            return StateOf(ann) == GiftState.Received;
        });
        _games.Close(ben);
        ben = _games.Add(1);
        _games.RunUntil(() => ben.Root.runTimeInfoHandler.launchOperationsCompleted);
        Run(ben.Root.FriendRecords.Load);
        Assert.Equal((before + ben.Root.giftController.Coins, GiftState.CoolDownTimer), (ben.Has.Coins, StateOf(ben)));

        // Accepting a gift sends one in return, but accepting that return gift doesn't.
        ann.Root.giftController.AcceptAll(ann.Host.Scenes.Persistent.Root);
        _games.RunUntil(() => StateOf(ann) == GiftState.CoolDownTimer);
        Run(ben.Root.FriendRecords.Load);
        Assert.Equal(GiftState.CoolDownTimer, StateOf(ben));
        var isKnown = false;
        ann.Root.serverGameState.InitiateSessionDownload(() => isKnown = true);
        _games.RunUntil(() => isKnown);
        Assert.Equal(ben.Has.Coins, ann.Has.Coins);
    }

    static VdFriendInfo FriendOf(LiveGames.Player player) => Assert.Single(player.Root.FriendRecords.Friends!);

    static GiftState? StateOf(LiveGames.Player player) => player.Root.giftController.GetGiftStatus(FriendOf(player));

    void Run(Action<Action<bool>> call)
    {
        bool? isDone = null;
        call(answer => isDone = answer);
        _games.RunUntil(() => isDone is not null);
        Assert.True(isDone);
    }
}
