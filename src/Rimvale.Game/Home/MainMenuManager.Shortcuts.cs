namespace Rimvale.Game;

// The actions of the menu's buttons that don't lead to one of its pages.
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
