using System.Globalization;
using static Rimvale.Rules.QuestEventConditionType;
using static Rimvale.Rules.QuestEventType;

namespace Rimvale.Game;

partial class GameSessionManager
{
    /// <summary>
    /// Gives the player currencies, or takes them. None falls below 0. Quests and analytics hear of it, and trophies may open the next court.
    /// </summary>
    /// <param name="calledFrom">Where it comes from or goes to, for analytics; empty when they shall not hear of it.</param>
    /// <param name="isNotRequiredToUpdateUI">Whether the screens go on showing the old amounts, until the caller lets them.</param>
    public void UpdateHUDValues(
        long coins,
        long cash,
        long trophies,
        bool isDeduction,
        string calledFrom = "",
        string calledFromDesc = "",
        string modelType = "",
        bool isNotRequiredToUpdateUI = false)
    {
        HudInfo.Change(coins, cash, trophies, isDeduction);

        if (coins > 0 || cash > 0)
        {
            var (amount, code) = coins > 0 ? (coins, VDConstants.GoldCoins) : (cash, VDConstants.purpleCoins);
            game.questTaskHandler.UpdateQuest(isDeduction ? SPEND_CURRENCY : OBTAIN_CURRENCY, CURRENCIES, amount, code);
            if (calledFrom != "")
            {
                game.metaAnalyticsManager.TriggerCurrencySinkEvent(
                    isDeduction ? RVAnalytics.Event.PelloraCurrencySink : RVAnalytics.Event.PelloraCurrencySource,
                    coins > 0 ? RimvaleCurrencyType.Soft : RimvaleCurrencyType.Hard,
                    amount,
                    calledFrom,
                    calledFromDesc,
                    modelType,
                    count: 1);
            }
        }
        else if (trophies > 0 && !isDeduction)
        {
            game.questTaskHandler.UpdateQuest(GET_CROWNS, CURRENCIES, trophies);
        }

        if (trophies > 0 && !isDeduction) SetMaxUnlockedCourt();
        if (!isNotRequiredToUpdateUI) UpdateHUDUI();
        if (coins > 0 && !isDeduction) onResourcePurchaseSuccess?.Invoke(SG_REWARD_TYPE.COINS);
    }

    /// <summary>Lets the screens show the currencies anew.</summary>
    public void UpdateHUDUI() => onHudValuesChanged.Tell?.Invoke();

    /// <summary>Whether the player can pay a price. If not, the store tells them.</summary>
    public bool CanPayOrOpenStore(SG_COST_TYPE currency, long price)
    {
        if (HudInfo.Of(currency) >= price) return true;
        game.Managers?.storeManager.InstantGemsPack(currency, price);
        return false;
    }

    /// <summary>Whether the player can pay a price in coins. If not, the store tells them.</summary>
    public bool isCoinsAvailable(string coins) => CanPayOrOpenStore(SG_COST_TYPE.COINS, long.Parse(coins, CultureInfo.InvariantCulture));

    /// <summary>Whether the player can pay a price in gems. If not, the store tells them.</summary>
    /// <param name="skipAlert">Whether the caller tells the player in its own way.</param>
    public bool isCashAvailable(string cash, bool skipAlert = false)
    {
        var price = long.Parse(cash, CultureInfo.InvariantCulture);
        return skipAlert ? HudInfo.cash >= price : CanPayOrOpenStore(SG_COST_TYPE.CASH, price);
    }
}
