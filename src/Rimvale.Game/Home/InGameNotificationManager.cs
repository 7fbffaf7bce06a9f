namespace Rimvale.Game;

/// <summary>Counts what is new for the player, and shows it on the menu's buttons.</summary>
public sealed class InGameNotificationManager(MainGameHandler game, SideMenu sideMenu, RVHud hud) : Component
{
    /// <summary>The real seconds after which the friends' gifts are counted anew.</summary>
    const float BetweenCounts = 30;

    /// <summary>The number of free challenge tickets has changed.</summary>
    public Signal<Action> OnChallengesNotifyCountChanged { get; } = new();

    public int challengesNotifyCount { get; private set; }

    /// <summary>Counts anew. That happens whenever cards or currencies change.</summary>
    public void UpdateIngameNotifications()
    {
        var ready = game.rgVDDataHolder.cardModelInfo.Count(card => CanGoUp(card.CardID));
        sideMenu.BadgeOf(MENU_SCREEN.COLLECTION).Count = game.collection.NewCards + ready;
        sideMenu.BadgeOf(MENU_SCREEN.STORE).Count = game.Managers?.storeManager.Gifts ?? 0;

        var unread = (game.Managers?.newsManager.Unread ?? 0) + game.Mailbox.Unseen;
        hud.ShowMessagesNotifyBadge(unread > 0, unread);
    }

    /// <summary>Shows how many gifts of friends wait.</summary>
    public void UpdateGiftNotificationCount(int count) => sideMenu.BadgeOf(MENU_SCREEN.TEAMS).Count = count;

    /// <summary>Tells how many free tickets for challenges the player has.</summary>
    public void UpdateChallengeNotifyCount(int count)
    {
        challengesNotifyCount = count;
        OnChallengesNotifyCountChanged.Tell?.Invoke();
    }

    protected override void OnSwitchedOn()
    {
        Listen(game.gameSessionManager.OnCollectionChanged, UpdateIngameNotifications);
        // What can be paid depends on the coins.
        Listen(game.gameSessionManager.onHudValuesChanged, UpdateIngameNotifications);
        Listen(game.Mailbox.OnChanged, UpdateIngameNotifications);
        if (game.Managers is { } managers)
        {
            Listen(managers.newsManager.OnChanged, UpdateIngameNotifications);
            Listen(managers.storeManager.OnChanged, UpdateIngameNotifications);
        }
        UpdateIngameNotifications();
        Listen(game.FriendRecords.OnChanged, CountGifts);
        if (game.rgVDDataHolder.RGMasterValues.isVsFriendsEnabled) Run(FollowGifts());
    }

    IEnumerator<Wait> FollowGifts()
    {
        while (true)
        {
            CountGifts();
            game.FriendRecords.Load();
            yield return Wait.RealSeconds(BetweenCounts);
        }
    }

    void CountGifts() => UpdateGiftNotificationCount(game.giftController.Waiting);

    bool CanGoUp(string card) => game.gameSessionManager.IsBoosterCardUnlocked(card) && game.gameSessionManager.IsCardReadyToUpgrade(card);
}
