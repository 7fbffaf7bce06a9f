namespace Rimvale.Match;

/// <summary>The cards of one side that are still to be drawn, in the order of its deck.</summary>
public sealed class CardPile(GameManager gameManager, IReadOnlyCollection<MultiplayerCardData> cards, MatchSide side)
{
    readonly Queue<MultiplayerCardData> _upcomingCards = new(cards);

    /// <summary>Draws the card that another player's game has drawn.</summary>
    public void ForceDrawCard(string canonicalCardId, int slot)
    {
        if (cards.FirstOrDefault(card => card.cCID == canonicalCardId) is not { } card)
        {
            Log.Warning($"ForceDrawCard: there is no card \"{canonicalCardId}\".");
            return;
        }
        gameManager.cardSetup!.CreateCard(card, side, slot);
    }

    /// <summary>Lets the next card take a place that has become free. Without one, that stays empty.</summary>
    public void PopNextCardIntoSlot(int slot)
    {
        if (!side.Player.DecidesHere || !_upcomingCards.TryDequeue(out var next)) return;
        gameManager.cardSetup!.CreateCard(next, side, slot);
        side.Sender?.PlayerCardDrawn(next, slot);
    }
}
