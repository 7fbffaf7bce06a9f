/*
 * Passes match events from the code that causes them to the code that reacts, so that neither
 * needs a reference to the other. Each event has one public method that raises it, because C# lets
 * only the declaring class invoke an event. The call is synchronous: handlers run one after
 * another in the order they subscribed, and the method returns after the last. An exception in a
 * handler skips the remaining ones and reaches the caller. Nothing is stored except the
 * subscriptions, so a late subscriber doesn't learn of earlier events.
 */
namespace Rimvale.Match;

/// <summary>
/// The notice board of one match: who must react to what happens elsewhere subscribes here. Who subscribes or leaves while an event is
/// raised does so from the next one on.
/// </summary>
public sealed class RGGameEventManager
{
    /// <param name="tieRound">0 in regular time, then the number of the tie round.</param>
    public delegate void GameEvent(int tieRound);

    /// <summary>
    /// Carries only the card, so a method subscribed to several of the card events can't tell from
    /// its argument which one was raised.
    /// </summary>
    public delegate void CardEvent(Card card);

    public delegate void BallEvent(RGBall ball);

    public delegate void BallResolvedEvent(RGBall ball, BallThrowResult result);

    public delegate void BallScheduledEvent(ScheduledBall ball);

    /// <summary>
    /// The number doesn't say whose score it is; the side follows only from which of the two events
    /// was subscribed to.
    /// </summary>
    public delegate void ScoreEvent(int score);

    /// <param name="score">The local score less the opponent's.</param>
    /// <param name="matchSeconds">How long the animation takes that shows it.</param>
    public delegate void ScoreEventWithAnimationTime(int score, float matchSeconds);

    public delegate void BasketPostEvent(BasketPost post);

    public delegate void StatusChangeEvent(bool status);

    public event GameEvent? OnTimeUp;
    public event GameEvent? OnRoundDidBegin;
    public event CardEvent? OnCardUnlocked;
    public event CardEvent? OnCardActivated;
    public event CardEvent? OnCardDeactivated;
    public event BallEvent? OnBallThrown;
    public event BallEvent? OnBallGenerated;
    public event BallEvent? OnBallRemoved;
    public event BallEvent? OnBallSwiped;
    public event BallResolvedEvent? OnBallResolved;
    public event BallScheduledEvent? OnBallForceRescheduled;
    public event ScoreEvent? OnLocalDisplayedScoreChanged;
    public event ScoreEvent? OnEnemyDisplayedScoreChanged;
    public event ScoreEventWithAnimationTime? OnScoreDifferentialChanged;
    public event BasketPostEvent? OnBasketPostStateChanged;
    public event StatusChangeEvent? OnBallChangeToTutorialLayer;

    /// <summary>
    /// With no subscribers the event is null, and ?. turns the call into a no-op.
    /// </summary>
    public void TimeUp(int tieRound) => OnTimeUp?.Invoke(tieRound);

    public void RoundDidBegin(int tieRound) => OnRoundDidBegin?.Invoke(tieRound);

    public void NotifyCardUnlocked(Card card) => OnCardUnlocked?.Invoke(card);

    public void NotifyCardActivated(Card card) => OnCardActivated?.Invoke(card);

    public void NotifyCardDeactivated(Card card) => OnCardDeactivated?.Invoke(card);

    public void NotifyBallThrown(RGBall ball) => OnBallThrown?.Invoke(ball);

    public void NotifyBallGenerated(RGBall ball) => OnBallGenerated?.Invoke(ball);

    public void NotifyBallRemoved(RGBall ball) => OnBallRemoved?.Invoke(ball);

    public void NotifyBallSwiped(RGBall ball) => OnBallSwiped?.Invoke(ball);

    public void NotifyBallResolved(RGBall ball, BallThrowResult result) => OnBallResolved?.Invoke(ball, result);

    public void NotifyBallForceRescheduled(ScheduledBall ball) => OnBallForceRescheduled?.Invoke(ball);

    public void NotifyLocalDisplayedScoreChanged(int score) => OnLocalDisplayedScoreChanged?.Invoke(score);

    public void NotifyEnemyDisplayedScoreChanged(int score) => OnEnemyDisplayedScoreChanged?.Invoke(score);

    /// <summary>
    /// The caller does the subtraction: at 7 to 10 it passes -3, which goes out unchanged.
    /// </summary>
    public void NotifyScoreDifferentialChanged(int score, float matchSeconds) => OnScoreDifferentialChanged?.Invoke(score, matchSeconds);

    public void BasketPostStateChanged(BasketPost post) => OnBasketPostStateChanged?.Invoke(post);

    /// <summary>
    /// Raised on every call, even if the status is the same as before.
    /// </summary>
    public void BallChangeToTutorialLayer(bool status) => OnBallChangeToTutorialLayer?.Invoke(status);
}
