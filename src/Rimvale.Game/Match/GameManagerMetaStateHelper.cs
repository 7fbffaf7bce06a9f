/*
 * Ends a match in one of two ways: OnGameWon and OnGameLost tell the session first and then share
 * Close, which silences the music, stops the supply of balls, clears the waiting ones and
 * celebrates. Init must come before either, since all of it goes through _gameManager.
 */
using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Closes a decided match: clears the courts and shows who won.</summary>
public sealed class GameManagerMetaStateHelper : Component
{
    GameManager _gameManager = null!;

    public void Init(GameManager gameManager) => _gameManager = gameManager;

    public void OnGameWon()
    {
        TellSession(won: true);
        Close(_gameManager.animationManager.PlayYouWinAnimation, SoundId.SOUND_ID_LEVEL_WIN);
    }

    public void OnGameLost()
    {
        TellSession(won: false);
        Close(_gameManager.animationManager.PlayYouLoseAnimation, SoundId.SOUND_ID_LEVEL_LOSE);
    }

    void TellSession(bool won)
    {
        // Replays and games that aren't regular don't reach the session, so they can't count as a
        // win or loss there.
        if (_gameManager.gameStartParameters is { isRegularGame: true, isReplay: false }) _gameManager.playerVsPlayer?.handleGameOver(won);
    }

    void Close(Action celebrate, SoundId jingle)
    {
        _gameManager.audioManager.StopGamePlayMusic();
        // The next balls are on their way already.
        _gameManager.ballHelper.StopBallGeneration();
        _gameManager.worldSimulation.ball?.RemoveFromScene(isAnimated: false);
        _gameManager.enemyWorldSimulation.ball?.RemoveFromScene(isAnimated: false);

        var matchSeconds = _gameManager.gsm.delayForGameEndAnimationInSeconds;
        // The delay is in match seconds, so it is converted for After; at zero or below, the
        // celebration runs within this call.
        if (matchSeconds > 0) After(matchSeconds * RimvaleConstants.timeScaleCorrection, Celebrate);
        else Celebrate();

        void Celebrate()
        {
            celebrate();
            if (jingle == SoundId.SOUND_ID_LEVEL_WIN) _gameManager.audioManager.PlayOneShotSFX(_gameManager.resourceManager.crowdCheer);
            var sounds = SoundManager.Of(Host);
            sounds.StopMusicWithID(SoundMusicId.SOUND_ID_MUSIC_loop_gameplay_crowd, fade: 1);
            // The delay equals the fade above, so change both together to keep the jingle clear of
            // the crowd.
            After(1, () => sounds.playSound(jingle));
        }
    }
}
