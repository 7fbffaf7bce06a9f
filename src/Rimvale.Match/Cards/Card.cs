namespace Rimvale.Match;

/// <summary>A card of one side in a match, as the rest of the match sees it.</summary>
public abstract class Card : Component
{
    public CARD_TYPE cardType { get; set; }
    public float cardvalue { get; set; }
    public bool isEnemyCard { get; set; }

    /// <summary>Whether another card keeps this one from working for now.</summary>
    public bool suppresed { get; set; }

    public bool markedToDeactivate { get; set; }
    public bool isCardCancelled { get; set; }

    /// <summary>Whether a round has to wait for the card's result.</summary>
    public bool needsToBeResolved { get; set; }

    public bool isResolvableByCaster { get; set; } = true;

    /// <summary>The points that a streak card has collected.</summary>
    public int cardScore { get; set; }

    public abstract string GetUniqueCardId();

    public abstract string GetCannonicalCardId();

    public abstract MultiplayerCardData GetMultiplayerCardData();

    public abstract bool IsAttackCard();

    public abstract bool IsNetworkResolved();

    public abstract GameMessageSender? GetResolverMessageSender();

    public abstract void UpdateWithDelta(float gameSeconds);

    public abstract void BallThrown(RGBall ball);

    public abstract void BasketScored(bool isEnemyBall, BallThrowResult result, RGBall ball);

    public abstract void BasketNotScored(bool isEnemyBall, BallThrowResult result, RGBall ball);

    public abstract void TargetedUserChangedCardScore(int newScore, int resultType);

    public abstract void DisposableCardEvaluated();

    public abstract int GetResolvedCardScore();

    public abstract CardResults? GetAlreadyComputedResultIfExists();

    public abstract void CardResultReceived(CardResults results);

    public abstract void BotPlayCard();

    /// <summary>Ends the card because the round is over.</summary>
    public abstract void ForceDispose();

    /// <summary>Ends the card because the match goes on without it.</summary>
    public abstract void DisintegrateCard();

    public abstract void Deactivate();

    public abstract void PlayRemoveAnimationAndDestroy();
}
