namespace Rimvale.Game;

/// <summary>What the store has offered to the player, and what they took.</summary>
public sealed class PlayerOffers
{
    public PlayerOffers(MainGameHandler game)
    {
        game.sessionParts.Take<DailyRewardsModel>(deals => Daily = deals);
        game.sessionParts.Take<OffersInfo>(info => info.offer.ForEach(offer => Note(offer.entity_id, isPurchased: true)));
    }

    /// <summary>The deals of the day.</summary>
    public DailyRewardsModel Daily { get; private set; } = new([]);

    public List<StoreOfferSessionItem> Seen { get; } = [];

    public StoreOfferSessionItem? Find(string id) => Seen.Find(offer => offer.entityId == id);

    public bool IsPurchased(string id) => Find(id) is { isOfferPurchased: true };

    /// <summary>Notes that an offer was shown or bought. What was bought stays bought, and a running offer keeps its end.</summary>
    public void Note(string id, bool isPurchased, long offerExpireTime = 0)
    {
        if (Find(id) is { } offer) offer.isOfferPurchased |= isPurchased;
        else Seen.Add(new() { entityId = id, isOfferPurchased = isPurchased, offerExpireTime = offerExpireTime });
    }
}

/// <summary>An offer that the player has seen or bought.</summary>
public sealed record StoreOfferSessionItem
{
    public string entityId { get; set; } = "";
    public long offerExpireTime { get; set; }
    public bool isOfferPurchased { get; set; }
}
