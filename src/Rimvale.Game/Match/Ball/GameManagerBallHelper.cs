using System.Numerics;
using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Supplies both sides with balls.</summary>
public sealed class GameManagerBallHelper : Component
{
    /// <summary>Whether somebody else decides when a ball comes.</summary>
    public bool overrideBallCycleFromOutside { get; set; }

    public ScheduledBall? localScheduledBall { get; private set; }
    public ScheduledBall? botEnemyScheduledBall { get; private set; }

    public void Init(GameManager gameManager)
    {
    }

    public void InitBallProperties()
    {
    }

    /// <param name="zone">1, 2 or 3, or -1 to leave it to the supply.</param>
    public void StartLocalBallGeneration(int zone)
    {
    }

    public void StartEnemyBotBallGeneration()
    {
    }

    public bool CanThrowEnemyBotBall() => false;

    public void ThrowBall(RGBall ball, Vector2 velocity)
    {
    }

    public void ThrowBotBall(RGBall ball, Vector2 velocity)
    {
    }

    /// <param name="ballId">The ball's id where another side gave it one.</param>
    public RGBall ActualAddBall(int zone, bool isEnemy, Vector2 spot, int ballId = -1) => throw new NotImplementedException();

    public void RescheduleBall(bool isEnemy, bool mustChangeSpot)
    {
    }
}
