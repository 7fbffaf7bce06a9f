namespace Rimvale.Rules;

/// <summary>A request to upgrade a card to its next level, which costs coins and copies of the card.</summary>
/// <param name="type">The currency. Always 1, for coins.</param>
/// <param name="entity_id">The number in the card's code.</param>
/// <param name="coins">The price in coins that the player saw.</param>
/// <param name="copies">The price in copies that the player saw.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.CARD_UPGRADE, "upgradeCardLevel")]
public sealed record UpgradeCardRequest(int type, int entity_id, [Since("1.1")] int? coins = null, [Since("1.1")] int? copies = null)
    : UpdateRequest;

/// <summary>A request to replace the cards of a deck.</summary>
/// <param name="deck">The cards' codes, joined by ",".</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.UPDATE_DECKINFO, "updateDeckInfo")]
public sealed record UpdateDeckRequest(int deck_id, string deck) : UpdateRequest;
