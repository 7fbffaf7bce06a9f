namespace Rimvale.Rules;

/// <summary>The ball catalogue.</summary>
public sealed class BallsManager(List<BallModel> ballsList, BallEffectsManager ballEffects)
{
    public BallEffectsManager ballEffectsManager { get; } = ballEffects;

    public BallModel? GetBallItemWithID(string id) => ballsList.Find(ball => ball.BallID == id);

    public List<BallModel> GetBallsList() => [.. ballsList];

    public string GetBallName(string id) => GetBallItemWithID(id)?.ballNameForAnalytics ?? "";
}
