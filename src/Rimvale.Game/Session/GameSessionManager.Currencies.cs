using System.Globalization;
using static Rimvale.Rules.QuestEventConditionType;
using static Rimvale.Rules.QuestEventType;

namespace Rimvale.Game;

partial class GameSessionManager
{
    /// <summary>
    /// Adds currencies or takes them away, but never below 0. Also updates quests and analytics, and opens the next court if there are
    /// enough trophies.
    /// </summary>
    /// <param name="calledFrom">The source or purpose of the amount, for analytics. If it is empty, analytics get no event.</param>
    /// <param name="isNotRequiredToUpdateUI">
    /// Whether the screens keep showing the old amounts until <see cref="UpdateHUDUI"/> is called.
    /// </param>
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

    /// <summary>Makes the screens show the current amounts.</summary>
    public void UpdateHUDUI() => onHudValuesChanged.Listeners?.Invoke();

    /// <summary>
    /// Returns whether the player can pay a price. If not, opens a panel that offers what they lack, or lets them wait for an earlier
    /// purchase.
    /// </summary>
    public bool CanPayOrOpenStore(SG_COST_TYPE currency, long price)
    {
        if (HudInfo.Of(currency) >= price) return true;
        if (!game.serverGameState.WaitForPurchase(currency, price)) game.Managers?.storeManager.InstantGemsPack(currency, price);
        return false;
    }

    /// <summary>Returns whether the player can pay a price in coins. If not, opens a panel that offers some.</summary>
    public bool isCoinsAvailable(string coins) => CanPayOrOpenStore(SG_COST_TYPE.COINS, long.Parse(coins, CultureInfo.InvariantCulture));

    /// <summary>Returns whether the player can pay a price in gems. If not, opens a panel that offers some.</summary>
    /// <param name="skipAlert">Whether no panel opens, because the caller informs the player itself.</param>
    public bool isCashAvailable(string cash, bool skipAlert = false)
    {
        var price = long.Parse(cash, CultureInfo.InvariantCulture);
        return skipAlert ? HudInfo.cash >= price : CanPayOrOpenStore(SG_COST_TYPE.CASH, price);
    }
}
