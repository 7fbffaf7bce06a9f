/*
 * Sends a series of decks to one player's game and checks which are accepted, then reads the
 * stored state to see that the refused ones changed nothing.
 */
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class DecksTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task Only_decks_of_owned_cards_are_saved()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        // The player owns all four cards of the longest deck below, so only its length can get it
        // refused.
        await _server.Look(player, static state =>
            state.cards = [.. ((string[])["o50", "o14", "o208", "o302"]).Select(static id => new CardsSessionInfo { card_id = id })]);

        foreach (var (what, deck, cards, isKept) in (IEnumerable<(string, int, string, bool)>)
        [
            ("", 1, "o50", true),
            ("a card twice", 1, "o50,o50", false),
            ("a card that isn't owned", 1, "o301", false),
            ("more cards than places, because the fourth place opens with the second court", 1, "o50,o14,o208,o302", false),
            ("an unknown deck", 4, "o50", false),
            ("nothing in an unknown deck", -1, "", false),
        ])
            Assert.Equal((what, isKept),
                (what,
                    (bool)(await client.Ask(player,
                        $"{{updateDeckInfo(deck_id:{deck},deck:\"{cards}\"){{validationResult}}}}"))["validationResult"]!));

        // The valid deck was sent first, so a refused one that was stored anyway would replace it
        // or make Single throw.
        Assert.Equal((1, "o50"), await _server.Look(player, static state => (state.deck.Single().deck_id, state.deck.Single().deck)));
    }
}
