namespace Rimvale.Match;

/// <summary>How the bot should throw a ball: whether it scores, and whether it must go directly to the hoop or off the board.</summary>
public readonly record struct ShotGuidance(bool shouldMakeShot, bool mustStraightShot, bool mustBankShot);

/// <summary>
/// The part of the bot that decides which of its throws score. The range for the bot's final score depends on what the player usually
/// scores. A target in this range is picked at random, and the bot's score grows evenly towards it. All times are in match seconds.
/// </summary>
public sealed class BotScoreTargeter(Random random)
{
    const float EndlessDuration = 1000;

    // Limits for the player's part of the rope in a tug of war.
    const float NearLoss = 0.2f;
    const float NearWin = 0.7f;

    // If the player's usual score isn't known, it is assumed to be NewcomersRate points per match second at first. After SecondsToTrust,
    // the points of the current match count as much as this assumption.
    const float NewcomersRate = 0.3f;
    const float SecondsToTrust = 4;

    /// <summary>
    /// If the player's usual score is known, this is the time after which the points of the current match count as much as the usual score.
    /// </summary>
    const float SecondsToTrustUsual = 12;

    /// <summary>
    /// The bot gets weaker only if the player scores less than this fraction of their usual score. A smaller drop may be the effect of the
    /// bot's cards, which should help the bot.
    /// </summary>
    const float BadDay = 0.6f;

    // Points per match second. Above GoodRate, players are too good for easy bots. At BestRate, they play like the best.
    const float GoodRate = 0.95f;
    const float BestRate = 1.2f;

    /// <summary>
    /// Some bots are configured to score less than the player. Against good players, this gap shrinks by up to this fraction, so that the
    /// bot doesn't lose too early.
    /// </summary>
    const float NearerToBest = 0.55f;

    /// <summary>In a tug of war, the bot doesn't pull the player over before this fraction of the round has passed.</summary>
    const float MercifulPart = 2 / 3f;

    // The range for the bot's final score, and the score that it aims at.
    public float minScore { get; private set; }
    public float maxScore { get; private set; }
    public float targetScore { get; private set; }

    /// <summary>The maximum number of points that the bot should gain in a round, or -1 for no limit.</summary>
    public int hardLimitBotScore { get; private set; } = -1;

    public float tieMinScore { get; private set; }
    public float tieMaxScore { get; private set; }
    public float tieTargetScore { get; private set; }
    public int tieHardLimitBotScore { get; private set; }

    public float initialTargetScore { get; private set; }

    /// <summary>The final target score of regular time, including changes by cards, or -1 while it can still change.</summary>
    public float mainGameCardAdjustedTargetScore { get; private set; } = -1;

    /// <summary>The bot's score at the beginning of the round.</summary>
    public int botBaseScore { get; private set; }

    /// <summary>The length of regular time.</summary>
    public float gameDuration { get; private set; }

    /// <summary>How good the player is, from 0 to 1. For most players it is 0.</summary>
    public float PlayersMastery { get; private set; }

    bool _isTieRound;
    float _negativeCardAccuracyMultiplier = 1;
    BotUserInfo? _bot;
    bool _isScripted;
    float _usualRate;

    /// <summary>The position of the target score within its range, from 0 to 1.</summary>
    float _placeInBracket;

    /// <summary>The points by which cards have shifted the range for the bot's score.</summary>
    float _movedByCards;

    /// <summary>The points that cards gave the bot, minus the points that cards took. They shift the limit for its score.</summary>
    int _givenByCards;

    float RoundDuration => _isTieRound ? RimvaleGameConstants.tieDuration : gameDuration;

    /// <param name="bot">The bot's settings.</param>
    /// <param name="playerScorePerSecond">The player's usual points per match second, or 0 if they aren't known yet.</param>
    /// <param name="duration">The length of the match.</param>
    public void Init(BotUserInfo bot, float playerScorePerSecond, float duration)
    {
        gameDuration = duration;
        _bot = bot;
        _usualRate = playerScorePerSecond;
        _negativeCardAccuracyMultiplier = 1 - MathF.Min(bot.cardExpertise, 1);
        _placeInBracket = random.NextSingle();
        DrawBracket(playerScorePerSecond > 0 ? playerScorePerSecond : NewcomersRate);
        initialTargetScore = targetScore;
    }

    /// <summary>Adapts the range for the bot's score to the current score of a player whose usual score isn't known.</summary>
    /// <returns>The player's estimated points per match second.</returns>
    public float AdaptToNewPlayer(int playerScore, float playTime)
    {
        var rate = (playerScore + NewcomersRate * SecondsToTrust) / (playTime + SecondsToTrust);
        DrawBracket(rate);
        return rate;
    }

    /// <summary>
    /// Lowers the range for the bot's score if the player scores far less than usual, and raises it if the player scores like the best
    /// players.
    /// </summary>
    public void Follow(int playerScore, float playTime)
    {
        var rate = (playerScore + _usualRate * SecondsToTrustUsual) / (playTime + SecondsToTrustUsual);
        DrawBracket(rate < _usualRate ? MathF.Min(_usualRate, rate / BadDay) : float.Lerp(_usualRate, rate, MasteryOf(rate)));
    }

    /// <summary>Aims at one score, whatever the player scores.</summary>
    public void AimAt(int score, float duration)
    {
        gameDuration = duration > 0 ? duration : 90;
        minScore = maxScore = targetScore = initialTargetScore = mainGameCardAdjustedTargetScore = score;
        hardLimitBotScore = score;
        _isScripted = true;
    }

    public void InitWithTutorialDriver(GamePlayTutorialDriver tutorialDriver, float duration)
    {
        _isScripted = true;
        gameDuration = duration > 0 ? duration : EndlessDuration;
        if (tutorialDriver.GetHardLimitBotScore() is >= 0 and var limit) hardLimitBotScore = limit;
        if (tutorialDriver.GetBotScorePerSecond() is >= 0 and var rate) targetScore = initialTargetScore = rate * gameDuration;
    }

    public void BeginTieRound(int botScore)
    {
        if (mainGameCardAdjustedTargetScore < 0) mainGameCardAdjustedTargetScore = targetScore;
        (_isTieRound, botBaseScore) = (true, botScore);
        (minScore, maxScore, targetScore, hardLimitBotScore) = (tieMinScore, tieMaxScore, tieTargetScore, tieHardLimitBotScore);
    }

    /// <param name="points">The points that the ball would score.</param>
    /// <param name="playTime">The time since the beginning of the round.</param>
    /// <param name="botScore">The bot's score.</param>
    /// <param name="botCards">The bot's active cards.</param>
    /// <param name="playerCards">The player's active cards.</param>
    public ShotGuidance GetShotGuidance(int points, float playTime, int botScore, List<Card> botCards, List<Card> playerCards)
    {
        var part = playTime / RoundDuration;
        var gained = botScore - botBaseScore;
        var make = gained <= part * targetScore + 0.5f;
        // If the bot's score is outside its range, the bot throws straight at the hoop, without bank shots.
        var straight = part * minScore > gained || part * maxScore < gained;
        var bank = false;

        if (hardLimitBotScore >= 0)
        {
            var left = hardLimitBotScore - gained;
            if (left < points) (make, straight) = (false, true);
            // This ball would reach the bot's score limit exactly, and the bonus for a clean shot would exceed it. So require a bank shot,
            // which is never clean.
            else if (left == points) (straight, bank) = (false, true);
        }

        var change = SumAccuracyChanges(botCards, playerCards);
        if (change > 0 && !make && random.NextSingle() < change)
        {
            (make, straight) = (true, true);
            MoveBracket(points);
        }
        else if (change < 0 && make && random.NextSingle() < -change * _negativeCardAccuracyMultiplier)
        {
            (make, straight) = (false, true);
            MoveBracket(-points);
        }
        return new(make, straight, bank);
    }

    /// <summary>
    /// Adapts a decision in a scripted tug of war. The bot misses if the player is about to lose, and scores if the player would win too
    /// early.
    /// </summary>
    /// <param name="guidance">The decision.</param>
    /// <param name="playersPart">The player's part of the rope, from 0 to 1.</param>
    /// <param name="mayEnd">Whether the script lets the match end.</param>
    public static ShotGuidance Adapt(ShotGuidance guidance, float playersPart, bool mayEnd) =>
        playersPart < NearLoss ? guidance with { shouldMakeShot = false, mustStraightShot = true }
        : !mayEnd && playersPart >= NearWin ? guidance with { shouldMakeShot = true, mustStraightShot = true }
        : guidance;

    /// <summary>Makes the bot miss while the player is about to lose a tug of war, except in the last part of the round.</summary>
    public ShotGuidance Spare(ShotGuidance guidance, float playersPart, float playTime) =>
        playersPart < NearLoss && playTime < MercifulPart * RoundDuration
            ? guidance with { shouldMakeShot = false, mustStraightShot = true }
            : guidance;

    /// <summary>Calculates the range and the target for the bot's score against a player with this score per match second.</summary>
    void DrawBracket(float playerScorePerSecond)
    {
        var bot = _bot!;
        var playersScore = gameDuration * playerScorePerSecond;
        PlayersMastery = MasteryOf(playerScorePerSecond);
        (minScore, maxScore) = bot.usePercentageForScoreBracket
            ? (Part(bot.minScoreAsPercentage), Part(bot.maxScoreAsPercentage))
            : (playersScore * bot.avgScorePer / 100 + bot.minScore, playersScore * bot.avgScorePer / 100 + bot.maxScore);
        if (bot.minBotScore >= 0) (minScore, maxScore) = (MathF.Max(minScore, bot.minBotScore), MathF.Max(maxScore, bot.minBotScore));
        if (bot.maxBotScore > 0) (minScore, maxScore) = (MathF.Min(minScore, bot.maxBotScore), MathF.Min(maxScore, bot.maxBotScore));
        if (minScore > maxScore)
        {
            Log.Error($"{bot.botProfile}: minScore > maxScore. Using their average.");
            minScore = maxScore = (minScore + maxScore) / 2;
        }
        targetScore = float.Lerp(minScore, maxScore, _placeInBracket);
        hardLimitBotScore = (int)(maxScore + 0.5f);
        if (gameDuration > 0)
        {
            var part = RimvaleGameConstants.tieDuration / gameDuration;
            (tieMinScore, tieMaxScore, tieTargetScore) = (minScore * part, maxScore * part, targetScore * part);
            tieHardLimitBotScore = (int)(hardLimitBotScore * part + 0.5f);
        }
        ShiftBracket(_movedByCards);
        hardLimitBotScore = Math.Max(0, hardLimitBotScore + _givenByCards);

        float Part(float percent) => playersScore * (100 + (percent < 0 ? percent * (1 - NearerToBest * PlayersMastery) : percent)) / 100;
    }

    static float MasteryOf(float rate) => Math.Clamp((rate - GoodRate) / (BestRate - GoodRate), 0, 1);

    /// <summary>
    /// Shifts the range for the bot's score by points that cards gave or cost the bot. So the bot keeps what it gained, and doesn't make up
    /// for what it lost.
    /// </summary>
    public void AddPointsFromCards(int points)
    {
        if (_bot is null || _isScripted || points == 0) return;
        MoveBracket(points);
        _givenByCards += points;
        hardLimitBotScore = Math.Max(0, hardLimitBotScore + points);
    }

    /// <summary>
    /// Shifts the range for the bot's score by points that cards gave or cost the bot, so that later throws don't compensate for them.
    /// </summary>
    void MoveBracket(int points)
    {
        _movedByCards += points;
        ShiftBracket(points);
    }

    void ShiftBracket(float points) => (minScore, maxScore, targetScore) = (minScore + points, maxScore + points, targetScore + points);

    float SumAccuracyChanges(List<Card> botCards, List<Card> playerCards)
    {
        return _bot?.botBehaviour is not { } behaviour ? 0
            : Sum(botCards, behaviour.ownCardEffects) + Sum(playerCards, behaviour.opponentCardEffects);

        static float Sum(List<Card> cards, Dictionary<string, BotCardEffect> effects)
        {
            var sum = 0f;
            foreach (var card in cards)
                if (effects.TryGetValue(card.GetCannonicalCardId(), out var effect))
                    sum += effect.accuracyChange;
            return sum;
        }
    }
}
