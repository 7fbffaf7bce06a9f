using System.Globalization;

namespace Rimvale.Game;

/// <summary>What comes of the wish to upgrade a card.</summary>
public enum CardUpgradeEvent { OnUpgradeClick = 1, OnUpgradeSuccess }

/// <summary>Upgrades cards. The player has the new level at once; the server checks it by the same rules.</summary>
public sealed class CardUpgrades(MainGameHandler game)
{
    /// <summary>The player wants the card's next level.</summary>
    /// <param name="callBack">Hears that it is theirs, or that they lack copies. For coins, the store speaks to them.</param>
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

    /// <summary>Tells the server alone that a card goes up a level.</summary>
    /// <param name="next">What the player saw that it takes.</param>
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
