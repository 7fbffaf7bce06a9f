namespace Rimvale.Match;

public enum GameResult { Undetermined, Won, Lost, Tied }

/// <summary>Whether the local player's next ball is ready to be thrown.</summary>
public enum BallState { Ready, WaitingToAdd }

/// <summary>The state of a match: its clock, its rounds and its result. It also enables and disables the input of both sides.</summary>
/// <remarks>
/// A match uses three kinds of time, and names say which one they mean. Game seconds are the engine's: they drive physics and animations.
/// Match seconds are game seconds divided by <see cref="RimvaleConstants.timeScaleCorrection"/>: the clock, the balls' timers and the bot
/// use them. Real seconds don't depend on the speed of the game.
/// </remarks>
public sealed class GameStateManager : Component
{
    /// <summary>If one side pulls the rope over, the minimum wait before this is celebrated, in match seconds.</summary>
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

    /// <summary>Whether the match isn't ended by its clock, but by something else, such as a score.</summary>
    public bool nonTimerGame { get; private set; }

    /// <summary>Set by <see cref="GameManagerBallHelper"/>.</summary>
    public BallState ballState { get; set; } = BallState.WaitingToAdd;

    /// <summary>The current round: 0 in regular time, then the number of the tie round.</summary>
    public int currentTieRound { get; private set; }

    /// <summary>The tie round that is being prepared; otherwise, the current round.</summary>
    public int upcomingTieRound { get; private set; }

    /// <summary>The delay before the match's end is celebrated, in match seconds.</summary>
    public float delayForGameEndAnimationInSeconds { get; private set; }

    // A tutorial script can let the match end at a score instead of a time, and can delay that end.
    public bool usePlayerScoreInsteadOfTimerToWin { get; private set; }
    public int playerScoreToWin { get; private set; } = -1;
    public bool tutorialAllowGameEnd { get; private set; } = true;

    /// <summary>Whether all input is disabled, as in a replay.</summary>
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

    /// <summary>Returns whether a side can throw and play cards now.</summary>
    public bool IsInputOn(MatchSide side) => side.IsOwn ? playerInputEnabled : enemyInputEnabled;

    // Common checks of the phase.

    /// <summary>Whether the first countdown has ended, also because a player left during it.</summary>
    public bool didBeginGame => Phase > MatchPhase.Countdown;

    /// <summary>
    /// Whether play has ended in this round, but the match isn't decided: the last balls are landing, or a tie break is being prepared.
    /// </summary>
    public bool IsTimeUp() => Phase is MatchPhase.LastBalls or MatchPhase.TieBreak;

    /// <summary>Whether play has ended in this round, or the match is decided, so that nothing new can begin.</summary>
    public bool IsGameEnding() => Phase > MatchPhase.Running;

    public bool DidGameEnd() => Phase == MatchPhase.Over;

    public PlayerState LocalPlayerState => _gameManager.Own.State;

    public PlayerState EnemyPlayerState => _gameManager.Opponent.State;

    /// <summary>Returns the match seconds played in this round.</summary>
    public float GetPlayTime() => gs.playTime;

    /// <summary>
    /// Returns the match seconds left in this round. The number is negative after the time is up, and in matches without a clock.
    /// </summary>
    public float GetTimeLeft() => gs.GetTimeLeft();

    /// <summary>Returns the play time plus 1000 for each tie round, so that times from all rounds can be compared.</summary>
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

    // The course of a match.

    /// <summary>Called when play begins.</summary>
    public void GameDidStart()
    {
        Phase = MatchPhase.Running;
        _gameManager.gameEventManager.RoundDidBegin(0);
    }

    /// <summary>Advances the match by one frame.</summary>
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
        // Challenges, events that are played alone and some lessons are ended by their own drivers.
        if (Phase == MatchPhase.LastBalls && !_isLeftToScript && _gameManager.gameStartParameters.isRegularGame) FinishRound(matchSeconds);
    }

    /// <summary>Called when a remote or recorded opponent has finished this round, which may still be running here.</summary>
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

    /// <summary>Catches up with a clock that is ahead, such as a remote opponent's. This match's clock never goes back.</summary>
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

    /// <param name="player">The side whose score changes.</param>
    /// <param name="score">The points, which may be below 0.</param>
    /// <param name="animationTime">How many match seconds it takes to show them.</param>
    public void PlayerScored(PlayerState player, int score, float animationTime)
    {
        if (score == 0) return;
        player.score += score;
        _gameManager.gameEventManager.NotifyScoreDifferentialChanged(LocalPlayerState.score - EnemyPlayerState.score, animationTime);
    }

    /// <summary>Replaces both scores with those of a result that was decided elsewhere.</summary>
    public void TakeScores(int score, int opponentsScore)
    {
        var change = new ScoreChange(score - LocalPlayerState.score, opponentsScore - EnemyPlayerState.score);
        if (change == default) return;
        (LocalPlayerState.score, EnemyPlayerState.score) = (score, opponentsScore);
        _gameManager.gameEventManager.NotifyScoreDifferentialChanged(score - opponentsScore, 0);
        _gameManager.hudManager.ApplyEndOfScoreAnimations(change);
    }

    // These methods end the match. Only the first call has an effect.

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
            // In a lesson, only the round ends. The script decides what follows.
            EndRound();
            return;
        }
        _gameManager.hudManager.DisableTimerUpdates();
        HandleGameOver(isWin ? GameResult.Won : GameResult.Lost, extraDelay: MathF.Max(ShortestTugOfWarEnd, animationTime));
    }

    /// <summary>Ends the match with the result that counts for both games, or with that of a recorded match.</summary>
    public void EndAsAgreed(int score, int opponentsScore)
    {
        if (DidGameEnd()) return;
        // This game's own scores may include baskets that came too late for this result.
        TakeScores(score, opponentsScore);
        var isWin = score > opponentsScore;
        if (_gameManager.rules.useTugOfWar && _gameManager.hudManager.tugOfWarBar is { IsPulledOver: true } rope) rope.End(isWin);
        else HandleGameOver(isWin ? GameResult.Won : GameResult.Lost);
    }

    /// <summary>Delays the celebration of the match's end until an animation that begins now has finished.</summary>
    public void MustWaitAnimationForGameEndPlayWillBeginWithDuration(float matchSeconds) =>
        _criticalAnimationsEnd = Math.Max(_criticalAnimationsEnd, Clock.Now + RimvaleConstants.timeScaleCorrection * matchSeconds);

    /// <summary>Returns whether the player has reached the score with which a tutorial script ends the match.</summary>
    bool HasReachedGoal() =>
        usePlayerScoreInsteadOfTimerToWin && tutorialAllowGameEnd && !_gameManager.rules.useTugOfWar
        && LocalPlayerState.score >= playerScoreToWin;

    /// <summary>Ends the round's play time. Balls that are still in the air count.</summary>
    void EndRound()
    {
        Phase = MatchPhase.LastBalls;
        DisableInput();
        _lastBalls.Begin();
        _gameManager.gameEventManager.TimeUp(currentTieRound);
    }

    void FinishRound(float matchSeconds)
    {
        // A tutorial script may have enabled the input again.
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
        // A player can leave while the last balls are shown in slow motion.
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
