namespace Rimvale.Server;

/// <summary>Takes copies and coins for a card's next level.</summary>
static class UpgradeCardLevel
{
    /// <param name="type">What is paid with; coins are 1.</param>
    /// <param name="entity_id">The card's number.</param>
    [GameStateQuery("upgradeCardLevel")]
    static UpdateResult Upgrade(World world, Player player, int type, int entity_id)
    {
        if (type != 1) throw new RequestException($"A card can't be upgraded with {type}.");
        var owned = player.cards.Find(card => card.card_id == $"o{entity_id}");
        var card = world.Game.cardModelInfo.Find(card => card.CardID == $"o{entity_id}");
        if (owned is null || card?.CheckUpgrade(owned.level, owned.cards_count, player.profile.scores.coins) != CardUpgradeState.Ready)
            return UpdateResult.Refused;

        var next = card.GetNextUpgrade(owned.level)!;
        player.profile.scores.coins -= next.coinsCost;
        owned.cards_count -= next.cardCount;
        owned.level++;
        return new();
    }
}
