namespace Rimvale.Game;

/// <summary>The numbers on the menu's buttons, which count what is new for the player.</summary>
public sealed class InGameNotificationManager(MainGameHandler game, SideMenu sideMenu, RVHud hud) : Component
{
    /// <summary>How often the gifts from friends are counted, in real seconds.</summary>
    const float BetweenCounts = 30;

    /// <summary>Raised when the free tickets for challenges have been counted.</summary>
    public Signal<Action> OnChallengesNotifyCountChanged { get; } = new();

    public int challengesNotifyCount { get; private set; }

    /// <summary>
    /// Updates the numbers for the collection, the store and the messages. This happens whenever any of them or the player's currencies
    /// change.
    /// </summary>
    public void UpdateIngameNotifications()
    {
        var ready = game.rgVDDataHolder.cardModelInfo.Count(card => CanGoUp(card.CardID));
        sideMenu.BadgeOf(MENU_SCREEN.COLLECTION).Count = game.collection.NewCards + ready;
        sideMenu.BadgeOf(MENU_SCREEN.STORE).Count = game.Managers?.storeManager.Gifts ?? 0;

        var unread = (game.Managers?.newsManager.Unread ?? 0) + game.Mailbox.Unseen;
        hud.ShowMessagesNotifyBadge(unread > 0, unread);
    }

    /// <summary>Shows the number of gifts from friends that are waiting.</summary>
    public void UpdateGiftNotificationCount(int count) => sideMenu.BadgeOf(MENU_SCREEN.TEAMS).Count = count;

    /// <summary>Sets the number of free tickets for challenges.</summary>
    public void UpdateChallengeNotifyCount(int count)
    {
        challengesNotifyCount = count;
        OnChallengesNotifyCountChanged.Listeners?.Invoke();
    }

    protected override void OnSwitchedOn()
    {
        Listen(game.gameSessionManager.OnCollectionChanged, UpdateIngameNotifications);
        // Whether a card can be upgraded also depends on the coins.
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
