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

    void OnHudButton(HudButton button) => GamePanels.Open(game, PanelOf(button));
}
