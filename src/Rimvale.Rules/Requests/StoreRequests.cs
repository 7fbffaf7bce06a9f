namespace Rimvale.Rules;

/// <summary>
/// A request to buy a bundle, or coins or a box from the store's shelves. The server looks up the price and the contents itself.
/// </summary>
/// <param name="type">3 for an item from a shelf, 5 for a bundle.</param>
/// <param name="entity_id">The code of the item or the bundle.</param>
/// <param name="platform">Always 2.</param>
/// <param name="amount">The price that the player saw. If it has changed, the server refuses the request.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.ON_PURCHASE_ITEM, "onPurchaseItem", MayBeRefused = true)]
public sealed record PurchaseItemRequest(
    int type, string entity_id, string transaction_id, string receipt, int platform, string amount, string appVersion,
    string deviceModel, string osVersion)
    : UpdateRequest<Granted>
{
    public const int Item = 3;
    public const int Bundle = 5;
}

/// <summary>A request to buy one of the player's deals, or to take the day's gift.</summary>
/// <param name="category_id">The row of the configured deals from which the deal was picked.</param>
/// <param name="is_claimed">Whether the deal is used up afterwards.</param>
/// <param name="day">The day of the deal. On another day, the same row may sell something else.</param>
/// <param name="price">The price that the player saw. If it has changed, the server refuses the request.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.ON_PURCHASE_DAILY_REWARD_ITEM, "onPurchaseDayReward")]
public sealed record PurchaseDealRequest(string category_id, bool is_claimed, int day, [Since("1.1")] int? price = null)
    : UpdateRequest<Granted>;

/// <summary>A request that reports the deals that the game has picked for a day. They are valid until the next day.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.UPDATE_DAILY_OFFERS_DATA, "resetDailyReward")]
public sealed record SetDealsRequest(DailyRewardsModel rewards_obj) : UpdateRequest;

/// <summary>A request that reports that the time of a bundle is up.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.UPDATE_OFFER_DATA, "updateOfferData")]
public sealed record EndBundleRequest(string entity_id) : UpdateRequest;
