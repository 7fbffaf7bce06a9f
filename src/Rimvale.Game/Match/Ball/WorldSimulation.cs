using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>The court of one side: its hoop and its balls.</summary>
public sealed class WorldSimulation : Component
{
    /// <summary>The balls in play: the one that waits, and all thrown ones until they leave.</summary>
    public List<RGBall> balls { get; } = new(2);

    /// <summary>The ball that waits to be thrown.</summary>
    public RGBall? ball { get; private set; }

    public BasketPost basketPost { get; private set; } = null!;

    public bool isEnemySimulation { get; private set; }

    public void Init(GameManager gameManager, CourtPack courtPack, bool isEnemy)
    {
    }

    public void UpdateWithDelta(float gameSeconds)
    {
    }

    public RGBall? GetBallWithId(int id) => null;
}
