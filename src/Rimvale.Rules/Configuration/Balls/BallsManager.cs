/*
 * Gives each caller a separate list of the same BallModel objects.
 */
namespace Rimvale.Rules;

/// <summary>The ball catalogue.</summary>
public sealed class BallsManager(List<BallModel> ballsList)
{
    public List<BallModel> GetBallsList() => [.. ballsList];
}
