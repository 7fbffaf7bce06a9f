namespace Rimvale.Match;

/// <summary>A card that a side brings to a match. The short names are those of match messages and logs.</summary>
public sealed record MultiplayerCardData
{
    /// <summary>The card's id in the catalogue.</summary>
    public string? cCID { get; set; }

    /// <summary>The card's name in analytics.</summary>
    public string? cN { get; set; }

    /// <summary>The card's duration in match seconds.</summary>
    public float cD { get; set; }

    /// <summary>The card's value. If it has several, this is the first, and <see cref="cVL"/> contains all.</summary>
    public float cV { get; set; }

    /// <summary>The card's level, from 1.</summary>
    public int cL { get; set; }

    public List<float>? cVL { get; set; }

    /// <summary>The card's id within the match.</summary>
    public string? uCID { get; set; }

    /// <summary>The maximum height at which the other side's balls appear; 0 and -1 set no limit.</summary>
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

    // The chances that a ball appears in zones 1 to 3 while the card is active, for the owner and for the opponent. -1 changes nothing.
    public float ownLocMod1 { get; set; } = -1;
    public float ownLocMod2 { get; set; } = -1;
    public float ownLocMod3 { get; set; } = -1;
    public float oppLocMod1 { get; set; } = -1;
    public float oppLocMod2 { get; set; } = -1;
    public float oppLocMod3 { get; set; } = -1;

    /// <summary>
    /// The match seconds that each basket of the attacked player takes off the card's duration. Some balls take off more.
    /// </summary>
    public float cBS { get; set; } = 2;

    /// <summary>The points on the tug-of-war bar that unlock the card, or -1 for the default.</summary>
    public int uP { get; set; } = -1;

    /// <summary>The catalogue ids of the cards that this card overrides.</summary>
    public List<string>? cCL { get; set; }

    /// <summary>The code of the card's rarity.</summary>
    public string? rT { get; set; }

    /// <summary>Whether the card belongs to the player for whom this record was made, such as the thrower of a ball.</summary>
    public bool sP { get; set; }

    public CARD_TYPE cT { get; set; }
}
