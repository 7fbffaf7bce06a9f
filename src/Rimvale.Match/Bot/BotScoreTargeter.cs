namespace Rimvale.Match;

/// <summary>How the bot shall throw.</summary>
public readonly record struct ShotGuidance(bool shouldMakeShot, bool mustStraightShot, bool mustBankShot);

/// <summary>
/// Decides before each throw of the bot whether it shall go in. A bracket is drawn for the match from what the player usually scores,
/// and the bot's score is led there along straight lines. All times are match seconds.
/// </summary>
public sealed class BotScoreTargeter(Random random)
{
    const float EndlessDuration = 1000;

    // The player's part of the rope.
    const float NearLoss = 0.2f;
    const float NearWin = 0.7f;

    // Of a player who plays the first match: the likely points in a match second, and how long they count as much as the true ones.
    const float NewcomersRate = 0.3f;
    const float SecondsToTrust = 4;

    /// <summary>How long the usual points of a known player count as much as those of the running match.</summary>
    const float SecondsToTrustUsual = 12;

    /// <summary>The part of the usual points below which somebody needs help. What cards do to good players must count.</summary>
    const float BadDay = 0.6f;

    // Points in a match second. Who scores more than the first is too good for easy opponents, and who scores the second plays like the best.
    const float GoodRate = 0.95f;
    const float BestRate = 1.2f;

    /// <summary>How much nearer weaker opponents come to the best players: they may lose, but not at once.</summary>
    const float NearerToBest = 0.55f;

    /// <summary>The part of a round in which nobody is pulled over who can't keep up.</summary>
    const float MercifulPart = 2 / 3f;

    // The bracket in which the bot's score shall end, and the score it aims at.
    public float minScore { get; private set; }
    public float maxScore { get; private set; }
    public float targetScore { get; private set; }

    /// <summary>The most points that the bot may gain in a round, or -1.</summary>
    public int hardLimitBotScore { get; private set; } = -1;

    public float tieMinScore { get; private set; }
    public float tieMaxScore { get; private set; }
    public float tieTargetScore { get; private set; }
    public int tieHardLimitBotScore { get; private set; }

    public float initialTargetScore { get; private set; }

    /// <summary>What the target had become by the end of regular time, or -1.</summary>
    public float mainGameCardAdjustedTargetScore { get; private set; } = -1;

    /// <summary>The bot's score at the round's begin.</summary>
    public int botBaseScore { get; private set; }

    public float gameDuration { get; private set; }

    /// <summary>From 0 to 1: how good a player the bot has before it. Most are far from it.</summary>
    public float PlayersMastery { get; private set; }

    float _negativeCardAccuracyMultiplier = 1;
    BotUserInfo? _bot;
    bool _isScripted;
    float _usualRate;

    /// <summary>Where in the bracket the target lies, from 0 to 1.</summary>
    float _placeInBracket;

    /// <summary>How far cards have moved the bracket.</summary>
    float _movedByCards;

    /// <summary>The points that cards gave and took, by which the limit lies elsewhere too.</summary>
    int _givenByCards;

    /// <param name="bot">How good the bot is.</param>
    /// <param name="playerScorePerSecond">What the player usually scores in a match second; 0 when nobody knows yet.</param>
    /// <param name="duration">How long the match is.</param>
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

    /// <summary>Lets the bracket follow what somebody scores of whom nothing was known.</summary>
    /// <returns>What the player seems to score in a match second.</returns>
    public float GetToKnow(int playerScore, float playTime)
    {
        var rate = (playerScore + NewcomersRate * SecondsToTrust) / (playTime + SecondsToTrust);
        DrawBracket(rate);
        return rate;
    }

    /// <summary>Lets the bracket sink with somebody who scores far less than usual, and rise with somebody who plays like the best.</summary>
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
        botBaseScore = botScore;
        (minScore, maxScore, targetScore, hardLimitBotScore) = (tieMinScore, tieMaxScore, tieTargetScore, tieHardLimitBotScore);
    }

    /// <param name="points">What the ball counts.</param>
    /// <param name="playTime">What has been played of the round.</param>
    /// <param name="botScore">The bot's score.</param>
    /// <param name="botCards">The bot's active cards.</param>
    /// <param name="playerCards">The player's active cards.</param>
    public ShotGuidance GetShotGuidance(int points, float playTime, int botScore, List<Card> botCards, List<Card> playerCards)
    {
        var part = playTime / gameDuration;
        var gained = botScore - botBaseScore;
        var make = gained <= part * targetScore + 0.5f;
        // Away from its bracket the bot doesn't play around.
        var straight = part * minScore > gained || part * maxScore < gained;
        var bank = false;

        if (hardLimitBotScore >= 0)
        {
            var left = hardLimitBotScore - gained;
            if (left < points) (make, straight) = (false, true);
            // Off the board a ball is never clean, and earns nothing beyond its points.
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

    /// <summary>Bends a decision to what a scripted tug of war needs: who learns isn't pulled over, and doesn't win before it is time.</summary>
    /// <param name="guidance">The decision.</param>
    /// <param name="playersPart">How much of the rope is the player's, from 0 to 1.</param>
    /// <param name="mayEnd">Whether the script lets the match end.</param>
    public static ShotGuidance Adapt(ShotGuidance guidance, float playersPart, bool mayEnd) =>
        playersPart < NearLoss ? guidance with { shouldMakeShot = false, mustStraightShot = true }
        : !mayEnd && playersPart >= NearWin ? guidance with { shouldMakeShot = true, mustStraightShot = true }
        : guidance;

    /// <summary>Spares who is nearly pulled over, until the round's last part.</summary>
    public ShotGuidance Spare(ShotGuidance guidance, float playersPart, float playTime) =>
        playersPart < NearLoss && playTime < MercifulPart * gameDuration
            ? guidance with { shouldMakeShot = false, mustStraightShot = true }
            : guidance;

    /// <summary>Settles where the bot's score shall end beside somebody who scores so much in a match second.</summary>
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

    /// <summary>Lets the bot keep what cards gave it, and not make up for what they took.</summary>
    public void CardsGave(int points)
    {
        if (_bot is null || _isScripted || points == 0) return;
        MoveBracket(points);
        _givenByCards += points;
        hardLimitBotScore = Math.Max(0, hardLimitBotScore + points);
    }

    /// <summary>Lets a throw that cards have turned not count against later ones.</summary>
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
