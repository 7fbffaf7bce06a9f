using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>The court of a match with both hoops.</summary>
public class CourtPack : Component
{
    public BasketPost leftBasketPost { get; protected set; } = null!;
    public BasketPost rightBasketPost { get; protected set; } = null!;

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
