using System.Globalization;

namespace Rimvale.Game;

/// <summary>The results of a request to upgrade a card. OnUpgradeClick means that the player lacks copies.</summary>
public enum CardUpgradeEvent { OnUpgradeClick = 1, OnUpgradeSuccess }

/// <summary>The upgrades of cards. The game applies them at once, and the server checks them by the same rules.</summary>
public sealed class CardUpgrades(MainGameHandler game)
{
    /// <summary>Upgrades a card to its next level. If the player lacks coins, offers coins instead.</summary>
    /// <param name="callBack">
    /// Called after an upgrade, or if the player has enough coins but too few copies. Not called in any other case.
    /// </param>
    public void UpgradeCard(string id, Action<CardUpgradeEvent> callBack)
    {
        var session = game.gameSessionManager;
        if (game.rgVDDataHolder.GetCardItemWithID(id) is not { } card) return;
        var level = session.GetCardLevel(id);
        switch (card.CheckUpgrade(level, session.GetCardCount(id), session.HudInfo.coins))
        {
            case CardUpgradeState.Ready:
                Upgrade(card, level, card.GetNextUpgrade(level)!);
                callBack(CardUpgradeEvent.OnUpgradeSuccess);
                break;
            case CardUpgradeState.CopiesShort:
                callBack(CardUpgradeEvent.OnUpgradeClick);
                break;
            case CardUpgradeState.CoinsShort:
                session.isCoinsAvailable(card.GetNextUpgrade(level)!.coinsCost.ToString(CultureInfo.InvariantCulture));
                break;
        }
    }

    /// <summary>Sends the upgrade of a card to the server, without changing the game's own data.</summary>
    /// <param name="next">The price that the player has seen.</param>
    public void UpgradeCard_API(string id, CardUpgradeModel next) => game.serverGameState.UpdateGameState(new UpgradeCardRequest(
        type: 1, entity_id: int.Parse(id.AsSpan().TrimStart('o'), CultureInfo.InvariantCulture), next.coinsCost, next.cardCount));

    void Upgrade(CardModel card, int level, CardUpgradeModel next)
    {
        var session = game.gameSessionManager;
        UpgradeCard_API(card.CardID, next);
        game.collection.ChangeCard(card.CardID, levels: 1, copies: -next.cardCount);
        session.UpdateHUDValues(next.coinsCost, 0, 0, isDeduction: true, "card_upgrade", card.cardNameForAnalytics);
        game.questTaskHandler.UpdateQuest(
            QuestEventType.UPGRADE_CARD,
            QuestEventConditionType.CARDS,
            1,
            Codes.Qualify(VDConstants.CARDS_CATEGORY, card.CardID),
            Codes.Qualify(VDConstants.CARD_UPGRADE_CATEGORY, card.cardCattagoryType));
        game.RVAnalytics.LogEvent(
            RVAnalytics.Event.PelloraCardUpgrade,
            ("card_name", card.cardNameForAnalytics is "" ? card.CardName : card.cardNameForAnalytics),
            ("card_level", level),
            ("upgrade_count", next.cardCount),
            ("card_count", session.GetCardCount(card.CardID)),
            ("soft_currency_cost", next.coinsCost),
            ("hard_currency_cost", 0));
        var sounds = SoundManager.Of(game.Host);
        sounds.PlayHaptic(sounds.hapticsManager.GetConfigModel().cardOrBallUpgraded);
        sounds.playSound(SoundId.SOUND_ID_FEEDBACK_POSITIVE);
    }
}
