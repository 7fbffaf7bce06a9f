namespace Rimvale.Rules;

/// <summary>Buys further copies of a ball. A sale may begin or end on the way.</summary>
/// <param name="entity_id">The ball's number.</param>
/// <param name="type">1 for a ball that the player has and that is on sale, or else 2. The price is the server's business.</param>
/// <param name="sequence">Which of the ball's offers it is.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.PURCHASE_BALLCOUNT, "purchaseBallCount")]
public sealed record PurchaseBallCountRequest(int entity_id, int type, int sequence) : UpdateRequest<Bought>;

/// <param name="cost">What the copies took.</param>
public sealed record Bought(int cost) : UpdateResult;
