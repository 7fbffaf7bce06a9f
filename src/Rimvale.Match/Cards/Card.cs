namespace Rimvale.Match;

/// <summary>
/// One card of one side in a match. It waits in the hand until it unlocks, works for a while after it was played, and is gone then. How
/// it looks is the business of its <see cref="CardLook"/>, and what it does that of its <see cref="CardFx"/>.
/// </summary>
public sealed partial class Card : Component
{
    /// <summary>Match seconds of a card whose record gives it none.</summary>
    const float UsualDuration = 5;

    /// <summary>Match seconds of a card that lasts for some throws.</summary>
    const float EndlessDuration = 1000;

    /// <summary>The match seconds that a suppressed card must have left to work once more.</summary>
    const float WorthResuming = 1;

    bool _hasEnded;
    bool _isEndless;
    bool _isResolved;
    CardResults? _networkResult;

    public required GameManager gameManager { get; init; }

    public required MultiplayerCardData cardData { get; init; }

    /// <summary>Whose it is.</summary>
    public required MatchSide Side { get; init; }

    public bool isEnemyCard => !Side.IsOwn;

    public required Cardbehaviour cardBehaviour { get; init; }

    /// <summary>Its name in the player's language.</summary>
    public string localizedCardName { get; init; } = "";

    public CARD_TYPE cardType => cardData.cT;

    public float cardvalue => cardData.cV;

    /// <summary>Match seconds. What breaks or hurries the card makes it shorter.</summary>
    public float cardDuration { get; private set; }

    /// <summary>The throws that are left of a card that lasts for some throws; -1 for all others.</summary>
    public int numAttempts { get; private set; } = -1;

    /// <summary>Whether it ends with its time.</summary>
    public bool HasTimer => numAttempts < 0 && !_isEndless;

    /// <summary>What it does on the court; there is nothing before it works.</summary>
    public CardFx? cardFx { get; private set; }

    /// <summary>Whether it was played and has left the hand.</summary>
    public bool didBeginActivation { get; private set; }

    /// <summary>Whether it works.</summary>
    public bool activated { get; private set; }

    /// <summary>Whether it worked once.</summary>
    public bool didUse { get; private set; }

    /// <summary>Whether another card keeps it from working for now.</summary>
    public bool suppresed { get; private set; }

    public bool markedToDeactivate { get; private set; }

    /// <summary>Whether another card or the end of the match ended it before its time.</summary>
    public bool isCardCancelled { get; private set; }

    /// <summary>Whether a round has to wait for the card's result.</summary>
    public bool needsToBeResolved => cardFx?.CollectsPoints == true;

    /// <summary>The points that it has collected, and what they are multiplied by.</summary>
    public int cardScore { get; private set; }
    public int cardScoreMultiplier { get; private set; } = 1;

    /// <summary>Told when anything changed that its look must follow.</summary>
    public Signal<Action> Changed { get; } = new();

    GameStateManager Match => gameManager.gsm;

    public string GetUniqueCardId() => cardData.uCID!;

    public string GetCannonicalCardId() => cardData.cCID!;

    /// <summary>The record, as the card's side sees it.</summary>
    public MultiplayerCardData GetMultiplayerCardData()
    {
        cardData.sP = Side.IsOwn;
        return cardData;
    }

    public bool IsAttackCard() => cardBehaviour == Cardbehaviour.Attack;

    /// <summary>Whether each basket of its victim takes time off it.</summary>
    public bool IsBreakable => IsAttackCard() && HasTimer && cardData.cBS > 0;

    /// <summary>When it began to work, in match seconds of the round, or -1.</summary>
    public float WorksSince { get; private set; } = -1;

    /// <summary>The match seconds for which it still works.</summary>
    public float GetTimeLeft() => WorksSince < 0 ? cardDuration : cardDuration - (Match.GetPlayTime() - WorksSince);

    // Playing it.

    /// <summary>The player plays it.</summary>
    public void LocalActivate() => ImmediateActivate(null);

    public void BotPlayCard() => ImmediateActivate(null);

    /// <param name="context">What came with the play, if it wasn't decided here.</param>
    /// <param name="knownDelay">The match seconds until it works, if they weren't decided here.</param>
    public void ImmediateActivate(CardContextData? context, float knownDelay = 0)
    {
        if (didBeginActivation) return;
        didBeginActivation = didUse = true;
        if (Side is { IsOwn: true, Player.DecidesHere: true }) gameManager.metaGameAdapter.LocalCardConsumed(GetCannonicalCardId());
        cardFx = gameManager.effectsManager.MakeCardEffect(this);
        numAttempts = cardFx.Attempts;
        cardScoreMultiplier = cardFx.FirstFactor;
        cardDuration = numAttempts > 0 ? EndlessDuration : cardFx.Duration > 0 ? cardFx.Duration : UsualDuration;
        gameManager.hudManager.CardBeganActivation(this);
        if (context is null && (context = cardFx.CreateContextData()) is not null) context.time = Match.GetPlayTime();
        // What is about this very moment can't wait until another game is as far.
        var delay = context is null ? knownDelay + Delay : 0;
        Side.Sender?.PlayerCardPlayed(this, context, delay);
        if (delay > 0) Run(WorkLater(Match.GetTieAdjustedPlayTime() + delay));
        else Work(context);
    }

    /// <summary>The match seconds from the moment when it is played until it works.</summary>
    float Delay => Side.Player.DecidesHere ? Side.Other.Player.CardDelay : 0;

    IEnumerator<Wait> WorkLater(float time)
    {
        yield return Wait.Until(() => Match.GetTieAdjustedPlayTime() >= time || Match.IsGameEnding());
        if (!Match.DidGameEnd()) Work(null);
    }

    void Work(CardContextData? context)
    {
        activated = true;
        WorksSince = context is { time: > 0 and var time } ? MathF.Min(time, Match.GetPlayTime()) : Match.GetPlayTime();
        gameManager.cardSetup!.CardActivated(this, context);
        // In the other game it may still have been in time.
        if (Match.IsGameEnding()) ForceDispose();
        Changed.Tell?.Invoke();
    }

    // While it works.

    /// <summary>Called in each frame, wherever the card is.</summary>
    public void UpdateWithDelta(float gameSeconds)
    {
        if (!activated)
        {
            if (!didBeginActivation) UpdateLock(gameSeconds / RimvaleConstants.timeScaleCorrection);
            return;
        }
        if (!suppresed) cardFx!.UpdateWithDelta(gameSeconds);
        if (!HasTimer) return;
        // Cards of the other side may let its time run faster.
        cardDuration -= gameSeconds / RimvaleConstants.timeScaleCorrection * (Side.State.cardTimerMult - 1);
        if (GetTimeLeft() <= 0) EndSoon();
    }

    public void BallGenerated(RGBall ball)
    {
        if (activated) cardFx!.BallGenerated(ball);
    }

    public void BallThrown(RGBall ball)
    {
        if (!activated) return;
        cardFx!.BallThrown(ball);
        if (numAttempts <= 0 || ball.Side != Side) return;
        numAttempts--;
        Changed.Tell?.Invoke();
        if (numAttempts == 0) EndSoon();
    }

    public void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (ball.Side != Side && IsBreakable && activated)
        {
            // The card says what a usual ball takes, and some balls are better at it.
            var seconds = cardData.cBS * (ball.Side.Balls.Data?.cardBreakerSeconds / BallPropertyData.UsualBreakerSeconds ?? 1);
            cardDuration -= seconds;
            Broken.Tell?.Invoke(seconds);
        }
        if (activated) cardFx!.BasketScored(ball, result);
    }

    public void BasketNotScored(RGBall ball, BallThrowResult result)
    {
        if (activated) cardFx!.BasketNotScored(ball, result);
    }

    /// <summary>A basket of its victim has taken seconds off it.</summary>
    public Signal<Action<float>> Broken { get; } = new();

    /// <summary>Points that went to the card in place of its side's score.</summary>
    /// <param name="newScore">All that it has now.</param>
    /// <param name="hasScored">Whether the ball scored; none for one that is still in play.</param>
    public void TargetedUserChangedCardScore(int newScore, bool? hasScored)
    {
        cardScore = newScore;
        if (hasScored is { } isBasket) cardScoreMultiplier = cardFx?.NextFactor(cardScoreMultiplier, isBasket) ?? 1;
        Changed.Tell?.Invoke();
    }

    public int GetResolvedCardScore() => cardScore * cardScoreMultiplier;

    // How cards of one side get along.

    /// <summary>Whether it keeps another card of its side from working.</summary>
    public bool DoesOverrideCard(Card? other) => other is not null && other != this && IsInCharge && Names(other);

    public void OverridenByCard(Card other)
    {
        if (!activated || markedToDeactivate || suppresed) return;
        if (!cardFx!.MayPause)
        {
            if (!IsNetworkResolved()) DisintegrateCard();
            return;
        }
        suppresed = true;
        cardFx.Side.State.effects.Remove(cardFx);
        cardFx.Suppress();
        Changed.Tell?.Invoke();
    }

    public bool IsUnsuppressStoppedByCard(Card other) => other.DoesOverrideCard(this) || other.IsInCharge && Names(other);

    public void UnsuppressIfNeeded()
    {
        if (!suppresed || GetTimeLeft() <= WorthResuming) return;
        suppresed = false;
        cardFx!.Side.State.effects.Add(cardFx);
        cardFx.Unsuppress();
        Changed.Tell?.Invoke();
    }

    bool IsInCharge => activated && !isCardCancelled && !markedToDeactivate && !suppresed;

    bool Names(Card other) => cardData.cCL?.Contains(other.GetCannonicalCardId()) == true;

    // Its end.

    /// <summary>Another card chased it off.</summary>
    public void AttackCountered() => DisintegrateCard();

    /// <summary>Another card drives it away before it works. It is only shown arriving and leaving.</summary>
    public void Repel()
    {
        (activated, markedToDeactivate, isCardCancelled) = (false, true, true);
        After(CardLook.WayToWork * RimvaleConstants.timeScaleCorrection, End);
    }

    /// <summary>Ends it because the match goes on without it.</summary>
    public void DisintegrateCard()
    {
        if (!activated || markedToDeactivate) return;
        isCardCancelled = true;
        EndSoon();
    }

    /// <summary>A ball has used it up.</summary>
    public void DisposableCardEvaluated() => EndSoon();

    /// <summary>Lets it work until somebody ends it.</summary>
    public void RemoveTimer()
    {
        (_isEndless, numAttempts) = (true, -1);
        Changed.Tell?.Invoke();
    }

    /// <summary>Ends it because the round is over.</summary>
    public void ForceDispose() => EndSoon();

    /// <summary>Called for cards that are marked.</summary>
    public void Deactivate()
    {
        gameManager.cardSetup!.CardDeactivated(this);
        End();
    }

    void End()
    {
        _hasEnded = true;
        Changed.Tell?.Invoke();
        if (!IsNetworkResolved() || _networkResult is not null) Settle();
    }

    public void PlayRemoveAnimationAndDestroy() => Object.Get<CardLook>().Leave();

    void EndSoon()
    {
        if (markedToDeactivate) return;
        (markedToDeactivate, activated) = (true, false);
    }

    // Between two players, one of them settles the points that a card has collected, and the other one waits to be told.

    public bool isResolvableByCaster => cardFx?.CasterSettles != false;

    MatchSide Resolver => isResolvableByCaster ? Side : Side.Other;

    public bool IsNetworkResolved() => needsToBeResolved && Resolver.Player.ReportsOwnResults;

    public GameMessageSender? GetResolverMessageSender() => Resolver.Sender;

    public CardResults? GetAlreadyComputedResultIfExists() => _networkResult;

    public void CardResultReceived(CardResults results)
    {
        if (_isResolved || !IsNetworkResolved()) return;
        _networkResult = results;
        // Between its mark and its end nobody waits for it yet, and would do so for ever.
        if (_hasEnded) Settle();
    }

    /// <summary>Settles what was seen here, because the other game doesn't tell.</summary>
    public void GiveUpWaiting() => Settle();

    /// <summary>Settles nothing, because the other game has told all and didn't speak of it.</summary>
    public void EndUntold() => CardResultReceived(new() { uCardId = GetUniqueCardId() });

    void Settle()
    {
        if (_isResolved) return;
        _isResolved = true;
        gameManager.CardFinished(this);
    }
}
