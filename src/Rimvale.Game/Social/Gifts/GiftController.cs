namespace Rimvale.Game;

/// <summary>The state of the gifts between the player and a friend.</summary>
public enum GiftState
{
    /// <summary>The player can send a gift.</summary>
    Send,

    /// <summary>The friend has sent a gift, which the player can take.</summary>
    Received,

    /// <summary>The player has sent a gift within the last day.</summary>
    CoolDownTimer,
}

/// <summary>
/// The coins that friends can send each other once a day. The server stores the gifts. When the player takes one, the server sends one back
/// for them, unless they have already sent one within the last day.
/// </summary>
public sealed class GiftController(MainGameHandler game)
{
    /// <summary>The coins in a gift.</summary>
    public int Coins => game.rgVDDataHolder.RGMasterValues.fbGiftRewards;

    /// <summary>The number of gifts that the player can take.</summary>
    public int Waiting => FindWaiting().Count();

    long Now => game.serverTimer.ServerTimeStamp;

    /// <summary>
    /// Returns null if the player isn't signed in, if matches with friends are disabled, or if the friend has no account.
    /// </summary>
    public GiftState? GetGiftStatus(VdFriendInfo friend) =>
        friend.facebookId is "" || !game.fbManager.IsLoggedIn || !game.rgVDDataHolder.RGMasterValues.isVsFriendsEnabled ? null
        : GiftRules.IsRecent(friend.giftReceived, Now) ? GiftState.Received
        : GiftRules.IsRecent(friend.giftSent, Now) ? GiftState.CoolDownTimer
        : GiftState.Send;

    /// <summary>Returns the seconds until the player can send the friend another gift.</summary>
    public long GetWait(VdFriendInfo friend) => friend.giftSent + GiftRules.Period - Now;

    public void SendGift(VdFriendInfo friend) => game.serverGameState.SendAndWait(new SendGiftRequest(friend.facebookId), answer =>
    {
        if (answer is { validationResult: true })
        {
            game.FriendRecords.Change(it => it.username == friend.username ? it with { giftSent = Now } : it);
            return;
        }
        // The friend may have changed accounts since the list was loaded, so reload it.
        game.FriendRecords.Load();
        game.CreateAlertAfterMatch(new("failed_to_update"));
    });

    /// <summary>Takes a friend's gift.</summary>
    /// <param name="from">The object from which the coins fly to the top bar.</param>
    public void AcceptGift(VdFriendInfo friend, SceneObject from) => Accept([friend], from);

    /// <summary>Takes the gifts of all friends.</summary>
    public void AcceptAll(SceneObject from) => Accept([.. FindWaiting()], from);

    IEnumerable<VdFriendInfo> FindWaiting() =>
        game.FriendRecords.Friends?.Where(friend => GetGiftStatus(friend) == GiftState.Received) ?? [];

    void Accept(IReadOnlyList<VdFriendInfo> friends, SceneObject from) =>
        game.serverGameState.SendAndWait(new AcceptGiftsRequest([.. friends.Select(static friend => friend.facebookId)]), answer =>
        {
            if (answer is null) return;
            var now = Now;
            game.FriendRecords.Change(it =>
                !friends.Contains(it)
                    ? it
                    : it with { giftReceived = 0, giftSent = GiftRules.IsRecent(it.giftSent, now) ? it.giftSent : now });
            // There are no coins if the gifts have expired meanwhile, or were already taken in another window.
            if (SessionReader.ReadRewards(answer.rewardDetails) is not { } rewards) return;
            game.gameSessionManager.AddRewards(rewards, "friend_gift", isNotRequiredToUpdateUI: true);
            Show(from);
        });

    /// <summary>Animates the coins to the top bar. If that can't be seen, only updates the numbers there.</summary>
    void Show(SceneObject from)
    {
        SoundManager.Of(game.Host).playSound(SoundId.SOUND_ID_REWARDS_COINS);
        if (from.IsAlive() && !PlayFlow.Of(game.Host).IsOpen && MainCanvas.Find(game.Host)?.OnCollected.Listeners is { } fly)
            fly(SG_REWARD_TYPE.COINS, from.WorldPosition);
        else game.gameSessionManager.UpdateHUDUI();
    }
}
