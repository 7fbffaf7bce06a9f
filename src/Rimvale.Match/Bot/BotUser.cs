namespace Rimvale.Match;

/// <summary>A bot: who it is, and how it plays.</summary>
public sealed record BotUser
{
    public BotUserInfo? botDetails { get; set; } = new();
}

public sealed record BotUserInfo
{
    public string un { get; set; } = "";
    public string name { get; set; } = "";
    public string botProfile { get; set; } = "";
    public List<string> cards { get; set; } = [];
    public int trophies { get; set; }

    // The range for the bot's final score. It is either avgScorePer percent of the player's usual score, plus minScore to maxScore points,
    // or the player's usual score, changed by minScoreAsPercentage to maxScoreAsPercentage percent.
    public int minScore { get; set; }
    public int maxScore { get; set; }
    public int avgScorePer { get; set; }
    public float minScoreAsPercentage { get; set; }
    public float maxScoreAsPercentage { get; set; }
    public bool usePercentageForScoreBracket { get; set; }

    // Limits for the bot's target score, before cards shift it. A maximum of 0 means no limit.
    public int minBotScore { get; set; }
    public int maxBotScore { get; set; }

    // The minimum and maximum match seconds from a ball's appearance to its throw. 0 keeps the default.
    public float minthrowtime { get; set; }
    public float maxthrowtime { get; set; }

    /// <summary>Makes the bot throw about as often as a player with this score per match second.</summary>
    public void ThrowLike(float scorePerSecond)
    {
        // On average, a throw scores about one point, misses included.
        var seconds = 1 / MathF.Max(scorePerSecond, 0.01f);
        (minthrowtime, maxthrowtime) = (Math.Clamp(seconds - 2.2f, 0.3f, 2.4f), Math.Clamp(seconds, 0.8f, 5));
    }

    /// <summary>How well the bot copes with cards that make it miss, from 0 to 1. With 1 they have no effect.</summary>
    public float cardExpertise { get; set; }

    public BotBehaviourModel? botBehaviour { get; set; } = new();

    // The weights for playing one, two or three cards in a row, the pause between two cards in match seconds, and the maximum number of
    // active cards. A maximum of 0 means no limit.
    public float oneCardProbability { get; set; }
    public float twoCardsProbability { get; set; }
    public float threeCardsProbability { get; set; }
    public float cardDelay { get; set; }
    public int maxCards { get; set; }
}

/// <summary>How cards change the bot's accuracy, by the ids of the cards in the catalogue.</summary>
public sealed record BotBehaviourModel
{
    /// <summary>The effects of the player's cards.</summary>
    public Dictionary<string, BotCardEffect> opponentCardEffects { get; set; } = [];

    /// <summary>The effects of the bot's own cards.</summary>
    public Dictionary<string, BotCardEffect> ownCardEffects { get; set; } = [];
}

/// <param name="accuracyChange">Above 0, the chance that a planned miss becomes a hit; below 0, that a planned hit becomes a miss.</param>
public sealed record BotCardEffect(float accuracyChange);
