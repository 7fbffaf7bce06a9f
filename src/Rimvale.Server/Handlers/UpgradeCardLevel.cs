namespace Rimvale.Server;

/// <summary>The upgrade of a card to its next level, which costs copies of the card and coins.</summary>
static class UpgradeCardLevel
{
    [GameStateQuery]
    static UpdateResult Upgrade(RequestContext context, Player player, UpgradeCardRequest request)
    {
        if (request.type != 1) throw new RequestException($"Cards have no upgrades of type {request.type}.");
        var id = $"o{request.entity_id}";
        var owned = player.cards.Find(card => card.card_id == id);
        var card = context.Game.GetCardItemWithID(id);
        if (owned is null || card?.CheckUpgrade(owned.level, owned.cards_count, player.profile.scores.coins) != CardUpgradeState.Ready)
            return UpdateResult.Refused;

        var next = card.GetNextUpgrade(owned.level)!;
        // The game may have shown other costs, if the configuration has changed since it started.
        if ((request.coins ?? next.coinsCost) != next.coinsCost || (request.copies ?? next.cardCount) != next.cardCount)
            return UpdateResult.Refused;
        player.profile.scores.coins -= next.coinsCost;
        owned.cards_count -= next.cardCount;
        owned.level++;
        player.deeds.Add(QuestEventType.UPGRADE_CARD);
        return new();
    }
}
