using Rimvale.Rules;
using Rimvale.Rules.Cards;

namespace Rimvale.Testing;

/// <summary>Lets the player bring cards of the game into a short match, and meet another player if there is a line to them.</summary>
public sealed class CardMatchAdapter(GameStartParameters order, List<CardModel> cards, MultiplayerMatch? connection = null)
    : DummyMetaGameAdapter(order)
{
    /// <summary>What an opponent with these cards brings along.</summary>
    public static List<MultiplayerCardData> Announce(IEnumerable<CardModel> cards) =>
        [.. cards.Select(static (card, i) => Soon(CardDataUtils.GetMultiplayerCardData(card, 0, i + 1)))];

    public override MultiplayerMatch? GetCurrentMatch() => connection;

    public override CardModel? GetCardModelWithId(string cardId) => ShippedCards.Configuration.GetCardItemWithID(cardId);

    public override List<CardModel> GetLocalPlayerSelectedCardModels() => cards;

    public override MultiplayerCardData GetCardDataForLocalPlayerCard(string cardId, int uniqueCardId) =>
        Soon(base.GetCardDataForLocalPlayerCard(cardId, uniqueCardId));

    public override RGMasterValues GetMasterValues() => ShippedCards.Configuration.RGMasterValues;

    public override bool IsCheatEnabled() => false;

    /// <summary>So that many are played in a short match.</summary>
    static MultiplayerCardData Soon(MultiplayerCardData card) => card with { uP = 50, initialCooldownDuration = 2, cooldownDuration = 2 };
}
