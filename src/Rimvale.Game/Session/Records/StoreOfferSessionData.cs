namespace Rimvale.Game;

/// <summary>An offer that the player has seen or bought.</summary>
public sealed record StoreOfferSessionItem
{
    public string entityId { get; set; } = "";
    public long offerExpireTime { get; set; }
    public bool isOfferPurchased { get; set; }
}
