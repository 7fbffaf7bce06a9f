namespace Rimvale.Match;

/// <summary>
/// What one card does while it works: what is seen and heard of it, what balls meet, and its say in the match. One is made when its
/// card begins to work, and it is gone when that has ended; a card in the hand has none.
/// <para>
/// Its object is a court of its own: everything below it is placed and built as on the local player's court, whose hoop stands left,
/// and appears mirrored and pale if the card acts on the opponent's. Balls of that side meet its colliders, others don't.
/// </para>
/// <para>
/// The match doesn't know kinds. It asks all effects that act on a side the questions below. Nobody asks one that another card keeps
/// from working (<see cref="Card.suppresed"/>).
/// </para>
/// </summary>
public abstract class CardFx : Component
{
    protected Card Card { get; private set; } = null!;

    protected GameManager Game { get; private set; } = null!;

    /// <summary>The value of the card at its level.</summary>
    protected float Value => Card.cardvalue;

    /// <summary>Whether it acts on the opponent of whoever plays it. Boosters act on the own side.</summary>
    protected virtual bool targetSideIsOpponent => Card.IsAttackCard();

    /// <summary>Whether it acts on the opponent's court, the right one.</summary>
    public bool targetSideIsEnemy { get; private set; }

    /// <summary>The hoop that the side uses on which it acts.</summary>
    protected BasketPost Post => (targetSideIsEnemy ? Game.enemyWorldSimulation : Game.worldSimulation).basketPost;

    public bool IsFxActive { get; private set; }

    internal void Setup(GameManager game, Card card)
    {
        (Game, Card) = (game, card);
        targetSideIsEnemy = card.isEnemyCard != targetSideIsOpponent;
        Object.Layer = targetSideIsEnemy ? RimvaleGameConstants.enemyPlayerLayer : RimvaleGameConstants.localPlayerLayer;
        Object.Scale = targetSideIsEnemy ? new(-1, 1) : Vector2.One;
        Build();
    }

    internal void FadeInAnimation(CardContextData? context)
    {
        IsFxActive = true;
        Begin(context);
    }

    /// <summary>Ends it. The object goes when that has been shown.</summary>
    internal void FadeOutAnimation()
    {
        if (!IsFxActive) return;
        IsFxActive = false;
        Run(Leave(End() * RimvaleConstants.timeScaleCorrection));
    }

    IEnumerator<Wait> Leave(float gameSeconds)
    {
        yield return Wait.Seconds(gameSeconds);
        Object.Destroy();
    }

    // What a kind does. Durations of motions are game seconds: match seconds times RimvaleConstants.timeScaleCorrection.

    /// <summary>Makes everything that the effect will need, so that nothing stutters later.</summary>
    protected virtual void Build() { }

    /// <summary>The card works from now on. Whatever is changed here, <see cref="End"/> changes back.</summary>
    /// <param name="context">What came with the play.</param>
    protected virtual void Begin(CardContextData? context) { }

    /// <summary>The card works no more: all is at once as it was before, apart from what is still seen of it.</summary>
    /// <returns>The match seconds until nothing is seen of it any more.</returns>
    protected virtual float End() => 0;

    /// <summary>Called in each frame while the card works.</summary>
    public virtual void UpdateWithDelta(float gameSeconds) { }

    /// <summary>Another card of its owner keeps it from working for now.</summary>
    public virtual void Suppress() { }

    public virtual void Unsuppress() { }

    /// <summary>A ball of the side on which it acts waits for its throw.</summary>
    public virtual void BallGenerated(RGBall ball) { }

    /// <summary>A ball of either side was thrown.</summary>
    public virtual void BallThrown(RGBall ball) { }

    /// <summary>A ball of either side scored.</summary>
    public virtual void BasketScored(RGBall ball, BallThrowResult result) { }

    public virtual void BasketNotScored(RGBall ball, BallThrowResult result) { }

    // What the match asks about the side on which it acts.

    /// <summary>How long the path is that the player sees while aiming, as a factor.</summary>
    public virtual float AimLength => 1;

    /// <summary>The zone in which all balls appear: 1, 2 or 3.</summary>
    public virtual int? BallZone => null;

    /// <summary>Changes the wait for the next ball, in match seconds.</summary>
    public virtual float BallWait(float wait) => wait;

    /// <summary>The zone for which a basket counts.</summary>
    public virtual int BasketZone(int zone) => zone;

    /// <summary>Whether a ball that falls through the hoop counts.</summary>
    public virtual bool MayScore(RGBall ball) => true;

    /// <summary>Tells a simulated player what to do about it.</summary>
    public virtual void Advise(ref ShotAdvice advice) { }
}

/// <summary>What a simulated player needs to know of the cards in play in order to hit.</summary>
public struct ShotAdvice
{
    /// <summary>How much heavier balls are, in shares of their weight.</summary>
    public float ExtraGravity { get; set; }

    /// <summary>How balls are pushed away from the hoop, in world units per game second squared.</summary>
    public float Wind { get; set; }

    /// <summary>How much higher than usual a ball must rise, in world units. Below 0 it must stay lower.</summary>
    public float ExtraHeight { get; set; }

    /// <summary>Whether only balls off the board count.</summary>
    public bool MustBankShot { get; set; }

    /// <summary>Whether a ball must bounce off the floor first.</summary>
    public bool MustBounce { get; set; }
}
