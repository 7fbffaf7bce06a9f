namespace Rimvale.Match;

/// <summary>A simulated opponent: who it is and how it plays.</summary>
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

    // Where the bot's score shall end: so many points beside the player's usual score, of which a share counts, or percent of it.
    public int minScore { get; set; }
    public int maxScore { get; set; }
    public int avgScorePer { get; set; }
    public float minScoreAsPercentage { get; set; }
    public float maxScoreAsPercentage { get; set; }
    public bool usePercentageForScoreBracket { get; set; }

    /// <summary>The bounds that the bracket never leaves; a highest one of 0 is none.</summary>
    public int minBotScore { get; set; }
    public int maxBotScore { get; set; }

    // Match seconds between two throws; 0 leaves the bot's own.
    public float minthrowtime { get; set; }
    public float maxthrowtime { get; set; }

    /// <summary>Lets the bot throw about as often as somebody who scores so much in a match second.</summary>
    public void ThrowLike(float scorePerSecond)
    {
        // Hits and misses together bring about a point a throw.
        var seconds = 1 / MathF.Max(scorePerSecond, 0.01f);
        (minthrowtime, maxthrowtime) = (Math.Clamp(seconds - 2.2f, 0.3f, 2.4f), Math.Clamp(seconds, 0.8f, 5));
    }

    /// <summary>From 0 to 1: how little the bot minds the player's cards.</summary>
    public float cardExpertise { get; set; }

    public BotBehaviourModel? botBehaviour { get; set; } = new();

    // How often the bot plays one, two and three cards in a row, and its pause in match seconds.
    public float oneCardProbability { get; set; }
    public float twoCardsProbability { get; set; }
    public float threeCardsProbability { get; set; }
    public float cardDelay { get; set; }
    public int maxCards { get; set; }
}

/// <summary>What cards do to the bot's aim, by their ids in the catalogue.</summary>
public sealed record BotBehaviourModel
{
    /// <summary>The effects of the player's cards.</summary>
    public Dictionary<string, BotCardEffect> opponentCardEffects { get; set; } = [];

    /// <summary>The effects of the bot's own cards.</summary>
    public Dictionary<string, BotCardEffect> ownCardEffects { get; set; } = [];
}

/// <param name="accuracyChange">The chance that a miss becomes a hit, or below 0, a hit a miss.</param>
public sealed record BotCardEffect(float accuracyChange);
