namespace Rimvale.Match;

/// <summary>The properties of a collectible ball that matter in a match.</summary>
public sealed record BallPropertyData
{
    public const float UsualBreakerSeconds = 2;

    public float onePointerChance { get; set; } = 0.34f;
    public float twoPointerChance { get; set; } = 0.33f;
    public float threePointerChance { get; set; } = 0.33f;

    /// <summary>Match seconds from a throw to the next ball.</summary>
    public float respawnTime { get; set; } = 1;

    public float maxArcLength { get; set; } = 1.75f;
    public float arcDrawSpeed { get; set; } = 0.5f;

    /// <summary>
    /// How many match seconds a basket with this ball takes off an attack card of the opponent. This is for cards whose cBS is
    /// <see cref="UsualBreakerSeconds"/>. For other cards, the time is proportional to their cBS.
    /// </summary>
    public float cardBreakerSeconds { get; set; } = UsualBreakerSeconds;

    /// <summary>Sets the properties from the configuration of a ball, where the chances are percentages.</summary>
    public void InitNewBallProperties(
        float onePointer, float twoPointer, float threePointer, float respawn, float arcLength, float arcSpeed, float breakerSeconds)
    {
        (onePointerChance, twoPointerChance, threePointerChance) = (onePointer / 100, twoPointer / 100, threePointer / 100);
        (respawnTime, maxArcLength, arcDrawSpeed, cardBreakerSeconds) = (respawn, arcLength, arcSpeed, breakerSeconds);
    }
}
