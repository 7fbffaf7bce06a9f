using System.Globalization;

namespace Rimvale.Game;

/// <summary>The decks that players put their cards in. The cards of the selected one go into the next match.</summary>
public sealed class DeckManager
{
    readonly MainGameHandler _game;

    public DeckManager(List<DeckData> decks, MainGameHandler game)
    {
        (GetDeckDatas, _game) = (decks, game);
        foreach (var saved in Session.deckData)
        {
            if (Find(saved.deck_id) is not { } deck) continue;
            foreach (var (slot, card) in deck.slotsData.Zip(saved.deck.Split(','))) slot.cardId = card;
        }
    }

    public List<DeckData> GetDeckDatas { get; }

    /// <summary>The deck for the next match. Who chose none has the first.</summary>
    public DeckData? SelectedDeck => Find(LocalData.selectedDeck) ?? Find(Session.UserProfile.selected_deck) ?? GetDeckDatas.FirstOrDefault();

    GameSessionManager Session => _game.gameSessionManager;

    GameLocalData LocalData => Session.userLocalDB.gameLocalData;

    /// <summary>Takes a deck for the next match, and those after it.</summary>
    public void Select(DeckData deck)
    {
        // No server asks for it, so that this machine keeps it.
        Session.UserProfile.selected_deck = LocalData.selectedDeck = int.Parse(deck.code, CultureInfo.InvariantCulture);
        Session.SaveUserLocalDB();
    }

    /// <summary>Puts a card into a place of a deck, and tells the server.</summary>
    public void Put(string card, DeckData deck, SlotsDataInfo slot)
    {
        if (!IsOpen(slot)) return;
        // A card is in a deck once.
        foreach (var other in deck.slotsData)
            if (other.cardId == card) other.cardId = "";
        slot.cardId = card;
        Save(deck);
    }

    /// <summary>Whether a slot is open: each opens with its court.</summary>
    public bool IsOpen(SlotsDataInfo slot) =>
        slot.roomID is "" || Session.IsRoomUnlockedFromServer(Codes.GetSecondPartOfCodeSeperatedByDash(slot.roomID));

    /// <summary>Takes cards out of the decks that the player doesn't own, and fills the open slots with others.</summary>
    public void UpdateDefaultCardsForDeck()
    {
        string[] owned = [.. _game.rgVDDataHolder.cardsManager.GetCardsList().Select(static card => card.CardID).Where(Session.IsBoosterCardUnlocked)];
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

    /// <summary>Tells the server which cards are in a deck.</summary>
    public void Save(DeckData deck) => _game.serverGameState.UpdateGameState(
        new UpdateDeckRequest(int.Parse(deck.code, CultureInfo.InvariantCulture), GameSessionManager.GetDeckCardsDataString(deck)));

    DeckData? Find(int id) => GetDeckDatas.Find(deck => deck.code == id.ToString(CultureInfo.InvariantCulture));
}
