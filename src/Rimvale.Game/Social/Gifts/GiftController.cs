namespace Rimvale.Game;

/// <summary>How it stands with gifts between the player and a friend.</summary>
public enum GiftState
{
    /// <summary>The player can give one.</summary>
    Send,

    /// <summary>The friend's waits.</summary>
    Received,

    /// <summary>The player gave one within the last day.</summary>
    CoolDownTimer,
}

/// <summary>The coins that friends give each other, once a day. The server books them, and gives something back for what the player takes.</summary>
public sealed class GiftController(MainGameHandler game)
{
    /// <summary>The coins in a gift.</summary>
    public int Coins => game.rgVDDataHolder.RGMasterValues.fbGiftRewards;

    /// <summary>How many gifts wait for the player.</summary>
    public int Waiting => FindWaiting().Count();

    long Now => game.serverTimer.ServerTimeStamp;

    /// <summary>Nothing while the player isn't signed in or friends are switched off, or when the friend has no account.</summary>
    public GiftState? GetGiftStatus(VdFriendInfo friend) =>
        friend.facebookId is "" || !game.fbManager.IsLoggedIn || !game.rgVDDataHolder.RGMasterValues.isVsFriendsEnabled ? null
        : GiftRules.IsRecent(friend.giftReceived, Now) ? GiftState.Received
        : GiftRules.IsRecent(friend.giftSent, Now) ? GiftState.CoolDownTimer
        : GiftState.Send;

    /// <summary>The seconds until the player can give the friend something again.</summary>
    public long GetWait(VdFriendInfo friend) => friend.giftSent + GiftRules.Period - Now;

    public void SendGift(VdFriendInfo friend) => game.serverGameState.SendAndWait(new SendGiftRequest(friend.facebookId), answer =>
    {
        if (answer is { validationResult: true })
        {
            game.FriendRecords.Change(it => it.username == friend.username ? it with { giftSent = Now } : it);
            return;
        }
        // They may have another account since the player's game heard of them.
        game.FriendRecords.Load();
        game.CreateAlert(new("failed_to_update"));
    });

    /// <summary>Takes what a friend gave.</summary>
    /// <param name="from">Where the coins come from.</param>
    public void AcceptGift(VdFriendInfo friend, SceneObject from) => Accept([friend], from);

    /// <summary>Takes all gifts that wait.</summary>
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
            // What was taken in another window brought its coins there.
            if (SessionReader.ReadRewards(answer.rewardDetails) is not { } rewards) return;
            game.gameSessionManager.AddRewards(rewards, "friend_gift", isNotRequiredToUpdateUI: true);
            Show(from);
        });

    /// <summary>Lets the coins fly to the top bar, if both are in sight.</summary>
    void Show(SceneObject from)
    {
        SoundManager.Of(game.Host).playSound(SoundId.SOUND_ID_REWARDS_COINS);
        if (from.IsAlive() && !PlayFlow.Of(game.Host).IsOpen && MainCanvas.Find(game.Host)?.OnCollected.Tell is { } fly)
            fly(SG_REWARD_TYPE.COINS, from.WorldPosition);
        else game.gameSessionManager.UpdateHUDUI();
    }
}
