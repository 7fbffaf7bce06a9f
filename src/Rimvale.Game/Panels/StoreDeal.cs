namespace Rimvale.Game;

/// <summary>What the store asks for the card or ball whose details it opens.</summary>
/// <param name="count">How many copies it is.</param>
/// <param name="buy">Buys them. A button that was pressed for it rests until then.</param>
public sealed class StoreDeal(SG_COST_TYPE currency, int cost, int count, Action buy)
{
    /// <summary>Hears of every purchase, after which the price may be another one.</summary>
    public Signal<Action> PurchaseUpdate { get; } = new();

    public SG_COST_TYPE Currency => currency;

    /// <summary>The price; 0 when they are a present.</summary>
    public int Cost { get; private set; } = cost;

    public int Count { get; private set; } = count;

    public bool IsSoldOut { get; private set; }

    public void Buy() => buy();

    /// <summary>The store has sold it, and asks another price for more, or has none left.</summary>
    public void Update(int cost, int count, bool isSoldOut = false)
    {
        (Cost, Count, IsSoldOut) = (cost, count, isSoldOut);
        PurchaseUpdate.Tell?.Invoke();
    }
}
