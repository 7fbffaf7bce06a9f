using System.Runtime.CompilerServices;

namespace Rimvale.Match;

// Balls, cards, the input and the opponent's messages don't know each other. They report events here, and the driver notifies the parts
// that must react.
public sealed partial class GameManager
{
    public void BallThrown(RGBall ball)
    {
        foreach (var card in hudManager.activeCards) card.BallThrown(ball);
        tutorialDriver?.BallThrown(ball);
        DragTutorialBallThrown(ball);
        gameEventManager.NotifyBallThrown(ball);
    }

    public void BallGenerated(RGBall ball)
    {
        foreach (var card in hudManager.activeCards) card.BallGenerated(ball);
        gameEventManager.NotifyBallGenerated(ball);
    }

    public void BallDidEnter(RGBall ball, RGBall.BallPath? path)
    {
        courtPack.BallScored(ball);
        BallDidConclude(ball, scoringHelper.BasketScored(ball), path);
        tutorialDriver?.BallDidEnter(ball);
        DragTutorialBallDidEnter(ball);
    }

    public void BallDidNotEnter(RGBall ball, RGBall.BallPath? path)
    {
        BallDidConclude(ball, scoringHelper.BasketNotScored(ball), path);
        tutorialDriver?.BallDidNotEnter(ball);
        DragTutorialBallDidNotEnter(ball);
    }

    /// <summary>Applies points that a ball scores while it is still in play.</summary>
    public void IntermediaryScoreEventDidOccur(RGBall ball, BallThrowResult result)
    {
        scoringHelper.ApplyBallScoredResults(ball, result);
        if (!ball.isNetworkControlled) ball.Side.Sender?.PlayerBallIntermediateScoreEvent(result);
    }

    public void PlayAnimationsForResult(BallThrowResult result, RGBall ball) => effectsManager.PlayAnimationsForResult(result, ball);

    public void BallThrowGestureCompleted(Vector2 velocity)
    {
        if (worldSimulation.ball is { } ball) ballHelper.ThrowBall(ball, velocity);
    }

    /// <summary>Settles the points of a card that has ended, and removes the card.</summary>
    public void CardFinished(Card card)
    {
        if (gameStartParameters.isRegularGame && scoringHelper.CardFinished(card) is var results && !card.IsNetworkResolved())
            card.GetResolverMessageSender()?.PlayerCardResolved(results, card.isResolvableByCaster);
        CardBook.CardResolved(card);
        card.PlayRemoveAnimationAndDestroy();
    }

    /// <summary>Puts a side's next ball somewhere else, because its spot is no longer free.</summary>
    public void RescheduleBall(MatchSide side, bool mustChangeSpot)
    {
        if (!side.Player.DecidesHere) return;
        if (side.Court.ball is { isThrown: false } ball)
        {
            ball.RemoveFromScene(isAnimated: false);
            if (side.IsOwn) inputHelper.ReleaseBall();
        }
        ballHelper.RescheduleBall(side, mustChangeSpot);
    }

    public bool ShouldUseTutorialLayerForBallAndTrajectory() => tutorialDriver?.ShouldUseTutorialLayerForBallAndTrajectory() == true;

    public void UpdateBallLayerStatus() => gameEventManager.BallChangeToTutorialLayer(ShouldUseTutorialLayerForBallAndTrajectory());

    public void SwitchToGreenTrajectoryColor(bool isGreen) => trajectoryHelper.SwitchToGreenTrajectoryColor(isGreen);

    public ShotStatistics GetShotStatistics() => scoringHelper.shotStatistics;

    // These public methods repeat what was done in a remote opponent's game or in a recorded match. Lessons also use ForcePlayCard.

    public void ForceBallAppear(int zone, MatchSide side, Vector2 position, int ballId)
    {
        // No player has this many balls on the court. Without the limit, a tampered opponent's game could freeze this one by sending more.
        const int MostBalls = 50;
        if (side.Court.balls.Count >= MostBalls) return;
        ballHelper.ActualAddBall(zone, side, position, ballId);
        if (side.IsOwn) hudManager.DisplayPointArea(zone);
    }

    public void ForceThrowBall(int ballId, MatchSide side, Vector2 velocity, float angularVelocity, bool mustBounce = false)
    {
        if (FindBall(ballId, side) is not { isThrown: false } ball) return;
        ball.SwitchToBounceFromFloorMode(mustBounce);
        try
        {
            ball.ThrowBall(velocity, angularVelocity);
        }
        catch (Exception error)
        {
            Log.Error($"Ball {ballId} can't be thrown: {error}");
        }
        // The round's end waits for every ball that is counted, so count only balls that are really in the air.
        if (ball.isThrown) side.State.numBallsInTheAir++;
    }

    public void ForcePushBall(int ballId, MatchSide side, Vector2 position, Vector2 velocity, float angularVelocity, Vector2 impulse)
    {
        if (FindBall(ballId, side) is not { } ball) return;
        ball.CourseCorrection(position, velocity, angularVelocity);
        ball.SlamBall(impulse);
    }

    public void ProcessIntermediaryBallScoringEvent(BallThrowResult result, MatchSide side)
    {
        result.intermediaryResult = true;
        if (side.Court.GetBallWithId(result.ballId) is { } ball) IntermediaryScoreEventDidOccur(ball, result);
        // The ball may already have been removed here.
        else scoringHelper.CountUnseen(result);
    }

    public void BallResolved(BallThrowResult result, MatchSide side, RGBall.BallPath? path) =>
        FindBall(result.ballId, side)?.BallResultReceived(result, path);

    public void CardResolved(CardResults results, MatchSide side)
    {
        if (results.uCardId is { } id) CardBook.FindCard(id, side)?.CardResultReceived(results);
    }

    public void ForcePlayCard(string uniqueCardId, MatchSide side, CardContextData? context) =>
        side.Hand.ActivateCardWithId(uniqueCardId, context);

    public void ForceDrawCard(string canonicalCardId, MatchSide side, int slotIndex) =>
        side.Hand.ForceDrawCard(canonicalCardId, slotIndex);

    void BallDidConclude(RGBall ball, BallThrowResult? result, RGBall.BallPath? path)
    {
        if (!gameStartParameters.isRegularGame) return;
        ball.Side.State.numBallsInTheAir--;
        if (result is not null && !ball.isNetworkControlled) ball.Side.Sender?.PlayerBallResolved(result, path);
    }

    void OnCardActivated(Card card)
    {
        if (card.isEnemyCard && dragTutorial.isPlayingDragTutorial && !inputHelper.GetIsDragging()) EndDragTutorial();
        UpdateScoreBackgrounds();
    }

    void OnCardDeactivated(Card card) => UpdateScoreBackgrounds();

    /// <summary>Colours the scores while cards move points from one side to the other.</summary>
    void UpdateScoreBackgrounds()
    {
        hudManager.UpdateScoreBackgrounds(localDrains: Drains(gsm.EnemyPlayerState), enemyDrains: Drains(gsm.LocalPlayerState));

        static bool Drains(PlayerState player) => player.activeCards.Exists(static card => card.GetMultiplayerCardData().pointDrain > 0);
    }

    RGBall? FindBall(int ballId, MatchSide side, [CallerMemberName] string action = "")
    {
        var ball = side.Court.GetBallWithId(ballId);
        if (ball is null) Log.Warning($"{action} called for unknown ballId: {ballId}, {side}");
        return ball;
    }
}
