namespace Rimvale.Match;

/// <summary>
/// The bot that plays the opponent's side if no other player does. It throws the balls, pushes them in the air if a card requires that, and
/// plays cards.
/// </summary>
public sealed class BotPlayer : SidePlayer
{
    const float WaitAtRoundBegin = 1;
    const float ShortestCardDelay = 0.5f;

    // After more than MissesToThink misses in a row, the bot waits longer before each throw: ThinksAfterMiss for each further miss, and
    // ThinksAtMost in total, in match seconds. Otherwise it would seem to waste balls.
    const int MissesToThink = 2;
    const float ThinksAfterMiss = 0.35f;
    const float ThinksAtMost = 2.1f;

    // The minimum and maximum time from a ball's appearance to its throw against the best players, in match seconds.
    const float ShortestHaste = 0.4f;
    const float LongestHaste = 1.2f;

    /// <summary>The zone in which balls appear on average.</summary>
    const int UsualZone = 2;

    /// <summary>The bot's chance to score while one of its own cards collects points. It is that of an ordinary player.</summary>
    const float HitsForCollector = 0.5f;

    // Absences of the player, in real seconds. Up to ShortestPause, an absence is ignored; from LongestPause on, the match is lost. In
    // between, the match then runs faster, to make up for the lost time or for MaxSecondsToCatchUp, whichever is less.
    const float ShortestPause = 0.5f;
    const float LongestPause = 20;
    const float MaxSecondsToCatchUp = 3.5f;

    GameManager _gameManager = null!;
    GameStateManager _gsm = null!;
    List<MultiplayerCardData> _cardDatas = [];

    float _oneCardWeight;
    float _twoCardsWeight;
    float _threeCardsWeight;
    int _nextCardCombo = 1;
    float _cardDelay = 2;
    int _maxCards = int.MaxValue;
    float _lastCardPlayedAtTime;

    // Set by tutorial scripts.
    bool _disableBotCardPlay;
    bool _ignoreInterruptions;
    float _ignoreCardUnlockStatusAfterTimeLeft = -100;

    // The minimum and maximum time from a ball's appearance to its throw, and the time left until the next throw. In match seconds.
    float _minThrowTime = 0.8f;
    float _maxThrowTime = 2.8f;
    float _timeTillNextBallThrow;

    /// <summary>The bot's settings while it adapts to a player whose usual score isn't known; otherwise null.</summary>
    BotUserInfo? _habitsToFind;

    /// <summary>Whether the bot adapts if a player whose usual score is known plays unusually well or badly.</summary>
    bool _isFair;

    int _missesInRow;
    bool _inputEnabled = true;
    bool _shouldThrowBalls;
    RGBall? _ballToSlam;

    /// <summary>The points that cards had collected for the bot at the last check.</summary>
    int _collected;
    float _gameSecondsToSlam;

    public BotScoreTargeter botScoreTargeter { get; private set; } = null!;

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        _gsm = gameManager.gsm;
        botScoreTargeter = new(Host.Random);
        var parameters = gameManager.gameStartParameters;
        var duration = parameters.GetGameDuration();
        if (gameManager.metaGameAdapter.GetBotUser()?.botDetails is { } bot)
        {
            var usualRate = gameManager.metaGameAdapter.GetPlayerAverageScorePerSecond();
            if (usualRate <= 0 && duration > 0) _habitsToFind = bot;
            _isFair = usualRate > 0 && duration > 0;
            botScoreTargeter.Init(bot, usualRate, duration);
            TakeHabits(bot);
        }
        if (_oneCardWeight == 0 && _twoCardsWeight == 0 && _threeCardsWeight == 0)
            (_oneCardWeight, _twoCardsWeight, _threeCardsWeight) = (Chance(), Chance(), Chance());
        if (parameters.GetOverridenTargetBotScore() is >= 0 and var score)
        {
            (_habitsToFind, _isFair) = (null, false);
            botScoreTargeter.AimAt(score, duration);
        }
        if (gameManager.tutorialDriver is { } script) TakeWishes(script, duration);

        _cardDatas = parameters.cardsDisabled ? [] : parameters.enemyPlayerCardDatas;
        if (_cardDatas.Count <= 2) (_oneCardWeight, _twoCardsWeight, _threeCardsWeight) = (1, 0, 0);
        DetermineNextCardCombo();

        var events = gameManager.gameEventManager;
        Listen(events.OnTimeUp, GameTimeIsUp);
        Listen(events.OnRoundDidBegin, RoundDidBegin);
        Listen(events.OnBallThrown, OnBallThrown);
        Listen(events.OnBallGenerated, OnBallGenerated);
        Listen(events.OnBallResolved, OnBallResolved);
    }

    public override List<MultiplayerCardData> Cards => _cardDatas;

    public int GetBotTargetScore() => (int)botScoreTargeter.initialTargetScore;

    public int GetCardAdjustedBotTargetScore() =>
        (int)(botScoreTargeter.mainGameCardAdjustedTargetScore is >= 0 and var adjusted ? adjusted : botScoreTargeter.targetScore);

    public override void InputStateChanged(bool isOn) => _inputEnabled = isOn;

    public override void UpdateWithDelta(float gameSeconds)
    {
        _collected = CollectedByCards;
        if (_gsm.IsInputOn(Side) && !_disableBotCardPlay) ConsiderPlayingCard();
        if (!_shouldThrowBalls || !_inputEnabled) return;

        _timeTillNextBallThrow -= gameSeconds / RimvaleConstants.timeScaleCorrection;
        if (_ballToSlam is not null)
        {
            if (_ballToSlam.IfAlive()?.CanSlam() != true) _ballToSlam = null;
            else WaitForSlam(_ballToSlam, gameSeconds);
        }
        else if (_timeTillNextBallThrow <= 0 && _gameManager.ballHelper.CanThrow(Side))
        {
            var guidance = DecideShot(Side.Court.ball!);
            _missesInRow = guidance.shouldMakeShot || _gameManager.tutorialDriver is not null ? 0 : _missesInRow + 1;
            ThrowBall(guidance);
        }
    }

    /// <summary>Throws the waiting ball and returns it, or returns null if the bot can't throw now.</summary>
    public RGBall? ThrowBall(ShotGuidance guidance)
    {
        if (!_gameManager.ballHelper.CanThrow(Side)) return null;
        var ball = Side.Court.ball!;
        var velocity = new BotShot(Host.Random, Side.Hoop, Side.State.effects).Aim(ball.Object.WorldPosition, guidance);
        if (Side.State.effects.Exists(static effect => effect.FloorThrow(1) is not null)) ball.SwitchToBounceFromFloorMode(true);
        _gameManager.ballHelper.ThrowBall(ball, velocity);
        return ball;
    }

    /// <summary>Plays a random card, even if it is locked. For tutorial scripts.</summary>
    public void ForcePlayCard() => Side.Hand.CardGetRandomForceUsableCard()?.BotPlayCard();

    protected override void OnResumed(TimeSpan away)
    {
        if (_ignoreInterruptions) return;
        var realSeconds = (float)away.TotalSeconds;
        if (realSeconds >= LongestPause) _gsm.PlayerDisconnected();
        // Run faster for a while to make up for the lost time, as if the bot had played on.
        else if (realSeconds > ShortestPause && _gsm.didBeginGame)
            _gsm.SyncToOpponentTime(_gsm.GetPlayTime() + MathF.Min(realSeconds, MaxSecondsToCatchUp), _gsm.currentTieRound);
    }

    void TakeHabits(BotUserInfo bot)
    {
        TakeThrowTimes(bot);
        (_oneCardWeight, _twoCardsWeight, _threeCardsWeight) = (bot.oneCardProbability, bot.twoCardsProbability, bot.threeCardsProbability);
        _cardDelay = MathF.Max(ShortestCardDelay, bot.cardDelay);
        if (bot.maxCards > 0) _maxCards = bot.maxCards;
    }

    void TakeThrowTimes(BotUserInfo bot)
    {
        if (bot.minthrowtime > 0) _minThrowTime = bot.minthrowtime;
        if (bot.maxthrowtime > 0) _maxThrowTime = bot.maxthrowtime;
        _maxThrowTime = MathF.Max(_minThrowTime, _maxThrowTime);
    }

    void TakeWishes(GamePlayTutorialDriver script, float duration)
    {
        (_habitsToFind, _isFair) = (null, false);
        _ignoreCardUnlockStatusAfterTimeLeft = script.ShouldForceBotCardEvenIfUnlockedAfterSecondsLeft();
        _ignoreInterruptions = script.ShouldIgnoreInterruptions();
        _disableBotCardPlay = script.IsBotCardPlayingDisabled();
        botScoreTargeter.InitWithTutorialDriver(script, duration);
    }

    void GameTimeIsUp(int tieRound) => _shouldThrowBalls = false;

    void RoundDidBegin(int tieRound)
    {
        // The play time restarts in each round.
        _lastCardPlayedAtTime = 0;
        if (tieRound > 0) botScoreTargeter.BeginTieRound(Side.State.score);
        if (!_gameManager.gameStartParameters.isRegularGame) return;
        _shouldThrowBalls = true;
        _timeTillNextBallThrow = WaitAtRoundBegin;
    }

    void OnBallGenerated(RGBall ball)
    {
        if (ball.Side == Side && !ball.IsSlammable()) DrawThrowTime();
    }

    void OnBallThrown(RGBall ball)
    {
        if (ball.Side != Side || !ball.CanSlam()) return;
        _ballToSlam = ball;
        _gameSecondsToSlam = 0.3f + 0.5f * Chance();
    }

    int CollectedByCards
    {
        get
        {
            var points = 0;
            foreach (var effect in Side.State.effects)
                if (effect.CollectsPoints)
                    points += effect.Card.GetResolvedCardScore();
            return points;
        }
    }

    /// <summary>Reports to the targeter how many points cards gave or cost the bot, compared with the same shot without cards.</summary>
    void OnBallResolved(RGBall ball, BallThrowResult result)
    {
        var plain = 0;
        if (ball.Side == Side && result.didScore)
        {
            plain = Math.Min(ball.baseScore, result.pointArea);
            // If one of the bot's own cards makes balls appear in the nearest zone, a ball from the usual zone would have scored more.
            if (Side.State.effects.Exists(static effect => !effect.IsAttack && effect.BallZone < UsualZone))
                plain = Math.Max(plain, UsualZone);
            if (result.isCleanShot) plain += GameManagerScoringHelper.CleanShotBonus;
        }
        var collected = CollectedByCards;
        var points = result.TargetsOf(Side).Count > 0 ? collected - _collected : result.PointsOf(Side);
        _collected = collected;
        // If a card threw the ball and it missed, blame the card: the bot itself would probably have scored.
        if (ball.Side == Side && ball.IsSlammable() && !result.didScore && !result.intermediaryResult) plain = 1;
        botScoreTargeter.AddPointsFromCards(points - plain);
    }

    ShotGuidance DecideShot(RGBall ball)
    {
        if (_habitsToFind is { } habits && _gsm.currentTieRound == 0)
        {
            habits.ThrowLike(botScoreTargeter.AdaptToNewPlayer(Side.Other.State.score, _gsm.GetPlayTime()));
            TakeThrowTimes(habits);
        }
        else if (_isFair && _gsm.currentTieRound == 0)
        {
            botScoreTargeter.Follow(Side.Other.State.score, _gsm.GetPlayTime());
        }
        // Include the points that cards are still collecting, and the factor that the next ball would get.
        var (points, score) = (ball.baseScore, Side.State.score);
        var collector = Side.State.Collector;
        foreach (var effect in Side.State.effects)
        {
            if (!effect.CollectsPoints) continue;
            var (card, collected) = (effect.Card, effect.Card.GetResolvedCardScore());
            score += collected;
            if (effect == collector)
                points = (card.cardScore + points) * effect.NextFactor(card.cardScoreMultiplier, hasScored: true) - collected;
        }
        var guidance = botScoreTargeter.GetShotGuidance(
            points, _gsm.GetPlayTime(), score,
            Side.State.activeCards, Side.Other.State.activeCards);
        // While one of the bot's own cards collects points, a miss loses all of them. So the bot scores as often as an ordinary player, and
        // doesn't miss in order to keep to its target score.
        if (collector is { IsAttack: false })
            guidance = guidance with { shouldMakeShot = Chance() < HitsForCollector, mustStraightShot = true };
        return _gameManager is not { rules.useTugOfWar: true, hudManager.tugOfWarBar: { } bar } ? guidance
            : _gameManager.tutorialDriver is not null ? BotScoreTargeter.Adapt(guidance, bar.PlayersPart, _gsm.tutorialAllowGameEnd)
            : botScoreTargeter.Spare(guidance, bar.PlayersPart, _gsm.GetPlayTime());
    }

    void DrawThrowTime()
    {
        _timeTillNextBallThrow =
            float.Lerp(Hurry(_minThrowTime, ShortestHaste), Hurry(_maxThrowTime, LongestHaste), Chance())
            + Math.Clamp(ThinksAfterMiss * (_missesInRow - MissesToThink), 0, ThinksAtMost);

        float Hurry(float usual, float haste) => float.Lerp(usual, MathF.Min(usual, haste), botScoreTargeter.PlayersMastery);
    }

    void WaitForSlam(RGBall ball, float gameSeconds)
    {
        _gameSecondsToSlam -= gameSeconds;
        if (_gameSecondsToSlam > 0) return;
        var way = ball.targetPost!.GetHoopMiddlePosition() - ball.Object.WorldPosition;
        way.X -= 4 * Chance() - 1;
        _gameManager.ballHelper.SlamBall(ball, Vector2.Normalize(way) * (17.5f + 12.5f * Chance()));
        _ballToSlam = null;
        DrawThrowTime();
    }

    void ConsiderPlayingCard()
    {
        var hand = Side.Hand;
        if (_gsm.GetPlayTime() - _lastCardPlayedAtTime <= _cardDelay
            || Side.State.activeCards.Count >= _maxCards
            || Side.Other.State.activeCards.Exists(static card => card.cardFx!.HoldsBackCards)
            || hand.GetNumUsableCards() < _nextCardCombo
            || hand.GetRandomUsableCard() is not { } card)
            return;
        if (_gsm.GetTimeLeft() > _ignoreCardUnlockStatusAfterTimeLeft && _gameManager.tutorialDriver?.DoesPreferBotNotPlayCard() == true)
            return;
        _lastCardPlayedAtTime = _gsm.GetPlayTime();
        card.BotPlayCard();
        if (--_nextCardCombo == 0) DetermineNextCardCombo();
    }

    /// <summary>Decides how many cards the bot will play in a row.</summary>
    void DetermineNextCardCombo()
    {
        var chance = Chance() * (_oneCardWeight + _twoCardsWeight + _threeCardsWeight);
        _nextCardCombo = chance <= _oneCardWeight ? 1 : chance <= _oneCardWeight + _twoCardsWeight ? 2 : 3;
    }

    float Chance() => Host.Random.NextSingle();
}
