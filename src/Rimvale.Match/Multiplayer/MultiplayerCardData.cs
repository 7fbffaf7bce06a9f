namespace Rimvale.Match;

/// <summary>A card as a side announces it for a match. The short names are those of match messages and logs.</summary>
public sealed record MultiplayerCardData
{
    /// <summary>The id in the catalogue.</summary>
    public string? cCID { get; set; }

    /// <summary>The name for analytics.</summary>
    public string? cN { get; set; }

    /// <summary>The duration in match seconds.</summary>
    public float cD { get; set; }

    /// <summary>The value, and all values where the card has several.</summary>
    public float cV { get; set; }

    /// <summary>The level, from 1.</summary>
    public int cL { get; set; }

    public List<float>? cVL { get; set; }

    /// <summary>The id within the match.</summary>
    public string? uCID { get; set; }

    /// <summary>How high the other side's balls may appear; 0 and -1 set no limit.</summary>
    public float maxSpawnY { get; set; }

    public float minCeilingCardValue { get; set; }
    public int indexForUnlockScore { get; set; }
    public float initialCooldownDuration { get; set; } = -1;
    public float cooldownDuration { get; set; } = -1;
    public int cleanShotMod { get; set; }
    public int bankShotMod { get; set; }
    public int pointDrain { get; set; }
    public int pointSubtract { get; set; }
    public int pointModifier { get; set; }
    public int scoreMultiplier { get; set; } = 1;
    public float respawnSpeedMultOwn { get; set; } = 1;
    public float respawnSpeedMultOpp { get; set; } = 1;

    // The chances of the three zones while the card is active, for the owner and for the opponent; -1 leaves them.
    public float ownLocMod1 { get; set; } = -1;
    public float ownLocMod2 { get; set; } = -1;
    public float ownLocMod3 { get; set; } = -1;
    public float oppLocMod1 { get; set; } = -1;
    public float oppLocMod2 { get; set; } = -1;
    public float oppLocMod3 { get; set; } = -1;

    /// <summary>The seconds that a score against the card takes from it.</summary>
    public float cBS { get; set; } = 2;

    /// <summary>The points that unlock the card, or -1.</summary>
    public int uP { get; set; } = -1;

    /// <summary>The catalogue ids of the cards that this one overrides.</summary>
    public List<string>? cCL { get; set; }

    /// <summary>The rarity code.</summary>
    public string? rT { get; set; }

    /// <summary>Whether the card belongs to the player that the list is made for.</summary>
    public bool sP { get; set; }

    public CARD_TYPE cT { get; set; }
}
