namespace Rimvale.Game;

/// <summary>The store's offer for an item, such as a card or ball, whose details the player has opened.</summary>
/// <param name="count">The number of copies.</param>
/// <param name="buy">Buys the copies. The pressed button is busy until the purchase is done.</param>
public sealed class StoreDeal(SG_COST_TYPE currency, int cost, int count, Action buy)
{
    /// <summary>Raised when the offer has changed, for instance after a purchase.</summary>
    public Signal<Action> PurchaseUpdate { get; } = new();

    public SG_COST_TYPE Currency => currency;

    /// <summary>The price, or 0 if the offer is free.</summary>
    public int Cost { get; private set; } = cost;

    public int Count { get; private set; } = count;

    public bool IsSoldOut { get; private set; }

    public void Buy() => buy();

    /// <summary>Changes the offer. After a purchase, for instance, the next copies may have another price, or be sold out.</summary>
    public void Update(int cost, int count, bool isSoldOut = false)
    {
        (Cost, Count, IsSoldOut) = (cost, count, isSoldOut);
        PurchaseUpdate.Listeners?.Invoke();
    }
}
