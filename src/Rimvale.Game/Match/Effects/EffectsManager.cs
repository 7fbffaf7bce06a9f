using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>What balls and cards make happen on the courts, beyond their physics.</summary>
public sealed class EffectsManager : Component
{
    public void Init(GameManager gameManager)
    {
    }

    public void PlayCleanShotEffect(bool isEnemy)
    {
    }

    public void PlayAnimationsForResult(BallThrowResult result, RGBall ball)
    {
    }
}
