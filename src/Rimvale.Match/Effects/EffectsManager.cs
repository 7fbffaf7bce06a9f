namespace Rimvale.Match;

/// <summary>What balls and cards make happen on the courts, beyond their physics.</summary>
public sealed class EffectsManager : Component
{
    GameManager _gameManager = null!;
    CleanShotSplash _localSplash = null!;
    CleanShotSplash _enemySplash = null!;

    /// <summary>Keeps clean shots from being celebrated.</summary>
    public bool cleanShotEffectDisabled { get; set; }

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        _localSplash = Object.Add("CleanShot").Add(new CleanShotSplash { IsEnemy = false });
        _enemySplash = Object.Add("EnemyCleanShot").Add(new CleanShotSplash { IsEnemy = true });
        Object.Add("Words").Add<ShotWords>().Init(gameManager);
    }

    /// <summary>Makes what a played card does. It waits until the card is in the book.</summary>
    public CardFx MakeCardEffect(Card card)
    {
        var effect = Object.Add($"{card.cardType}").Add(CardKindAttribute.MakeEffect(card.cardType));
        effect.Setup(_gameManager, card);
        return effect;
    }

    public void PlayCardEffect(Card card, CardContextData? context) => card.cardFx!.FadeInAnimation(context);

    public void EndCardEffect(Card card) => card.cardFx!.FadeOutAnimation();

    public void PlayCleanShotEffect(bool isEnemy)
    {
        if (cleanShotEffectDisabled) return;
        var hoop = (isEnemy ? _gameManager.enemyWorldSimulation : _gameManager.worldSimulation).basketPost.GetHoopMiddlePosition();
        (isEnemy ? _enemySplash : _localSplash).Play(hoop + new Vector2(0, 0.15f));
        if (!isEnemy) _gameManager.audioManager.PlayOneShotSFX(_gameManager.resourceManager.cleanShot, 0.8f);
    }

    /// <summary>Lets the points of a resolved ball fly to the score that they count for.</summary>
    public void PlayAnimationsForResult(BallThrowResult result, RGBall ball)
    {
        // Cards that collect points take them instead of the score.
        var countsForScore = (ball.enemyBall ? result.enemyTargetCards : result.localTargetCards).Count == 0;
        var differential = result.deltaLocalScore - result.deltaEnemyScore;
        if (ball.enemyBall ? result.finalScoreAnimScore != 0 : !result.intermediaryResult)
            PlayScoreAnimation(
                ball.enemyBall, result.scoreAnimSteps, result.firstScoreAnimScore, result.finalScoreAnimScore, differential, countsForScore);
        else if (!ball.enemyBall && countsForScore)
            _gameManager.hudManager.rightScoreDisplay?.ImmediateSetDeltaScore(result.deltaLocalScore);
    }

    public void PlayScoreAnimation(
        bool isEnemy, IReadOnlyList<ScoreStep> scoreSteps, int firstScore, int finalScore, int deltaScoreDifferential,
        bool doesTargetScoreDisplay)
    {
        if (!isEnemy) PlayHaptic(firstScore);
        if (!_gameManager.gameStartParameters.isRegularGame || firstScore == 0 && finalScore == 0) return;
        var hud = _gameManager.hudManager;
        var isScoreSeen = _gameManager.rules.useTugOfWar ? hud.tugOfWarBar?.IsLive : hud.rightScoreDisplay?.IsLive;
        ScoreAnimation.Create(_gameManager)
            .Begin(scoreSteps, firstScore, finalScore, doesTargetScoreDisplay && isScoreSeen == true, isEnemy, deltaScoreDifferential);
    }

    /// <summary>Shows that a local shot broke a rule and counts nothing.</summary>
    public void PlayFailedShotCrossAnimation(bool isEnemy, int score)
    {
        if (isEnemy) return;
        _gameManager.audioManager.PlayHaptic(_gameManager.audioManager.hapticsConfig.pointsVoided);
        ScoreAnimation.Create(_gameManager).BeginFakedScore(_gameManager.isSinglePlayerGame ? 1 : score, isEnemy);
    }

    void PlayHaptic(int score)
    {
        var (audio, haptics) = (_gameManager.audioManager, _gameManager.audioManager.hapticsConfig);
        if (score is 1 or 2 or 3)
            audio.PlayHaptic(score switch { 1 => haptics.onePointer, 2 => haptics.twoPointer, _ => haptics.threePointer });
    }
}
