using System.Globalization;

namespace Rimvale.Game;

/// <summary>What the store sells, by the codes of its categories.</summary>
public sealed class StoreManager(Dictionary<string, List<StoreItemCategories>> categories, MainGameHandler game)
{
    public Dictionary<string, List<StoreItemCategories>> Categories { get; } = categories;

    /// <summary>Tells the player that they lack coins or gems for something. Who is past the first steps is offered some, where there are any to buy.</summary>
    public void InstantGemsPack(SG_COST_TYPE itemsType, long price)
    {
        var isGems = itemsType == SG_COST_TYPE.CASH;
        if (game.gameSessionManager.TutorialFinished(TutorialType.ALL)
            && GamePanels.Open(game, isGems ? GamePanels.MissingGems : GamePanels.MissingCoins) is not null)
            return;
        game.CreateAlert(new(new(isGems ? "too_dear_gems" : "too_dear", Parameter: price.ToString("N0", CultureInfo.CurrentCulture)), ["ok"]));
    }
}
