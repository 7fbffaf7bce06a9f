namespace Rimvale.Match;

/// <summary>The hand of one side: a rack with three slots. When a card is played, the next one takes its slot.</summary>
public sealed class CardHolder : Component
{
    const float NextCardAfter = 0.25f;
    const float FirstEntrance = 1;
    const float BetweenEntrances = 0.5f;

    // In match seconds: how long a card must be ready before it reminds the player. The next reminder comes after Nudge and Quiet together.
    const float Patience = 4;
    const float Nudge = 1.25f;
    const float Quiet = 2.25f;

    // The upper left corner of the hand on the design sheet.
    const float Left = 1470;
    const float Top = 840;

    readonly Card?[] _cards = new Card?[RimvaleGameConstants.visibleCardSlotsPerSide];
    GameManager _gameManager = null!;
    CardPile _pile = null!;
    float _secondsTillNudge = 0.5f;
    int _lastNudged = -1;
    Tint? _tint;
    bool _isAside;

    public required MatchSide Side { get; init; }

    /// <summary>The cards in the hand, from the first slot to the last.</summary>
    public IEnumerable<Card> Cards => _cards.OfType<Card>();

    /// <summary>Deals a side's cards: the first ones go into the hand, the rest into the pile.</summary>
    public void Deal(GameManager gameManager, List<MultiplayerCardData> cards)
    {
        _gameManager = gameManager;
        var hand = Math.Min(_cards.Length, cards.Count);
        _pile = new(gameManager, [.. cards.Skip(hand)], Side);
        for (var slot = 0; slot < hand; slot++) gameManager.cardSetup!.CreateCard(cards[slot], Side, slot);
        Listen(gameManager.gameEventManager.OnBallResolved, OnBallResolved);
        // Hide the empty rack if the side has no cards at all.
        if (cards.Count == 0) Object.IsOn = false;
    }

    public void ForceDrawCard(string canonicalCardId, int slot) => _pile.ForceDrawCard(canonicalCardId, slot);

    public void ForceAddCard(Card card, int slot)
    {
        // A card without a slot could never be played or removed, so remove the old one now.
        _cards[slot]?.Object.Destroy();
        _cards[slot] = card;
    }

    public int SlotOf(Card card) => Array.IndexOf(_cards, card);

    /// <summary>Removes a card that was played. Soon after, the next one takes its slot.</summary>
    public void RemoveCard(Card card)
    {
        if (SlotOf(card) is not (>= 0 and var slot)) return;
        _cards[slot] = null;
        After(NextCardAfter * RimvaleConstants.timeScaleCorrection, () =>
        {
            if (_cards[slot] is null) _pile.PopNextCardIntoSlot(slot);
        });
    }

    public int GetNumUsableCards() => _cards.Count(static card => card?.IsPressable() == true);

    public Card? GetRandomUsableCard() => Draw(static card => card.IsPressable());

    /// <summary>Returns a random card that hasn't been played yet, locked or not.</summary>
    public Card? CardGetRandomForceUsableCard() => Draw(static card => !card.didBeginActivation);

    /// <summary>Plays a card, for example because it was played in another game or in a recorded match.</summary>
    public void ActivateCardWithId(string uniqueCardId, CardContextData? context, float delay = 0) =>
        Cards.FirstOrDefault(card => card.GetUniqueCardId() == uniqueCardId)?.ImmediateActivate(context, delay);

    /// <summary>Freezes random cards.</summary>
    public void Freeze(int number)
    {
        Card[] cards = [.. Cards.Where(static card => !card.isFrozen)];
        Host.Random.Shuffle(cards);
        foreach (var card in cards.Take(number)) card.SetFrozen(true);
    }

    /// <summary>Shows cracks in the ice, because a basket has shortened the time for which the cards stay frozen.</summary>
    public void CrackIce()
    {
        foreach (var card in Cards) card.Object.Get<CardLook>().CrackIce();
    }

    public void Thaw()
    {
        foreach (var card in Cards) card.SetFrozen(false);
    }

    /// <summary>Brings all cards closer to unlocking.</summary>
    /// <param name="points">The points as the score display shows them.</param>
    public void TakePoints(int points)
    {
        foreach (var card in _cards) card?.ApplyScoreForUnlock(points);
    }

    public void UpdateWithDelta(float gameSeconds)
    {
        foreach (var card in _cards) card?.UpdateWithDelta(gameSeconds);
        if (!Side.IsOwn) return;
        LetAimBeSeen();
        _secondsTillNudge -= gameSeconds / RimvaleConstants.timeScaleCorrection;
        if (_secondsTillNudge > 0) return;
        for (var next = 1; next <= _cards.Length; next++)
        {
            var slot = (_lastNudged + next) % _cards.Length;
            if (_cards[slot] is not { } card || !card.IsPressable() || card.timeSinceUnlock <= Patience) continue;
            (_lastNudged, _secondsTillNudge) = (slot, Nudge + Quiet);
            card.Object.Get<CardLook>().Nudge();
            return;
        }
    }

    /// <summary>Makes the cards transparent while the player pulls the slingshot over them, so that the aim stays visible.</summary>
    void LetAimBeSeen()
    {
        var grip = _gameManager.powerBar.endBall.WorldPosition;
        var corner = DesignSheet.At(Left, Top) + Object.WorldPosition;
        var isAside = _gameManager.trajectoryHelper.isTrajectoryActive && grip.X > corner.X && grip.Y < corner.Y;
        if (isAside == _isAside) return;
        _isAside = isAside;
        _tint ??= Object.Add<Tint>();
        Object.StopTweens();
        _tint.TweenAlpha(isAside ? 0.35f : 1, 0.15f * RimvaleConstants.timeScaleCorrection);
    }

    /// <summary>Moves the cards up out of the rack, the last one first.</summary>
    public void AnimateCardEntrances()
    {
        if (_gameManager.gameStartParameters.gamePlayTutorial is { skipCardEntryAnimations: true }) return;
        var delay = FirstEntrance;
        for (var slot = _cards.Length - 1; slot >= 0; slot--)
        {
            if (_cards[slot] is not { } card) continue;
            card.Object.Get<CardLook>().ComeUp(delay);
            delay += BetweenEntrances;
        }
    }

    void OnBallResolved(RGBall ball, BallThrowResult result)
    {
        if (ball.Side != Side) return;
        var points = result.PointsOf(Side) * _gameManager.rules.displayScoreMultiplier;
        if (points > 0) TakePoints(points);
    }

    /// <summary>Returns the first card that meets the condition, starting at a random slot.</summary>
    Card? Draw(Predicate<Card> willDo)
    {
        var first = Host.Random.Next(_cards.Length);
        for (var i = 0; i < _cards.Length; i++)
            if (_cards[(first + i) % _cards.Length] is { } card && willDo(card))
                return card;
        return null;
    }
}
