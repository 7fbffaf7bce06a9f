namespace Rimvale.Match;

public enum GameState { Running, Paused, TimeUp, GameOver }

public enum GameResult { Undetermined, Won, Lost, Tied }

/// <summary>Whether the local ball waits on its spot.</summary>
public enum BallState { Ready, WaitingToAdd }

/// <summary>
/// The match's clock, rounds and end, its pace, the input switches, and the book of the cards in play.
/// </summary>
/// <remarks>
/// A match knows three times, and every name says which one it means. Game seconds are the engine's: they drive physics and motions.
/// Match seconds are game seconds over <see cref="RimvaleConstants.timeScaleCorrection"/>: the clock, the balls' timers and the bot
/// count them. Real seconds pass outside.
/// </remarks>
public sealed class GameStateManager : Component
{
    const float SlowMotion = 0.334f;
    const float SpeedUp = 4;

    /// <summary>A gap to the opponent's clock, in match seconds, that is too long to let the player touch anything meanwhile.</summary>
    const float LongestGapWithTouch = 1.25f;

    /// <summary>The least wait before the end of a tug of war is celebrated, in match seconds.</summary>
    const float ShortestTugOfWarEnd = 1.5f;

    /// <summary>
    /// How long after time-up a ball may stay in the air, in match seconds. A flight takes 6 at most, and its result may have a way to go.
    /// </summary>
    const float LongestWaitForBalls = 7;

    /// <summary>How much longer cards may take to tell what they have collected.</summary>
    const float LongestWaitForCards = 3;

    /// <summary>How many times as long another game may take, whose line or machine is slow.</summary>
    const int PatienceWithOthers = 3;

    GameManager _gameManager = null!;
    GamePlayTutorialDriver? _tutorialDriver;
    IDisposable? _pace;
    float _matchSecondsSinceTimeUp;
    float _speedUpTarget;
    int _speedUpRound;
    bool _disableTouchForSpedUpMode;
    double _criticalAnimationsEnd;
    bool _playerInputEnabled = true;
    bool _enemyInputEnabled = true;

    public required RGGameState gs { get; init; }

    public GameState gameState { get; private set; }
    public GameResult gameResult { get; private set; }
    public bool isGameResultFromForfeit { get; private set; }

    /// <summary>Whether the match doesn't end by its clock.</summary>
    public bool nonTimerGame { get; private set; }

    public bool didBeginGame { get; set; }

    /// <summary>Written by the ball supply.</summary>
    public BallState ballState { get; set; } = BallState.WaitingToAdd;

    /// <summary>The round that is played: 0 for regular time, then the tie rounds.</summary>
    public int currentTieRound { get; private set; }

    /// <summary>The round that is being prepared.</summary>
    public int upcomingTieRound { get; private set; }

    public bool spedUpMode { get; private set; }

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
        get => _playerInputEnabled && !noInputLock && !_disableTouchForSpedUpMode;
        set => _playerInputEnabled = value;
    }

    public bool enemyInputEnabled
    {
        get => _enemyInputEnabled && !noInputLock;
        set => _enemyInputEnabled = value;
    }

    /// <summary>Whether a side may throw and play cards.</summary>
    public bool IsInputOn(MatchSide side) => side.IsOwn ? playerInputEnabled : enemyInputEnabled;

    public PlayerState LocalPlayerState => gs.LocalPlayerState;

    public PlayerState EnemyPlayerState => gs.EnemyPlayerState;

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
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

    /// <summary>The match seconds played in this round.</summary>
    public float GetPlayTime() => gs.playTime;

    /// <summary>The match seconds left in this round; below 0 while its end is handled.</summary>
    public float GetTimeLeft() => gs.GetTimeLeft();

    /// <summary>Puts the moments of all rounds in order.</summary>
    public float GetTieAdjustedPlayTime() => currentTieRound * 1000 + gs.playTime;

    public float GetCurrentPing() => gs.currentPing;

    public float GetTotalGameDuration() => gs.GetTotalGameDuration();

    public bool DidGameEnd() => gs.didCompletelyHandleGameEnd;

    public bool IsTimeUp() => gs.timeUp;

    public bool IsGameEnding() => gs.timeUp || gs.didHandleGameOver;

    public bool TmpTimeUpOrGameOver() => gameState is not (GameState.Running or GameState.TimeUp);

    /// <summary>Takes match seconds off the round.</summary>
    public void Shorten(float matchSeconds) => gs.gameDuration -= matchSeconds;

    public int GetNumberOfTieRoundsPlayed() => currentTieRound;

    public string GetGameEndTypeForAnalytics() => isGameResultFromForfeit ? $"{gameResult}_forfeit" : gameResult.ToString();

    /// <summary>Moves the match on by a frame.</summary>
    public void UpdateWithDelta(float matchSeconds)
    {
        CheckSpedUpMode();
        // Where somebody has left, the clock stands still. It would whistle below the results.
        if (DidGameEnd() && !gs.timeUp) return;
        if (!gs.gameDidStart) GameDidStart();
        gs.playTime += matchSeconds;

        if (!gs.timeUp)
        {
            var isClockDown = !nonTimerGame && gs.GetTimeLeft() <= 0;
            if (!isClockDown && !HasReachedGoal()) return;
            if (isClockDown) SoundManager.Of(Host).playSound(SoundId.SOUND_ID_TIMEUP);
            EndRound();
        }
        if (!gs.didBroadcastTimeUpEvent)
        {
            gs.didBroadcastTimeUpEvent = true;
            _matchSecondsSinceTimeUp = 0;
            _gameManager.gameEventManager.TimeUp(currentTieRound);
        }
        // Somebody else ends the other kinds.
        if (gs.didHandleGameOver || !_gameManager.gameStartParameters.isRegularGame) return;
        FinishRound(matchSeconds);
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

    public void CardActivated(Card card)
    {
        card.Side.State.AddCard(card);
        if (card.cardFx is { } effect) effect.Side.State.effects.Add(effect);
        UpdateCardBasedValues();
    }

    public void CardDeactivated(Card card)
    {
        card.Side.State.RemoveCard(card);
        if (card.cardFx is { } effect) effect.Side.State.effects.Remove(effect);
        UpdateCardBasedValues();
        gs.deactivatedButNotFinishedCards.Add(card);
        if (card.needsToBeResolved) gs.cardsWaitingToBeResolved.Add(card);
    }

    public void CardResolved(Card card)
    {
        gs.deactivatedButNotFinishedCards.Remove(card);
        gs.cardsWaitingToBeResolved.Remove(card);
    }

    /// <summary>A card that works, or has ended and not left yet.</summary>
    public Card? FindCard(string uniqueCardId, MatchSide side) =>
        side.State.GetActiveCardWithId(uniqueCardId)
        ?? gs.deactivatedButNotFinishedCards.Find(card => card.Side == side && card.GetUniqueCardId() == uniqueCardId);

    /// <summary>The records of all cards that work, for a throw of one side. Without any there is no list.</summary>
    public List<MultiplayerCardData>? GetCurrentActiveCardDatas(MatchSide side)
    {
        if (EnemyPlayerState.activeCards.Count == 0 && LocalPlayerState.activeCards.Count == 0) return null;
        List<MultiplayerCardData> records = [];
        foreach (var card in EnemyPlayerState.activeCards) records.Add(card.GetMultiplayerCardData() with { sP = card.Side == side });
        foreach (var card in LocalPlayerState.activeCards) records.Add(card.GetMultiplayerCardData() with { sP = card.Side == side });
        return records;
    }

    /// <summary>A live opponent says that no more throws will come in this round.</summary>
    public void EnemyThrowingEnded() => gs.didReceiveEnemyThrowingEndedMessage = true;

    /// <summary>Catches up when the opponent's clock is ahead; the own one never goes back.</summary>
    public void SyncToOpponentTime(float opponentPlayTime, int tieRound)
    {
        var gap = opponentPlayTime - gs.playTime;
        if (tieRound != currentTieRound || gs.didHandleGameOver || gap <= 0) return;
        if (gap < RimvaleGameConstants.immediateTimeSyncUpperLimit)
        {
            gs.playTime = opponentPlayTime;
            return;
        }
        (_speedUpTarget, _speedUpRound, spedUpMode) = (opponentPlayTime, currentTieRound, true);
        if (gap > LongestGapWithTouch)
        {
            _disableTouchForSpedUpMode = true;
            _gameManager.touchInput.CancelCurrentTouches();
        }
        UpdateTimeScale();
    }

    /// <summary>Starts the tie round that was prepared.</summary>
    public void GameManagerReadyToBeginTieRound()
    {
        gameState = GameState.Running;
        currentTieRound++;
        gs.ResetStateForTieRound(RimvaleGameConstants.tieDuration);
        EnableInput();
        _gameManager.gameEventManager.RoundDidBegin(currentTieRound);
    }

    public void PlayerDisconnected()
    {
        if (!DidGameEnd()) HandleGameOver(GameResult.Lost, isForfeit: true);
    }

    public void EnemyDisconnected()
    {
        if (!DidGameEnd()) HandleGameOver(GameResult.Won, isForfeit: true);
    }

    /// <param name="isWin">Whether the local player has pulled the rope over.</param>
    /// <param name="animationTime">The match seconds that the bar needs to show it.</param>
    public void GameOverWithTugOfWar(bool isWin, float animationTime)
    {
        if (usePlayerScoreInsteadOfTimerToWin)
        {
            EndRound();
            return;
        }
        gs.timeUp = true;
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

    /// <summary>Takes over the scores that were told elsewhere.</summary>
    public void TakeScores(int score, int opponentsScore)
    {
        if ((score, opponentsScore) == (LocalPlayerState.score, EnemyPlayerState.score)) return;
        (LocalPlayerState.score, EnemyPlayerState.score) = (score, opponentsScore);
        _gameManager.gameEventManager.NotifyScoreDifferentialChanged(score - opponentsScore, 0);
    }

    public void HandleGameOverWithWinAfterTutorial() => HandleGameOver(GameResult.Won);

    public void SinglePlayerGameOver(GameResult result)
    {
        if (gs.didHandleGameOver) return;
        SwitchToDefaultTimeScale();
        HandleGameOver(result);
    }

    /// <summary>Lets the end's celebration wait for an animation that begins now.</summary>
    public void MustWaitAnimationForGameEndPlayWillBeginWithDuration(float matchSeconds) =>
        _criticalAnimationsEnd = Math.Max(_criticalAnimationsEnd, Clock.Now + RimvaleConstants.timeScaleCorrection * matchSeconds);

    void GameDidStart()
    {
        gs.gameDidStart = true;
        _gameManager.gameEventManager.RoundDidBegin(0);
    }

    /// <summary>Whether the player has the score that a script plays for.</summary>
    bool HasReachedGoal() =>
        usePlayerScoreInsteadOfTimerToWin && tutorialAllowGameEnd && !_gameManager.rules.useTugOfWar
        && LocalPlayerState.score >= playerScoreToWin;

    /// <summary>No more throws. The balls in the air still count.</summary>
    void EndRound()
    {
        gameState = GameState.TimeUp;
        DisableInput();
        gs.timeUp = true;
    }

    /// <summary>Lets both sides' balls and cards come to their end, and then decides.</summary>
    void FinishRound(float matchSeconds)
    {
        DisableInput();
        SwitchToSlowMotion();
        var opponent = _gameManager.Opponent.Player;
        _matchSecondsSinceTimeUp += matchSeconds / (opponent.SpeaksForItself ? PatienceWithOthers : 1);
        if (_matchSecondsSinceTimeUp > LongestWaitForBalls)
        {
            _gameManager.GiveUpBallsInTheAir();
            // Balls that are gone without a word don't count either.
            LocalPlayerState.numBallsInTheAir = EnemyPlayerState.numBallsInTheAir = 0;
            gs.didReceiveEnemyThrowingEndedMessage = true;
        }
        if (gs.didReceiveEnemyThrowingEndedMessage && opponent.SpeaksForItself)
        {
            // With that all was told of the round. What wasn't, brought nothing.
            _gameManager.EndUntold(_gameManager.Opponent);
            for (var i = gs.cardsWaitingToBeResolved.Count - 1; i >= 0; i--)
                gs.cardsWaitingToBeResolved[i].EndUntold();
        }
        if (_matchSecondsSinceTimeUp > LongestWaitForBalls + LongestWaitForCards)
            for (var i = gs.cardsWaitingToBeResolved.Count - 1; i >= 0; i--)
                gs.cardsWaitingToBeResolved[i].GiveUpWaiting();

        if (gs.didSendThrowingEndedMessage && gs.IsEnemyThrowingEndedAndAllEnemyBallsResolved())
        {
            if (gs.AreAllCardsResolved() && opponent.Agrees(EnemyPlayerState.score, LocalPlayerState.score)) Decide();
            return;
        }
        if (EnemyPlayerState.numBallsInTheAir <= 0 && !opponent.SpeaksForItself) gs.didReceiveEnemyThrowingEndedMessage = true;
        // What they have collected belongs to the round too.
        if (!gs.didSendThrowingEndedMessage && gs.IsLocalThrowingEndedAndAllLocalBallsResolved() && gs.AreOwnCardsSettled())
        {
            gs.didSendThrowingEndedMessage = true;
            _gameManager.Opponent.Player.OtherSideDidEndThrowing();
        }
    }

    void Decide()
    {
        SwitchToDefaultTimeScale();
        if (_tutorialDriver?.TimeUpWithLocalScore(LocalPlayerState.score) == true)
            gs.didHandleGameOver = true;
        else if (LocalPlayerState.score == EnemyPlayerState.score)
            HandleGameOverWithTie();
        else
            HandleGameOver(LocalPlayerState.score > EnemyPlayerState.score ? GameResult.Won : GameResult.Lost);
    }

    void HandleGameOverWithTie()
    {
        upcomingTieRound++;
        gs.didHandleGameOver = true;
        DisableInput();
        _gameManager.PrepareForTieRound();
    }

    void HandleGameOver(GameResult result, bool isForfeit = false, float extraDelay = 0)
    {
        if (gameState == GameState.GameOver) return;
        gameState = GameState.GameOver;
        gameResult = result;
        isGameResultFromForfeit = isForfeit;
        var gameSecondsToWait = (float)Math.Max(0, _criticalAnimationsEnd - Clock.Now);
        delayForGameEndAnimationInSeconds = gameSecondsToWait / RimvaleConstants.timeScaleCorrection + extraDelay;
        gs.didHandleGameOver = true;
        gs.didCompletelyHandleGameEnd = true;
        // A forfeit may come while the last balls fly in slow motion.
        SwitchToDefaultTimeScale();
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

    void CheckSpedUpMode()
    {
        if (!spedUpMode) return;
        var isNear = _speedUpTarget < gs.playTime + SpeedUp * RimvaleGameConstants.baseFrameTime;
        if (!isNear && !gs.inSlowMotion && !gs.didHandleGameOver && _speedUpRound == currentTieRound) return;
        spedUpMode = false;
        _disableTouchForSpedUpMode = false;
        UpdateTimeScale();
    }

    void SwitchToSlowMotion()
    {
        if (gs.inSlowMotion) return;
        gs.inSlowMotion = true;
        UpdateTimeScale();
    }

    void SwitchToDefaultTimeScale()
    {
        gs.inSlowMotion = false;
        UpdateTimeScale();
    }

    void UpdateTimeScale()
    {
        Release(_pace);
        _pace = gs.inSlowMotion ? Keep(Clock.Scale.Multiply(SlowMotion)) : spedUpMode ? Keep(Clock.Scale.Multiply(SpeedUp)) : null;
    }

    void UpdateCardBasedValues()
    {
        var own = new BallChanges();
        var opponents = new BallChanges();
        foreach (var card in LocalPlayerState.activeCards) Add(card.GetMultiplayerCardData(), ref own, ref opponents);
        foreach (var card in EnemyPlayerState.activeCards) Add(card.GetMultiplayerCardData(), ref opponents, ref own);
        (gs.Own.Balls.Changes, gs.Own.Other.Balls.Changes) = (own, opponents);

        static void Add(MultiplayerCardData card, ref BallChanges casters, ref BallChanges others)
        {
            casters.Add(card.respawnSpeedMultOwn, card.ownLocMod1, card.ownLocMod2, card.ownLocMod3);
            others.Add(card.respawnSpeedMultOpp, card.oppLocMod1, card.oppLocMod2, card.oppLocMod3);
        }
    }
}
