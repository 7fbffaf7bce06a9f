namespace Rimvale.Game;

// What buttons of the menu do that lead to no page.
partial class MainMenuManager
{
    void OnClickPlay() => PlayFlow.Of(Host).OnClickPlay();

    static string PanelOf(HudButton button) => button switch
    {
        HudButton.PROFILE => GamePanels.Profile,
        HudButton.MESSAGES => GamePanels.Mail,
        HudButton.COINS => GamePanels.MissingCoins,
        HudButton.GEMS => GamePanels.MissingGems,
        _ => GamePanels.Settings,
    };

    static string ClickIdOf(HudButton button) => button switch
    {
        HudButton.PROFILE => RVConstants.Profile_Icon,
        HudButton.MESSAGES => RVConstants.InBox_Icon,
        HudButton.COINS => RVConstants.Hud_Coin_Icon,
        HudButton.GEMS => RVConstants.Hud_Gem_Icon,
        _ => RVConstants.Settings_Icon,
    };

    void OnHudButton(HudButton button)
    {
        game.runTimeInfoHandler.transitionInfo.clickId = ClickIdOf(button);
        GamePanels.Open(game, PanelOf(button));
        if (button != HudButton.MESSAGES) return;
        _notifications.DeactivateNewsNotification();
        hud.ShowMessagesNotifyBadge(false);
    }
}
