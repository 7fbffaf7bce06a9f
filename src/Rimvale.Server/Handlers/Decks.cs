namespace Rimvale.Server;

/// <summary>Keeps the cards that players carry into matches.</summary>
static class Decks
{
    [GameStateQuery]
    static UpdateResult Update(World world, Player player, UpdateDeckRequest request)
    {
        var slots = world.Game.deckInfo.Find(deck => deck.code == $"{request.deck_id}")?.slotsData.Count;
        var cards = request.deck.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        if (cards.Length > slots.GetValueOrDefault() || !player.OwnsCards(cards)) return UpdateResult.Refused;

        player.deck.RemoveAll(deck => deck.deck_id == request.deck_id);
        player.deck.Add(new() { deck_id = request.deck_id, deck = string.Join(',', cards) });
        return new();
    }
}
