namespace Rimvale.Match;

/// <summary>
/// The scoring of balls. The thrower's game creates a ball's result from the ball's zone, what it touched and the cards in play. Then both
/// games apply this result.
/// </summary>
public sealed class GameManagerScoringHelper : Component
{
    public const int CleanShotBonus = 1;

    const float CardResultAnimationTime = 1.5f;

    GameManager _gameManager = null!;
    GameStateManager _gsm = null!;
    bool _disableCleanShots;

    public ShotStatistics shotStatistics { get; } = new();

    public void Init(GameManager gameManager)
    {
        (_gameManager, _gsm) = (gameManager, gameManager.gsm);
        _disableCleanShots = gameManager.gameStartParameters.gamePlayTutorial is { tutorialType: TutorialType.SLINGSHOT };
    }

    /// <summary>Counts a ball that went in. Returns null if the match has already ended, because the ball no longer counts.</summary>
    public BallThrowResult? BasketScored(RGBall ball) => Conclude(ball, MakeScore);

    public BallThrowResult? BasketNotScored(RGBall ball) => Conclude(ball, MakeMiss);

    /// <summary>Returns a result for points that a ball gains or loses while it is still in play.</summary>
    public static BallThrowResult GetIntermediaryScoreEvent(RGBall ball, int throwersPoints, int opponentsPoints)
    {
        var result = new BallThrowResult
        {
            intermediaryResult = true, ballId = ball.ballId, pointArea = ball.baseScore, firstScoreAnimScore = throwersPoints
        };
        SetPoints(result, ball, throwersPoints, opponentsPoints);
        return result;
    }

    public void ApplyBallScoredResults(RGBall ball, BallThrowResult result)
    {
        if (!result.intermediaryResult) TellCards(ball, result);
        var animationTime = ScoreAnimation.GetEstimatedAnimationTime(result);
        Credit(_gameManager.Own);
        Credit(_gameManager.Opponent);
        if (!result.intermediaryResult && ball.Side.IsOwn) shotStatistics.ShotResult(ball.baseScore, result.didScore, result.isCleanShot);
        _gameManager.PlayAnimationsForResult(result, ball);
        _gameManager.gameEventManager.NotifyBallResolved(ball, result);

        void Credit(MatchSide side)
        {
            var (cards, points) = (result.TargetsOf(side), result.PointsOf(side));
            // If cards collect the side's points, its score doesn't change yet.
            foreach (var target in cards)
                if (target.uniqueCardId is { } id && _gameManager.CardBook.FindCard(id, target.OwnerOf(side)) is { } card)
                    card.TargetedUserChangedCardScore(target.resetCardScore ? 0 : card.cardScore + points,
                        result.intermediaryResult ? null : result.didScore);
            if (cards.Count == 0) _gsm.PlayerScored(side.State, points, animationTime);
        }
    }

    /// <summary>Adds the points of a ball that no longer exists in this game.</summary>
    public void CountUnseen(BallThrowResult result)
    {
        var change = result.Counted;
        _gsm.PlayerScored(_gsm.LocalPlayerState, change.Local, 0);
        _gsm.PlayerScored(_gsm.EnemyPlayerState, change.Enemy, 0);
        _gameManager.hudManager.ApplyEndOfScoreAnimations(change);
    }

    /// <summary>Adds the points that a finished card has collected, if any, to the scores.</summary>
    public CardResults CardFinished(Card card)
    {
        var results = card.GetAlreadyComputedResultIfExists();
        if (results is null)
        {
            results = new();
            if (card.cardFx is { CollectsPoints: true } effect)
            {
                results.uCardId = card.GetUniqueCardId();
                // Points that the card was still collecting when the match was decided don't count.
                var points = _gsm.DidGameEnd() ? 0 : card.GetResolvedCardScore();
                if (effect.Side.IsOwn) results.deltaLocalScore = points;
                else results.deltaEnemyScore = points;
            }
        }
        _gsm.PlayerScored(_gsm.LocalPlayerState, results.deltaLocalScore, CardResultAnimationTime);
        _gsm.PlayerScored(_gsm.EnemyPlayerState, results.deltaEnemyScore, CardResultAnimationTime);
        card.Object.Get<CardLook>().Deliver(new(results.deltaLocalScore, results.deltaEnemyScore));
        return results;
    }

    static void SetPoints(BallThrowResult result, RGBall ball, int throwersPoints, int opponentsPoints) =>
        (result.deltaLocalScore, result.deltaEnemyScore) =
            ball.Side.IsOwn ? (throwersPoints, opponentsPoints) : (opponentsPoints, throwersPoints);

    BallThrowResult? Conclude(RGBall ball, Func<RGBall, BallThrowResult> make)
    {
        if (_gsm.DidGameEnd()) return null;
        var result = ball.GetAlreadyComputedResultIfExists();
        if (result is null)
        {
            result = make(ball);
            result.ballId = ball.ballId;
            // Only one card collects the points of a basket, but after a miss all collecting cards lose their points.
            var collector = ball.Side.State.Collector;
            foreach (var effect in ball.Side.State.effects)
                if (effect.CollectsPoints && (effect == collector || !result.didScore))
                    result.TargetsOf(ball.Side).Add(new()
                    {
                        uniqueCardId = effect.Card.GetUniqueCardId(), cardOwnerIsOpponent = effect.IsAttack,
                        resetCardScore = !result.didScore
                    });
        }
        ApplyBallScoredResults(ball, result);
        return result;
    }

    BallThrowResult MakeScore(RGBall ball)
    {
        var thrower = ball.Side.State;
        var zone = ZoneOf(ball);
        var isClean = !ball.didTouchPost && !_disableCleanShots;
        var result = new BallThrowResult { didScore = true, firstScoreAnimScore = zone, pointArea = zone, isCleanShot = isClean };
        var score = zone;
        if (isClean) Add(CleanShotBonus);
        // Some cards count if they were active when the ball was thrown. All others count if they are active when it goes in.
        foreach (var effect in ball.EffectsAtThrow) AddPoints(effect.Card);
        foreach (var card in thrower.activeCards)
            if (card.cardFx?.GoesWithBall != true)
                AddPoints(card);
        foreach (var card in thrower.activeCards)
        {
            var factor = card.GetMultiplayerCardData().scoreMultiplier;
            if (factor == 1) continue;
            score *= factor;
            result.scoreAnimSteps.Add(new(factor, isMult: true));
        }
        result.finalScoreAnimScore = score;
        SetPoints(result, ball, score, -thrower.effects.Sum(static effect => effect.TakenPoints));

        if (!ball.didTouchPost) _gameManager.effectsManager.PlayCleanShotEffect(ball.Side);
        return result;

        void AddPoints(Card card)
        {
            if (card.Side != ball.Side) return;
            var record = card.GetMultiplayerCardData();
            if (isClean) Add(record.cleanShotMod);
            if (ball.didTouchWood) Add(record.bankShotMod);
            Add(record.pointModifier);
        }

        void Add(int points)
        {
            if (points == 0) return;
            score += points;
            result.scoreAnimSteps.Add(new(points, isMult: false));
        }
    }

    static BallThrowResult MakeMiss(RGBall ball)
    {
        var result = new BallThrowResult { pointArea = ZoneOf(ball) };
        foreach (var effect in ball.EffectsAtThrow)
            if (effect.EndsWithMiss)
                result.UsedUpBy(effect.Card.Side).Add(effect.Card.GetUniqueCardId());
        foreach (var card in ball.Side.Other.State.activeCards)
        {
            var record = card.GetMultiplayerCardData();
            result.pointDrain += record.pointDrain;
            result.pointSubtract += record.pointSubtract;
            if (record.pointSubtract != 0) result.scoreAnimSteps.Add(new(-record.pointSubtract, isMult: false));
        }
        result.finalScoreAnimScore = -result.pointDrain - result.pointSubtract;
        SetPoints(result, ball, result.finalScoreAnimScore, result.pointDrain);
        return result;
    }

    static int ZoneOf(RGBall ball) => ball.Side.State.FindBasketZone(Math.Max(1, ball.baseScore));

    void TellCards(RGBall ball, BallThrowResult result)
    {
        Tell(_gameManager.Opponent, result.enemyCardIdsToNotify);
        Tell(_gameManager.Own, result.localPlayerCardIdsToNotify);

        void Tell(MatchSide side, List<string>? toNotify)
        {
            var cards = side.State.activeCards;
            for (var i = 0; i < cards.Count;)
            {
                var card = cards[i];
                var id = card.GetUniqueCardId();
                if (toNotify is null || toNotify.Contains(id))
                {
                    if (result.didScore) card.BasketScored(ball, result);
                    else card.BasketNotScored(ball, result);
                }
                if (result.UsedUpBy(side).Contains(id)) card.DisposableCardEvaluated();
                // If the calls above have removed this card from the list, the next card is already at index i.
                if (i < cards.Count && cards[i] == card) i++;
            }
        }
    }
}
