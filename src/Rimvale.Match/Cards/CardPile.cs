namespace Rimvale.Match;

/// <summary>The cards that one side hasn't drawn yet.</summary>
public sealed class CardPile(GameManager gameManager, IEnumerable<MultiplayerCardData> cards, MatchSide side)
{
    readonly List<MultiplayerCardData> _upcomingCards = [.. cards];

    /// <summary>
    /// Draws the card that was drawn in another player's game or in a recorded match. The card must still be in the pile, or a manipulated
    /// game could draw the same one repeatedly.
    /// </summary>
    public void ForceDrawCard(string canonicalCardId, int slot)
    {
        if (_upcomingCards.Find(card => card.cCID == canonicalCardId) is { } card) Draw(card, slot);
        else Log.Warning($"ForceDrawCard: there is no card \"{canonicalCardId}\" left.");
    }

    /// <summary>Draws the next card into a free slot. If no card is left, the slot stays empty.</summary>
    public void PopNextCardIntoSlot(int slot)
    {
        if (!side.Player.DecidesHere || _upcomingCards is not [var next, ..]) return;
        Draw(next, slot);
        side.Sender?.PlayerCardDrawn(next, slot);
    }

    void Draw(MultiplayerCardData card, int slot)
    {
        _upcomingCards.Remove(card);
        gameManager.cardSetup!.CreateCard(card, side, slot);
    }
}
