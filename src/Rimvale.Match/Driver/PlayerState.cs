namespace Rimvale.Match;

/// <summary>One side of a match: its score, its balls in the air and the cards that it played.</summary>
public sealed class PlayerState
{
    public int score { get; set; }

    /// <summary>The cards that work now, in the order in which they were activated.</summary>
    public List<Card> activeCards { get; } = [];

    /// <summary>What cards of both sides do to this one now. Balls, aim and score ask them.</summary>
    public List<CardFx> effects { get; } = [];

    /// <summary>The effect to which the side's points go in place of its score: of several the newest one.</summary>
    public CardFx? Collector => effects.FindLast(static effect => effect.CollectsPoints);

    /// <summary>The cards that have worked, in the order in which they ended.</summary>
    public List<Card> disposedCards { get; } = [];

    /// <summary>The thrown balls whose outcome isn't known yet.</summary>
    public int numBallsInTheAir { get; set; }

    /// <summary>Whether all of this round is told: neither balls nor cards of the side bring anything any more. A game elsewhere may be ahead.</summary>
    public bool HasEndedThrowing { get; set; }

    /// <summary>How many cards speed the timers of this side's cards up, and how much they do together.</summary>
    public int numCardTimerMults { get; private set; }
    public float cardTimerMult { get; private set; } = 1;

    /// <summary>The zone for which a basket of a ball from a zone counts now. What the side's own cards promise holds, whatever else is in play.</summary>
    public int FindBasketZone(int zone)
    {
        foreach (var effect in effects)
            if (effect.IsAttack)
                zone = effect.BasketZone(zone);
        foreach (var effect in effects)
            if (!effect.IsAttack)
                zone = effect.BasketZone(zone);
        return zone;
    }

    public void AddCard(Card card) => activeCards.Add(card);

    public void RemoveCard(Card card)
    {
        activeCards.Remove(card);
        disposedCards.Add(card);
    }

    public Card? GetActiveCardWithId(string uniqueCardId)
    {
        foreach (var card in activeCards)
            if (card.GetUniqueCardId() == uniqueCardId)
                return card;
        return null;
    }

    public void AddCardTimerMult(float mult)
    {
        numCardTimerMults++;
        cardTimerMult *= mult;
    }

    public void RemoveCardTimerMult(float mult)
    {
        numCardTimerMults--;
        // Without a multiplier nothing may be left of them, not even a rounding error.
        cardTimerMult = numCardTimerMults > 0 ? cardTimerMult / mult : 1;
    }
}
