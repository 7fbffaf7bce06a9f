/*
 * Passes news of a match from the code that notices it to the code that reacts. Each signal is
 * paired with a raising method, which calls the current listeners synchronously with its arguments
 * and returns when the last one has finished. Nothing is stored, queued or checked here, so the
 * caller is responsible for the order of events and for not raising one twice.
 */
namespace Rimvale.Match;

/// <summary>
/// The events of one match. Parts of the match subscribe to the events to which they must react. Subscribing or unsubscribing while an
/// event is raised takes effect from the next event on.
/// </summary>
public sealed class RGGameEventManager
{
    /// <param name="tieRound">0 in regular time, then the number of the tie round.</param>
    public delegate void GameEvent(int tieRound);

    public delegate void CardEvent(Card card);

    public delegate void BallEvent(RGBall ball);

    public delegate void BallResolvedEvent(RGBall ball, BallThrowResult result);

    public delegate void BallScheduledEvent(ScheduledBall ball);

    /// <summary>
    /// Both sides' displayed scores use this type. It doesn't tell whose score changed, so a
    /// handler must know which signal it was added to.
    /// </summary>
    public delegate void ScoreEvent(int score);

    /// <param name="score">The local score minus the opponent's.</param>
    /// <param name="matchSeconds">The duration of the animation that shows the change.</param>
    public delegate void ScoreEventWithAnimationTime(int score, float matchSeconds);

    public delegate void BasketPostEvent(BasketPost post);

    public delegate void StatusChangeEvent(bool status);

    /// <summary>
    /// The signals are created with this object and can't be replaced, so listeners stay subscribed
    /// through tie rounds until they are removed.
    /// </summary>
    public Signal<GameEvent> OnTimeUp { get; } = new();
    public Signal<GameEvent> OnRoundDidBegin { get; } = new();
    public Signal<CardEvent> OnCardUnlocked { get; } = new();
    public Signal<CardEvent> OnCardActivated { get; } = new();
    public Signal<CardEvent> OnCardDeactivated { get; } = new();
    public Signal<BallEvent> OnBallThrown { get; } = new();
    public Signal<BallEvent> OnBallGenerated { get; } = new();
    public Signal<BallEvent> OnBallSwiped { get; } = new();
    public Signal<BallResolvedEvent> OnBallResolved { get; } = new();
    public Signal<BallScheduledEvent> OnBallForceRescheduled { get; } = new();
    public Signal<ScoreEvent> OnLocalDisplayedScoreChanged { get; } = new();
    public Signal<ScoreEvent> OnEnemyDisplayedScoreChanged { get; } = new();
    public Signal<ScoreEventWithAnimationTime> OnScoreDifferentialChanged { get; } = new();
    public Signal<BasketPostEvent> OnBasketPostStateChanged { get; } = new();
    public Signal<StatusChangeEvent> OnBallChangeToTutorialLayer { get; } = new();

    /// <summary>
    /// Without subscribers, a null Listeners makes this do nothing. An exception in one listener
    /// reaches the caller and skips the listeners after it.
    /// </summary>
    public void TimeUp(int tieRound) => OnTimeUp.Listeners?.Invoke(tieRound);

    public void RoundDidBegin(int tieRound) => OnRoundDidBegin.Listeners?.Invoke(tieRound);

    public void NotifyCardUnlocked(Card card) => OnCardUnlocked.Listeners?.Invoke(card);

    public void NotifyCardActivated(Card card) => OnCardActivated.Listeners?.Invoke(card);

    /// <summary>
    /// This only reports. PlayerState.RemoveCard moves the card to the disposed ones and raises no
    /// event itself, so the caller needs both.
    /// </summary>
    public void NotifyCardDeactivated(Card card) => OnCardDeactivated.Listeners?.Invoke(card);

    public void NotifyBallThrown(RGBall ball) => OnBallThrown.Listeners?.Invoke(ball);

    public void NotifyBallGenerated(RGBall ball) => OnBallGenerated.Listeners?.Invoke(ball);

    public void NotifyBallSwiped(RGBall ball) => OnBallSwiped.Listeners?.Invoke(ball);

    /// <summary>
    /// Neither the score nor numBallsInTheAir changes here; that is left to the caller or a
    /// listener.
    /// </summary>
    public void NotifyBallResolved(RGBall ball, BallThrowResult result) => OnBallResolved.Listeners?.Invoke(ball, result);

    public void NotifyBallForceRescheduled(ScheduledBall ball) => OnBallForceRescheduled.Listeners?.Invoke(ball);

    public void NotifyLocalDisplayedScoreChanged(int score) => OnLocalDisplayedScoreChanged.Listeners?.Invoke(score);

    public void NotifyEnemyDisplayedScoreChanged(int score) => OnEnemyDisplayedScoreChanged.Listeners?.Invoke(score);

    /// <summary>
    /// The sign shows who leads: with 4 for the local player and 6 for the opponent, the score
    /// passed is -2.
    /// </summary>
    public void NotifyScoreDifferentialChanged(int score, float matchSeconds) =>
        OnScoreDifferentialChanged.Listeners?.Invoke(score, matchSeconds);

    public void BasketPostStateChanged(BasketPost post) => OnBasketPostStateChanged.Listeners?.Invoke(post);

    /// <summary>
    /// Only the flag is passed, so a listener that needs the ball must get it elsewhere.
    /// </summary>
    public void BallChangeToTutorialLayer(bool status) => OnBallChangeToTutorialLayer.Listeners?.Invoke(status);
}
