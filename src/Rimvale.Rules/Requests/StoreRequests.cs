namespace Rimvale.Rules;

/// <summary>Buys a bundle, or something on the store's shelves of coins and boxes. What it costs and gives, the server knows itself.</summary>
/// <param name="type">3 for what lies on a shelf, 5 for a bundle.</param>
/// <param name="entity_id">The code of the thing or of the bundle.</param>
/// <param name="platform">Always 2.</param>
/// <param name="amount">The price that the player saw. At another one, nothing is sold.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.ON_PURCHASE_ITEM, "onPurchaseItem", MayBeRefused = true)]
public sealed record PurchaseItemRequest(
    int type, string entity_id, string transaction_id, string receipt, int platform, string amount, string appVersion,
    string deviceModel, string osVersion)
    : UpdateRequest<Granted>
{
    public const int Item = 3;
    public const int Bundle = 5;
}

/// <summary>Buys one of the player's deals, or takes the day's gift.</summary>
/// <param name="category_id">The row of the deals' table that it was drawn from.</param>
/// <param name="is_claimed">Whether there is no more of it afterwards.</param>
/// <param name="day">The day of the deal. On the next one, the same row may sell something else.</param>
/// <param name="price">The price that the player saw. At another one, nothing is sold.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.ON_PURCHASE_DAILY_REWARD_ITEM, "onPurchaseDayReward")]
public sealed record PurchaseDealRequest(string category_id, bool is_claimed, int day, [Since("1.1")] int? price = null)
    : UpdateRequest<Granted>;

/// <summary>Tells which deals were drawn for a day. They hold until the next one.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.UPDATE_DAILY_OFFERS_DATA, "resetDailyReward")]
public sealed record SetDealsRequest(DailyRewardsModel rewards_obj) : UpdateRequest;

/// <summary>Tells that a bundle's time is up.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.UPDATE_OFFER_DATA, "updateOfferData")]
public sealed record EndBundleRequest(string entity_id) : UpdateRequest;
