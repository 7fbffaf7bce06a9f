namespace Rimvale.Match;

/// <summary>
/// Keeps book of the cards in play: those that work, with what they together change about balls, and those that have ended and whose points are
/// still on their way.
/// </summary>
public sealed class CardBook(MatchSide own)
{
    /// <summary>Cards that have ended and are still seen.</summary>
    readonly List<Card> _ended = [];

    /// <summary>Those of them whose result is still to come. A round waits for it.</summary>
    readonly List<Card> _unresolved = [];

    public void CardActivated(Card card)
    {
        card.Side.State.AddCard(card);
        if (card.cardFx is { } effect) effect.Side.State.effects.Add(effect);
        UpdateCardBasedValues();
    }

    public void CardDeactivated(Card card)
    {
        card.Side.State.RemoveCard(card);
        if (card.cardFx is { } effect) effect.Side.State.effects.Remove(effect);
        UpdateCardBasedValues();
        CardEnded(card);
    }

    /// <summary>Keeps a card that doesn't work any more, or never did, until it is resolved.</summary>
    public void CardEnded(Card card)
    {
        _ended.Add(card);
        if (card.needsToBeResolved) _unresolved.Add(card);
    }

    public void CardResolved(Card card)
    {
        _ended.Remove(card);
        _unresolved.Remove(card);
    }

    /// <summary>A card that works, or has ended and not left yet.</summary>
    public Card? FindCard(string uniqueCardId, MatchSide side) =>
        side.State.GetActiveCardWithId(uniqueCardId)
        ?? _ended.Find(card => card.Side == side && card.GetUniqueCardId() == uniqueCardId);

    /// <summary>The records of all cards that work, for a throw of one side. Without any there is no list.</summary>
    public List<MultiplayerCardData>? GetCurrentActiveCardDatas(MatchSide side)
    {
        if (own.State.activeCards.Count == 0 && own.Other.State.activeCards.Count == 0) return null;
        List<MultiplayerCardData> records = [];
        foreach (var card in own.Other.State.activeCards) records.Add(card.GetMultiplayerCardData() with { sP = card.Side == side });
        foreach (var card in own.State.activeCards) records.Add(card.GetMultiplayerCardData() with { sP = card.Side == side });
        return records;
    }

    public bool AreAllCardsResolved() => _unresolved.Count == 0;

    /// <summary>Whether this game has told what cards have collected, as far as that is its business.</summary>
    public bool AreOwnCardsSettled()
    {
        return AreSettled(own) && AreSettled(own.Other);

        static bool AreSettled(MatchSide side)
        {
            foreach (var card in side.State.activeCards)
                if (card.needsToBeResolved && !card.IsNetworkResolved())
                    return false;
            return true;
        }
    }

    // Cards leave the list when they are settled.

    /// <summary>Another game has told all of a round.</summary>
    public void EndUntold()
    {
        for (var i = _unresolved.Count - 1; i >= 0; i--) _unresolved[i].EndUntold();
    }

    /// <summary>Another game tells nothing.</summary>
    public void GiveUpWaiting()
    {
        for (var i = _unresolved.Count - 1; i >= 0; i--) _unresolved[i].GiveUpWaiting();
    }

    /// <summary>Forgets the cards of a round that is over.</summary>
    public void BeginRound()
    {
        _ended.Clear();
        _unresolved.Clear();
    }

    void UpdateCardBasedValues()
    {
        var (owns, opponents) = (new BallChanges(), new BallChanges());
        foreach (var card in own.State.activeCards) Add(card.GetMultiplayerCardData(), ref owns, ref opponents);
        foreach (var card in own.Other.State.activeCards) Add(card.GetMultiplayerCardData(), ref opponents, ref owns);
        (own.Balls.Changes, own.Other.Balls.Changes) = (owns, opponents);

        static void Add(MultiplayerCardData card, ref BallChanges casters, ref BallChanges others)
        {
            casters.Add(card.respawnSpeedMultOwn, card.ownLocMod1, card.ownLocMod2, card.ownLocMod3);
            others.Add(card.respawnSpeedMultOpp, card.oppLocMod1, card.oppLocMod2, card.oppLocMod3);
        }
    }
}
