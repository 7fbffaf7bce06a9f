namespace Rimvale.Match;

/// <summary>The state of one side of a match: its score, its balls in the air and the cards that it played.</summary>
public sealed class PlayerState
{
    public int score { get; set; }

    /// <summary>The active cards, in the order in which they were activated.</summary>
    public List<Card> activeCards { get; } = [];

    /// <summary>The effects that cards of both sides have on this side now. They change its balls, aim and score.</summary>
    public List<CardFx> effects { get; } = [];

    /// <summary>
    /// The effect that collects the side's points, so that they aren't added to the side's score yet. The newest one if there are several,
    /// or null.
    /// </summary>
    public CardFx? Collector => effects.FindLast(static effect => effect.CollectsPoints);

    /// <summary>The cards that were active and have ended, the latest one last.</summary>
    public List<Card> disposedCards { get; } = [];

    /// <summary>
    /// The number of thrown balls whose outcome isn't known yet. In challenges and events that are played alone, it is never reduced.
    /// </summary>
    public int numBallsInTheAir { get; set; }

    /// <summary>
    /// Whether the side has finished this round: its balls score no more points. A remote opponent can have finished before the time is up
    /// here.
    /// </summary>
    public bool HasEndedThrowing { get; set; }

    /// <summary>The number of active effects that speed up the timers of this side's cards.</summary>
    public int numCardTimerMults { get; private set; }
    /// <summary>The speed of the timers of this side's cards, as a factor.</summary>
    public float cardTimerMult { get; private set; } = 1;

    /// <summary>
    /// Returns the zone whose points count for a basket that was thrown from the given zone: cards can replace it by another zone. The
    /// side's own cards are applied last, so that they always take effect.
    /// </summary>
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
        // Without any multiplier, reset the factor to exactly 1, because divisions leave rounding errors.
        cardTimerMult = numCardTimerMults > 0 ? cardTimerMult / mult : 1;
    }
}
