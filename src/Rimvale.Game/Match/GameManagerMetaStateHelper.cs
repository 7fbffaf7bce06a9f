using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Closes a decided match: clears the courts and shows who won.</summary>
public sealed class GameManagerMetaStateHelper : Component
{
    GameManager _gameManager = null!;

    public void Init(GameManager gameManager) => _gameManager = gameManager;

    public void OnGameWon() => Close(_gameManager.animationManager.PlayYouWinAnimation);

    public void OnGameLost() => Close(_gameManager.animationManager.PlayYouLoseAnimation);

    void Close(Action celebrate)
    {
        _gameManager.audioManager.StopGamePlayMusic();
        _gameManager.worldSimulation.ball?.RemoveFromScene(isAnimated: false);
        _gameManager.enemyWorldSimulation.ball?.RemoveFromScene(isAnimated: false);

        var matchSeconds = _gameManager.gsm.delayForGameEndAnimationInSeconds;
        if (matchSeconds > 0) After(matchSeconds * RimvaleConstants.timeScaleCorrection, celebrate);
        else celebrate();
    }
}
