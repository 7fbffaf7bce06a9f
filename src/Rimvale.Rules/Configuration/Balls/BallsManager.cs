namespace Rimvale.Rules;

/// <summary>The ball catalogue.</summary>
public sealed class BallsManager(List<BallModel> ballsList, BallEffectsManager ballEffects)
{
    public BallEffectsManager ballEffectsManager { get; } = ballEffects;

    public List<BallModel> GetBallsList() => [.. ballsList];
}
