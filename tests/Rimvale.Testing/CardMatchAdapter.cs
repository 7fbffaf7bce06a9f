using Rimvale.Rules;
using Rimvale.Rules.Cards;

namespace Rimvale.Testing;

/// <summary>
/// An adapter for short matches with the game's cards. With a connection, the opponent is another player instead of a bot.
/// </summary>
public sealed class CardMatchAdapter(GameStartParameters parameters, List<CardModel> cards, MultiplayerMatch? connection = null)
    : DummyMetaGameAdapter(parameters)
{
    /// <summary>Returns the data that the player's game gets about an opponent's cards.</summary>
    public static List<MultiplayerCardData> Announce(IEnumerable<CardModel> cards) =>
        [.. cards.Select(static (card, i) => Soon(CardDataUtils.GetMultiplayerCardData(card, 0, i + 1)))];

    public override MultiplayerMatch? GetCurrentMatch() => connection;

    public override CardModel? GetCardModelWithId(string cardId) => ShippedCards.Configuration.GetCardItemWithID(cardId);

    public override List<CardModel> GetLocalPlayerSelectedCardModels() => cards;

    public override MultiplayerCardData GetCardDataForLocalPlayerCard(string cardId, int uniqueCardId) =>
        Soon(base.GetCardDataForLocalPlayerCard(cardId, uniqueCardId));

    public override RGMasterValues GetMasterValues() => ShippedCards.Configuration.RGMasterValues;

    public override bool IsCheatEnabled() => false;

    /// <summary>Makes a card playable early, so that many cards are played in a short match.</summary>
    static MultiplayerCardData Soon(MultiplayerCardData card) => card with { uP = 50, initialCooldownDuration = 2, cooldownDuration = 2 };
}
