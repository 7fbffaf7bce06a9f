namespace Rimvale.Rules;

/// <summary>Buys further copies of a ball. A sale may begin or end on the way.</summary>
/// <param name="entity_id">The ball's number.</param>
/// <param name="type">1 for a ball that the player has and that is on sale, or else 2.</param>
/// <param name="sequence">Which of the ball's offers it is.</param>
/// <param name="price">The price that the player saw. The copies may have become cheaper since.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.PURCHASE_BALLCOUNT, "purchaseBallCount")]
public sealed record PurchaseBallCountRequest(int entity_id, int type, int sequence, [Since("1.1")] int? price = null)
    : UpdateRequest<Bought>;

/// <param name="cost">What the copies took.</param>
public sealed record Bought(int cost) : UpdateResult;
