namespace Rimvale.Match;

/// <summary>The handler of a match's end. It records the results, clears the courts and shows who has won.</summary>
public sealed class GameManagerMetaStateHelper : Component
{
    GameManager _gameManager = null!;

    public void Init(GameManager gameManager) => _gameManager = gameManager;

    public void OnGameWon() => Close(hasWon: true);

    public void OnGameLost() => Close(hasWon: false);

    void Close(bool hasWon)
    {
        _gameManager.audioManager.StopGamePlayMusic();
        if (_gameManager.gameStartParameters.isRegularGame) CloseRegularGame(hasWon);
        // The next balls may already be scheduled or waiting. Balls in the air still land.
        _gameManager.ballHelper.StopBallGeneration();
        _gameManager.worldSimulation.RemoveWaitingBall();
        _gameManager.enemyWorldSimulation.RemoveWaitingBall();

        var matchSeconds = _gameManager.gsm.delayForGameEndAnimationInSeconds;
        if (matchSeconds > 0) After(matchSeconds * RimvaleConstants.timeScaleCorrection, () => Celebrate(hasWon));
        else Celebrate(hasWon);
    }

    void CloseRegularGame(bool hasWon)
    {
        var adapter = _gameManager.metaGameAdapter;
        var figures = adapter.GetGameEndParameters();
        WriteFigures(figures);
        _gameManager.analyticsManager.TriggerPelloraPlayEndEvent();
        _gameManager.analyticsManager.TriggerGameEndedEvent(figures);
        _gameManager.CleanUpForGameEnd();
        if (_gameManager.gameStartParameters is { gameType: RGGameType.SpecialEvent_PVP_Streak, isReplay: false })
        {
            if (hasWon) adapter.IncrementPVPEventWinCount();
            else adapter.IncrementPVPEventLoseCount();
        }
        _gameManager.Opponent.Player.MatchDidEnd(hasWon);
    }

    /// <summary>Writes the duration and the current scores to the end parameters.</summary>
    public void WriteFigures(GameEndParameters figures)
    {
        var gsm = _gameManager.gsm;
        figures.totalGameDuration = gsm.GetTotalGameDuration();
        (figures.playerScore, figures.enemyScore) = (gsm.LocalPlayerState.score, gsm.EnemyPlayerState.score);
        (figures.localPlayerScore, figures.enemyPlayerScore) =
            _gameManager.rules.useTugOfWar && _gameManager.hudManager.tugOfWarBar is { } bar
                ? (bar.GetCurrentScore(), bar.GetCurrentRedScore())
                : (figures.playerScore, figures.enemyScore);
    }

    /// <summary>Shows the player how the match went.</summary>
    public void Celebrate(bool hasWon)
    {
        var (parameters, announcements) = (_gameManager.gameStartParameters, _gameManager.animationManager);
        if (_gameManager.hudManager.SoloHud is { } solo)
        {
            solo.Leave(announcements.GoOn);
        }
        else
        {
            if (hasWon) announcements.PlayYouWinAnimation();
            else announcements.PlayYouLoseAnimation(parameters.enemyPlayerName);
            _gameManager.Voices.EndMatch(hasWon);
        }
        // A challenge can't be lost: when it ends, all points so far count.
        var jingle = hasWon || parameters.challengeMainConfigInfo is not null ? SoundId.SOUND_ID_LEVEL_WIN : SoundId.SOUND_ID_LEVEL_LOSE;
        var sounds = SoundManager.Of(Host);
        sounds.StopMusicWithID(SoundMusicId.SOUND_ID_MUSIC_loop_gameplay_crowd, fade: 1);
        After(1, () => sounds.playSound(jingle));
    }
}
