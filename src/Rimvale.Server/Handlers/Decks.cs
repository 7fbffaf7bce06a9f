namespace Rimvale.Server;

/// <summary>The decks of cards that players take into matches.</summary>
static class Decks
{
    [GameStateQuery]
    static UpdateResult Update(RequestContext context, Player player, UpdateDeckRequest request)
    {
        // When a game starts, it opens courts by itself and doesn't report it. Do the same here.
        player.OpenRooms(context.Game);
        if (context.Game.deckInfo.Find(deck => deck.code == $"{request.deck_id}") is not { } deck) return UpdateResult.Refused;
        var places = deck.slotsData.Count(slot =>
            slot.roomID is "" || player.FindRoom(Codes.GetSecondPartOfCodeSeperatedByDash(slot.roomID)) is not null);
        var cards = request.deck.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        if (cards.Length > places || !player.OwnsCards(cards)) return UpdateResult.Refused;

        player.deck.RemoveAll(deck => deck.deck_id == request.deck_id);
        player.deck.Add(new() { deck_id = request.deck_id, deck = string.Join(',', cards) });
        return new();
    }
}
