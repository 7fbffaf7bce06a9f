namespace Rimvale.Rules;

/// <summary>Takes copies and coins for a card's next level.</summary>
/// <param name="type">What is paid with; coins are 1.</param>
/// <param name="entity_id">The card's number.</param>
/// <param name="coins">The price that the player saw.</param>
/// <param name="copies">The copies that the player saw it takes.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.CARD_UPGRADE, "upgradeCardLevel")]
public sealed record UpgradeCardRequest(int type, int entity_id, [Since("1.1")] int? coins = null, [Since("1.1")] int? copies = null)
    : UpdateRequest;

/// <summary>Puts cards into a deck, in place of those that were in it.</summary>
/// <param name="deck">The cards' codes, joined by ",".</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.UPDATE_DECKINFO, "updateDeckInfo")]
public sealed record UpdateDeckRequest(int deck_id, string deck) : UpdateRequest;
