using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>The points of a ball, flying from its hoop to the score.</summary>
public sealed class ScoreAnimation : Component
{
    /// <summary>How many match seconds the animation of a result takes.</summary>
    public static float GetEstimatedAnimationTime(BallThrowResult result) => 0.95f + 0.45f * result.scoreAnimSteps.Count;
}
