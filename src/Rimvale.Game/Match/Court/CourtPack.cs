using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>The court of a match with both hoops.</summary>
public class CourtPack : Component
{
    public BasketPost leftBasketPost { get; protected set; } = null!;
    public BasketPost rightBasketPost { get; protected set; } = null!;

    // The marks of the three zones.
    public SceneObject? areaOneDisplay { get; protected set; }
    public SceneObject? areaTwoDisplay { get; protected set; }
    public SceneObject? areaThreeDisplay { get; protected set; }

    /// <summary>One zone is marked at a time: the one that the player throws from.</summary>
    public virtual void SwitchToRegularPointAreasMode()
    {
    }

    public virtual void SwitchToShowAllPointAreasMode()
    {
    }

    public void Init(GameManager gameManager)
    {
    }

    public virtual void GameDidBegin()
    {
    }

    public virtual void BallScored(RGBall ball)
    {
    }
}
