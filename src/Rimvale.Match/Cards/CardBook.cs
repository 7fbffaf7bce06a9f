namespace Rimvale.Match;

/// <summary>
/// The cards in play: active cards, and ended ones until they are settled. The class also combines what the active cards change about each
/// side's supply of balls.
/// </summary>
public sealed class CardBook(MatchSide own)
{
    /// <summary>Cards that have ended, but aren't settled yet.</summary>
    readonly List<Card> _ended = [];

    /// <summary>Those of the ended cards that collect points. The end of a round waits until they are settled.</summary>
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

    /// <summary>Adds a card that has ended, or was repelled before it could take effect. It stays here until it is settled.</summary>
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

    /// <summary>Returns the card with this id if it is active, or has ended but isn't settled yet; otherwise null.</summary>
    public Card? FindCard(string uniqueCardId, MatchSide side) =>
        side.State.GetActiveCardWithId(uniqueCardId)
        ?? _ended.Find(card => card.Side == side && card.GetUniqueCardId() == uniqueCardId);

    /// <summary>Returns the data of all active cards for a throw of one side, or null if there are none.</summary>
    public List<MultiplayerCardData>? GetCurrentActiveCardDatas(MatchSide side)
    {
        if (own.State.activeCards.Count == 0 && own.Other.State.activeCards.Count == 0) return null;
        List<MultiplayerCardData> records = [];
        foreach (var card in own.Other.State.activeCards) records.Add(card.GetMultiplayerCardData() with { sP = card.Side == side });
        foreach (var card in own.State.activeCards) records.Add(card.GetMultiplayerCardData() with { sP = card.Side == side });
        return records;
    }

    public bool AreAllCardsResolved() => _unresolved.Count == 0;

    /// <summary>Returns whether all cards whose collected points this game must calculate have ended.</summary>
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

    // These methods go through the list backwards, because settling a card removes it.

    /// <summary>Settles the remaining cards without points, because the other game hasn't sent their results in time.</summary>
    public void SettleAllWithoutPoints()
    {
        for (var i = _unresolved.Count - 1; i >= 0; i--) _unresolved[i].SettleWithoutPoints();
    }

    /// <summary>Settles the remaining cards with the points counted here, because the other game doesn't send results.</summary>
    public void GiveUpWaiting()
    {
        for (var i = _unresolved.Count - 1; i >= 0; i--) _unresolved[i].GiveUpWaiting();
    }

    /// <summary>Removes the cards of the previous round.</summary>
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
