/*
 * Offers the steps from a finished ball or card to its result: the three methods that return one
 * give null, so callers must cope with none, and applying a result changes nothing.
 */
using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Turns the end of a ball into points.</summary>
public sealed class GameManagerScoringHelper : Component
{
    public ShotStatistics shotStatistics { get; } = new();

    public void Init(GameManager gameManager)
    {
    }

    public BallThrowResult? BasketScored(RGBall ball) => null;

    public BallThrowResult? BasketNotScored(RGBall ball) => null;

    public void ApplyBallScoredResults(RGBall ball, BallThrowResult result)
    {
    }

    public CardResults? CardFinished(Card card) => null;
}
