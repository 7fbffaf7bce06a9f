namespace Rimvale.Match;

public enum GameResult { Undetermined, Won, Lost, Tied }

/// <summary>Whether the local ball waits on its spot.</summary>
public enum BallState { Ready, WaitingToAdd }

/// <summary>Knows where a match stands: it has the clock and the rounds, switches both sides' input, and decides who has won.</summary>
/// <remarks>
/// A match knows three times, and every name says which one it means. Game seconds are the engine's: they drive physics and motions.
/// Match seconds are game seconds over <see cref="RimvaleConstants.timeScaleCorrection"/>: the clock, the balls' timers and the bot
/// count them. Real seconds pass outside.
/// </remarks>
public sealed class GameStateManager : Component
{
    /// <summary>The least wait before the end of a tug of war is celebrated, in match seconds.</summary>
    const float ShortestTugOfWarEnd = 1.5f;

    GameManager _gameManager = null!;
    LastBalls _lastBalls = null!;
    GamePlayTutorialDriver? _tutorialDriver;
    bool _isLeftToScript;
    double _criticalAnimationsEnd;
    bool _playerInputEnabled = true;
    bool _enemyInputEnabled = true;

    public RGGameState gs { get; } = new();

    public required MatchPace Pace { get; init; }

    public MatchPhase Phase { get; private set; }

    public GameResult gameResult { get; private set; }
    public bool isGameResultFromForfeit { get; private set; }

    /// <summary>Whether the match doesn't end by its clock.</summary>
    public bool nonTimerGame { get; private set; }

    /// <summary>Written by the ball supply.</summary>
    public BallState ballState { get; set; } = BallState.WaitingToAdd;

    /// <summary>The round that is played: 0 for regular time, then the tie rounds.</summary>
    public int currentTieRound { get; private set; }

    /// <summary>The round that is being prepared. Otherwise it is the current one.</summary>
    public int upcomingTieRound { get; private set; }

    /// <summary>How long the end's celebration has to wait, in match seconds.</summary>
    public float delayForGameEndAnimationInSeconds { get; private set; }

    // A script may let the match end by a score, and hold that back.
    public bool usePlayerScoreInsteadOfTimerToWin { get; private set; }
    public int playerScoreToWin { get; private set; } = -1;
    public bool tutorialAllowGameEnd { get; private set; } = true;

    /// <summary>Refuses all input, as in a replay.</summary>
    public bool noInputLock { get; set; }

    public bool playerInputEnabled
    {
        get => _playerInputEnabled && !noInputLock && !Pace.IsTooFastToPlay;
        set => _playerInputEnabled = value;
    }

    public bool enemyInputEnabled
    {
        get => _enemyInputEnabled && !noInputLock;
        set => _enemyInputEnabled = value;
    }

    /// <summary>Whether a side may throw and play cards.</summary>
    public bool IsInputOn(MatchSide side) => side.IsOwn ? playerInputEnabled : enemyInputEnabled;

    // What most want to know of the phase.

    /// <summary>Whether the first countdown is over. Who leaves before ends it too.</summary>
    public bool didBeginGame => Phase > MatchPhase.Countdown;

    /// <summary>Whether the time of a round is up that isn't decided yet, or was a tie.</summary>
    public bool IsTimeUp() => Phase is MatchPhase.LastBalls or MatchPhase.TieBreak;

    /// <summary>Whether it is too late for anything new in this round.</summary>
    public bool IsGameEnding() => Phase > MatchPhase.Running;

    public bool DidGameEnd() => Phase == MatchPhase.Over;

    public PlayerState LocalPlayerState => _gameManager.Own.State;

    public PlayerState EnemyPlayerState => _gameManager.Opponent.State;

    /// <summary>The match seconds played in this round.</summary>
    public float GetPlayTime() => gs.playTime;

    /// <summary>The match seconds left in this round; below 0 while its end is handled.</summary>
    public float GetTimeLeft() => gs.GetTimeLeft();

    /// <summary>Puts the moments of all rounds in order.</summary>
    public float GetTieAdjustedPlayTime() => currentTieRound * 1000 + gs.playTime;

    public float GetTotalGameDuration() => gs.GetTotalGameDuration();

    public string GetGameEndTypeForAnalytics() => isGameResultFromForfeit ? $"{gameResult}_forfeit" : gameResult.ToString();

    public void Init(GameManager gameManager)
    {
        (_gameManager, _lastBalls) = (gameManager, new(gameManager));
        gs.gameDuration = MathF.Max(0, gameManager.gameStartParameters.GetGameDuration());
        nonTimerGame = gs.gameDuration == 0;
    }

    public void SetTutorialDriver(GamePlayTutorialDriver driver)
    {
        _tutorialDriver = driver;
        usePlayerScoreInsteadOfTimerToWin = driver.GetUsePlayerScoreInsteadOfTimerToWin();
        playerScoreToWin = driver.GetPlayerScoreToWin();
        nonTimerGame |= usePlayerScoreInsteadOfTimerToWin;
    }

    public void SetPlayerScoreToWin(int score) => playerScoreToWin = score;

    public void TutorialAllowGameEnd(bool isAllowed) => tutorialAllowGameEnd = isAllowed;

    // The way of a match.

    /// <summary>The countdown is over.</summary>
    public void GameDidStart()
    {
        Phase = MatchPhase.Running;
        _gameManager.gameEventManager.RoundDidBegin(0);
    }

    /// <summary>Moves the match on by a frame.</summary>
    public void UpdateWithDelta(float matchSeconds)
    {
        if (Phase == MatchPhase.Over) return;
        Pace.Follow(gs.playTime);
        gs.playTime += matchSeconds;
        if (Phase == MatchPhase.Running)
        {
            var isClockDown = !nonTimerGame && gs.GetTimeLeft() <= 0;
            if (isClockDown) SoundManager.Of(Host).playSound(SoundId.SOUND_ID_TIMEUP);
            if (isClockDown || HasReachedGoal()) EndRound();
        }
        // Somebody else ends the other kinds.
        if (Phase == MatchPhase.LastBalls && !_isLeftToScript && _gameManager.gameStartParameters.isRegularGame) FinishRound(matchSeconds);
    }

    /// <summary>A live opponent says that no more throws will come in this round. It may still run here.</summary>
    public void EnemyThrowingEnded() => EnemyPlayerState.HasEndedThrowing = true;

    /// <summary>Starts the tie round that was prepared.</summary>
    public void GameManagerReadyToBeginTieRound()
    {
        Phase = MatchPhase.Running;
        currentTieRound = upcomingTieRound;
        gs.ResetStateForTieRound(RimvaleGameConstants.tieDuration);
        LocalPlayerState.HasEndedThrowing = EnemyPlayerState.HasEndedThrowing = false;
        _gameManager.CardBook.BeginRound();
        EnableInput();
        _gameManager.gameEventManager.RoundDidBegin(currentTieRound);
    }

    /// <summary>Takes match seconds off the round.</summary>
    public void Shorten(float matchSeconds) => gs.gameDuration -= matchSeconds;

    /// <summary>Catches up when the opponent's clock is ahead; the own one never goes back.</summary>
    public void SyncToOpponentTime(float opponentPlayTime, int tieRound)
    {
        var gap = opponentPlayTime - gs.playTime;
        if (tieRound != currentTieRound || Phase > MatchPhase.LastBalls || gap <= 0) return;
        if (gap < RimvaleGameConstants.immediateTimeSyncUpperLimit)
        {
            gs.playTime = opponentPlayTime;
            return;
        }
        Pace.CatchUp(gs.playTime, opponentPlayTime);
        if (Pace.IsTooFastToPlay) _gameManager.touchInput.CancelCurrentTouches();
    }

    /// <param name="player">The side that scored.</param>
    /// <param name="score">The points, which may be below 0.</param>
    /// <param name="animationTime">How many match seconds it takes to show them.</param>
    public void PlayerScored(PlayerState player, int score, float animationTime)
    {
        if (score == 0) return;
        player.score += score;
        _gameManager.gameEventManager.NotifyScoreDifferentialChanged(LocalPlayerState.score - EnemyPlayerState.score, animationTime);
    }

    /// <summary>Takes over the scores that were told elsewhere.</summary>
    public void TakeScores(int score, int opponentsScore)
    {
        if ((score, opponentsScore) == (LocalPlayerState.score, EnemyPlayerState.score)) return;
        (LocalPlayerState.score, EnemyPlayerState.score) = (score, opponentsScore);
        _gameManager.gameEventManager.NotifyScoreDifferentialChanged(score - opponentsScore, 0);
    }

    // Its end. Only the first one counts.

    public void PlayerDisconnected() => HandleGameOver(GameResult.Lost, isForfeit: true);

    public void EnemyDisconnected() => HandleGameOver(GameResult.Won, isForfeit: true);

    public void HandleGameOverWithWinAfterTutorial() => HandleGameOver(GameResult.Won);

    public void SinglePlayerGameOver(GameResult result) => HandleGameOver(result);

    /// <param name="isWin">Whether the local player has pulled the rope over.</param>
    /// <param name="animationTime">The match seconds that the bar needs to show it.</param>
    public void GameOverWithTugOfWar(bool isWin, float animationTime)
    {
        if (usePlayerScoreInsteadOfTimerToWin)
        {
            EndRound();
            return;
        }
        _gameManager.hudManager.DisableTimerUpdates();
        HandleGameOver(isWin ? GameResult.Won : GameResult.Lost, extraDelay: MathF.Max(ShortestTugOfWarEnd, animationTime));
    }

    /// <summary>Ends a match between two players as both games have heard it.</summary>
    public void EndAsAgreed(int score, int opponentsScore)
    {
        if (DidGameEnd()) return;
        // A basket may have come after the last one that counts.
        TakeScores(score, opponentsScore);
        var isWin = score > opponentsScore;
        if (_gameManager.rules.useTugOfWar && _gameManager.hudManager.tugOfWarBar is { IsPulledOver: true } rope) rope.End(isWin);
        else HandleGameOver(isWin ? GameResult.Won : GameResult.Lost);
    }

    /// <summary>Lets the end's celebration wait for an animation that begins now.</summary>
    public void MustWaitAnimationForGameEndPlayWillBeginWithDuration(float matchSeconds) =>
        _criticalAnimationsEnd = Math.Max(_criticalAnimationsEnd, Clock.Now + RimvaleConstants.timeScaleCorrection * matchSeconds);

    /// <summary>Whether the player has the score that a script plays for.</summary>
    bool HasReachedGoal() =>
        usePlayerScoreInsteadOfTimerToWin && tutorialAllowGameEnd && !_gameManager.rules.useTugOfWar
        && LocalPlayerState.score >= playerScoreToWin;

    /// <summary>No more throws. The balls in the air still count.</summary>
    void EndRound()
    {
        Phase = MatchPhase.LastBalls;
        DisableInput();
        _lastBalls.Begin();
        _gameManager.gameEventManager.TimeUp(currentTieRound);
    }

    void FinishRound(float matchSeconds)
    {
        // A script may have switched it on again.
        DisableInput();
        Pace.SlowDown();
        if (_lastBalls.Land(matchSeconds) && _gameManager.Opponent.Player.TryConfirmResult(EnemyPlayerState.score, LocalPlayerState.score))
            Decide();
    }

    void Decide()
    {
        Pace.BackToNormal();
        if (_tutorialDriver?.TimeUpWithLocalScore(LocalPlayerState.score) == true)
            _isLeftToScript = true;
        else if (LocalPlayerState.score == EnemyPlayerState.score)
            HandleGameOverWithTie();
        else
            HandleGameOver(LocalPlayerState.score > EnemyPlayerState.score ? GameResult.Won : GameResult.Lost);
    }

    void HandleGameOverWithTie()
    {
        Phase = MatchPhase.TieBreak;
        upcomingTieRound++;
        _gameManager.PrepareForTieRound();
    }

    void HandleGameOver(GameResult result, bool isForfeit = false, float extraDelay = 0)
    {
        if (DidGameEnd()) return;
        Phase = MatchPhase.Over;
        (gameResult, isGameResultFromForfeit) = (result, isForfeit);
        var gameSecondsToWait = (float)Math.Max(0, _criticalAnimationsEnd - Clock.Now);
        delayForGameEndAnimationInSeconds = gameSecondsToWait / RimvaleConstants.timeScaleCorrection + extraDelay;
        // Somebody may leave while the last balls fly in slow motion.
        Pace.BackToNormal();
        DisableInput();
        _gameManager.GameOver(hasWon: result == GameResult.Won, isForfeit);
    }

    void DisableInput()
    {
        var wasEnabled = playerInputEnabled;
        _playerInputEnabled = _enemyInputEnabled = false;
        if (wasEnabled) _gameManager.InputStateChanged(false);
    }

    void EnableInput()
    {
        var wasEnabled = playerInputEnabled;
        _playerInputEnabled = _enemyInputEnabled = true;
        if (!wasEnabled) _gameManager.InputStateChanged(true);
    }
}
