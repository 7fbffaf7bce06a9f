/*
 * Checks how DeckManager fills and rearranges the four slots of a deck. The first test loads a
 * saved deck through all managers, has the gaps filled and looks at the request sent to the
 * server. The second creates a manager for one deck and puts a card into a slot directly. In both,
 * the first three slots name no room and are open, while the fourth names one that the player
 * hasn't reached.
 */
namespace Rimvale.Game.Tests;

public sealed class DeckManagerTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// A saved card that is doubled or no longer owned leaves its slot empty, and owned cards then
    /// fill the slots from the first on: o9,o2 becomes o1,o2, but o2,o2 becomes o2,o1.
    /// </summary>
    [Theory]
    [InlineData("a new player", 0, "", "o1,o2", "o1,o2")]
    [InlineData("a deck with room left", 1, "o2", "o1,o2,o3", "o2,o1,o3")]
    [InlineData("a card twice", 1, "o2,o2", "o1,o2", "o2,o1")]
    [InlineData("a card that isn't the player's any more", 1, "o9,o2", "o1,o2", "o1,o2")]
    [InlineData("more cards than open slots", 1, "", "o1,o2,o3,o4,o5", "o1,o2,o3")]
    public void Unlocked_deck_slots_are_filled_with_owned_cards(string _, int selected, string saved, string owned, string then)
    {
        string[] rooms = ["", "", "", "oc6-o23"];
        var configuration = new RG_VDDataHolder
        {
            cardModelInfo = [.. Enumerable.Range(1, 9).Select(static number => new CardModel { CardID = $"o{number}" })],
            deckInfo = [.. Enumerable.Range(1, 2).Select(number =>
                new DeckData { code = $"{number}", slotsData = [.. rooms.Select(static room => new SlotsDataInfo { roomID = room })] })],
        };
        _game.Server.Answer = static _ => (200, """{"data":{"updateDeckInfo":{"status":200,"validationResult":true,"version":1}}}""");
        _game.Session.UserProfile.selected_deck = selected;
        _game.Session.Rooms = [new() { room_id = "o22" }];
        _game.Root.collection.Decks = [new() { deck_id = 1, deck = saved }];
        _game.Session.SessionCardDetails = [.. owned.Split(',').Select(static id => new CardsSessionInfo { card_id = id })];
        _game.Root.InstallConfiguration(configuration);
        _game.Root.IntializeAllManagers();
        var decks = _game.Root.Managers!.deckManager;

        // The second call finds nothing left to fill and must not send the deck again, which the
        // single request below proves.
        decks.UpdateDefaultCardsForDeck();
        decks.UpdateDefaultCardsForDeck();

        Assert.Equal(then, DeckManager.Join(decks.SelectedDeck!));
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        Assert.Single(_game.Server.Questions, question => question.Body.Contains("deck_id:1,deck:") && question.Body.Contains(then));
    }

    /// <summary>
    /// A card from the same deck changes places with the one in the target slot. If that slot is
    /// empty, the later cards move up: o1 put into the third slot of o1,o2 gives o2,o1. The locked
    /// fourth slot, place 3, changes nothing.
    /// </summary>
    [Theory]
    [InlineData("o1,o2,o3", "o1", 2, "o3,o2,o1")]
    [InlineData("o1,o2", "o1", 2, "o2,o1")]
    [InlineData("o1", "o3", 2, "o1,o3")]
    [InlineData("o1,o2,o3", "o4", 0, "o4,o2,o3")]
    [InlineData("o1,o2,o3", "o1", 3, "o1,o2,o3")]
    public void Putting_a_card_into_a_deck_slot_leaves_no_gap(string cards, string card, int place, string then)
    {
        string[] rooms = ["", "", "", "oc6-o23"];
        var deck = new DeckData { code = "1", slotsData = [.. rooms.Select(static room => new SlotsDataInfo { roomID = room })] };
        _game.Root.collection.Decks = [new() { deck_id = 1, deck = cards }];
        new DeckManager([deck], _game.Root).Put(card, deck, deck.slotsData[place]);
        // Reading stops at the first empty slot, so a gap would shorten the list and fail the
        // comparison.
        Assert.Equal(then.Split(','), deck.slotsData.Select(static slot => slot.cardId).TakeWhile(static id => id is not (null or "")));
    }
}
