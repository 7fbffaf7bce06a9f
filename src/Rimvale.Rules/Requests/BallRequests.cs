namespace Rimvale.Rules;

/// <summary>A request to buy copies of a ball. A sale may begin or end before the server receives it.</summary>
/// <param name="entity_id">The number in the ball's code.</param>
/// <param name="type">1 for a ball that the player owns and that is on sale, otherwise 2.</param>
/// <param name="sequence">The sequence number of the chosen offer among the ball's offers.</param>
/// <param name="price">The price that the player saw. If the copies have become cheaper, the player pays less.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.PURCHASE_BALLCOUNT, "purchaseBallCount")]
public sealed record PurchaseBallCountRequest(int entity_id, int type, int sequence, [Since("1.1")] int? price = null)
    : UpdateRequest<Bought>;

/// <param name="cost">The price that was paid, in the currency of the offer.</param>
public sealed record Bought(int cost) : UpdateResult;
