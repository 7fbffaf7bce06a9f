namespace Rimvale.Match;

/// <summary>What a collectible ball does for its player in a match.</summary>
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

    /// <summary>The match seconds that a basket takes from an opponent's attack.</summary>
    public float cardBreakerSeconds { get; set; } = UsualBreakerSeconds;

    /// <summary>Takes over the values of a configured ball, whose chances are percentages.</summary>
    public void InitNewBallProperties(
        float onePointer, float twoPointer, float threePointer, float respawn, float arcLength, float arcSpeed, float breakerSeconds)
    {
        (onePointerChance, twoPointerChance, threePointerChance) = (onePointer / 100, twoPointer / 100, threePointer / 100);
        (respawnTime, maxArcLength, arcDrawSpeed, cardBreakerSeconds) = (respawn, arcLength, arcSpeed, breakerSeconds);
    }
}
