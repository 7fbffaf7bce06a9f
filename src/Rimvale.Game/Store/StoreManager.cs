namespace Rimvale.Game;

/// <summary>What the store sells, by the codes of its categories.</summary>
public sealed class StoreManager(Dictionary<string, List<StoreItemCategories>> categories)
{
    /// <summary>Hears that the player lacks coins or gems for something, and offers them some.</summary>
    public Signal<Action<SG_COST_TYPE>> OnOutOfCurrency { get; } = new();

    public Dictionary<string, List<StoreItemCategories>> Categories { get; } = categories;

    public void InstantGemsPack(SG_COST_TYPE itemsType) => OnOutOfCurrency.Tell?.Invoke(itemsType);
}
