namespace Rimvale.Rules;

/// <summary>The ball catalogue. As with the cards, its shared records take the player's copies in.</summary>
public sealed class BallsManager(List<BallModel> ballsList, BallEffectsManager ballEffects, IPlayerState player)
{
    public BallEffectsManager ballEffectsManager { get; } = ballEffects;

    /// <summary>The ball as it was last looked up.</summary>
    public BallModel? GetBallItemWithID(string id) => ballsList.Find(ball => ball.BallID == id);

    /// <summary>The ball with the player's copies.</summary>
    public BallModel? GetBallItemInfo(string id) => GetBallItemWithID(id) is { } ball ? Refreshed(ball) : null;

    /// <summary>All balls with the player's copies.</summary>
    public List<BallModel> GetBallsList() => [.. ballsList.Select(Refreshed)];

    public string GetBallName(string id) => GetBallItemWithID(id)?.ballNameForAnalytics ?? "";

    BallModel Refreshed(BallModel ball)
    {
        ball.count = player.GetOwnedBall(ball.BallID)?.balls_count ?? ball.count;
        return ball;
    }
}
