using System.Globalization;

namespace Rimvale.Game;

/// <summary>The player's decks. In matches against an opponent, the player has the cards of the selected deck.</summary>
public sealed class DeckManager
{
    readonly MainGameHandler _game;
    readonly LocalNotes<DeckNotes> _notes;

    public DeckManager(List<DeckData> decks, MainGameHandler game)
    {
        (GetDeckDatas, _game, _notes) = (decks, game, new(game, "Decks"));
        foreach (var saved in game.collection.Decks)
        {
            if (Find(saved.deck_id) is not { } deck) continue;
            foreach (var (slot, card) in deck.slotsData.Zip(saved.deck.Split(','))) slot.cardId = card;
        }
    }

    public List<DeckData> GetDeckDatas { get; }

    /// <summary>The selected deck. If the player hasn't selected one, it is the first.</summary>
    public DeckData? SelectedDeck =>
        Find(_notes.Known.selectedDeck) ?? Find(Session.UserProfile.selected_deck) ?? GetDeckDatas.FirstOrDefault();

    GameSessionManager Session => _game.gameSessionManager;

    /// <summary>Selects a deck, and saves the selection.</summary>
    public void Select(DeckData deck)
    {
        // The server has no request to select a deck, so save the selection on this machine.
        Session.UserProfile.selected_deck = _notes.Known.selectedDeck = int.Parse(deck.code, CultureInfo.InvariantCulture);
        _notes.Save();
    }

    /// <summary>Returns the ids of the cards in a deck, separated by commas.</summary>
    public static string Join(DeckData deck) => string.Join(',', CardsIn(deck));

    /// <summary>
    /// Puts a card into a slot of a deck, and sends the deck to the server. A card that was in another slot swaps places with the card in
    /// this one. Afterwards, cards move up to fill empty slots.
    /// </summary>
    public void Put(string card, DeckData deck, SlotsDataInfo slot)
    {
        if (!IsOpen(slot)) return;
        if (deck.slotsData.Find(other => other.cardId == card) is { } before) before.cardId = slot.cardId;
        slot.cardId = card;
        var cards = new Queue<string>(CardsIn(deck));
        foreach (var place in deck.slotsData.Where(IsOpen)) place.cardId = cards.TryDequeue(out var next) ? next : "";
        Save(deck);
    }

    /// <summary>Whether a slot is unlocked. Some slots only unlock when the player reaches a court.</summary>
    public bool IsOpen(SlotsDataInfo slot) =>
        slot.roomID is "" || Session.IsRoomUnlockedFromServer(Codes.GetSecondPartOfCodeSeperatedByDash(slot.roomID));

    /// <summary>Removes cards that the player doesn't own from all decks, and fills the empty unlocked slots with other cards.</summary>
    public void UpdateDefaultCardsForDeck()
    {
        string[] owned =
            [.. _game.rgVDDataHolder.cardsManager.GetCardsList().Select(static card => card.CardID).Where(Session.IsBoosterCardUnlocked)];
        foreach (var deck in GetDeckDatas)
        {
            var left = owned.ToList();
            foreach (var slot in deck.slotsData)
                if (!left.Remove(slot.cardId ?? "")) slot.cardId = "";

            var isFilled = false;
            foreach (var slot in deck.slotsData)
            {
                if (left is not [var next, ..] || slot.cardId is not "" || !IsOpen(slot)) continue;
                slot.cardId = next;
                left.RemoveAt(0);
                isFilled = true;
            }
            if (isFilled) Save(deck);
        }
    }

    /// <summary>Sends the cards of a deck to the server.</summary>
    public void Save(DeckData deck) => _game.serverGameState.UpdateGameState(
        new UpdateDeckRequest(int.Parse(deck.code, CultureInfo.InvariantCulture), Join(deck)));

    static IEnumerable<string> CardsIn(DeckData deck) =>
        deck.slotsData.Select(static slot => slot.cardId ?? "").Where(static card => card is not "");

    DeckData? Find(int id) => GetDeckDatas.Find(deck => deck.code == id.ToString(CultureInfo.InvariantCulture));
}

/// <summary>The selection of a deck, as saved on this machine.</summary>
public sealed record DeckNotes
{
    /// <summary>The number of the selected deck, or 0 if none has been selected.</summary>
    public int selectedDeck { get; set; }
}
