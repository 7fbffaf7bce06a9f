namespace Rimvale.Game;

/// <summary>The animation of coins or gems that fly to their counter.</summary>
static class CoinFlight
{
    const int Coins = 6;

    /// <param name="on">The parent of the flying coins.</param>
    /// <param name="from">The start, in world coordinates.</param>
    /// <param name="to">The counter. When the first coin arrives, all counters are updated to the session's current amounts.</param>
    public static void Begin(IUIParent on, MainGameHandler game, SG_REWARD_TYPE currency, Vector2 from, Chip to)
    {
        var icon = game.commonCardResourceManager.GetCoinOrGemIcon(currency)!;
        for (var i = 0; i < Coins; i++)
        {
            var coin = on.Picture(icon);
            var isFirst = i == 0;
            var speed = 1.9f - 0.12f * i;
            var angle = MathF.Tau * i / Coins;
            coin.Object.WorldPosition = from;
            coin.Object.Scale = Vector2.Zero;
            var scatter = from + 70 * new Vector2(MathF.Cos(angle), MathF.Sin(angle));
            coin.Object.TweenScale(0.76f, 0.2f).Ease(Easing.OutBack).InRealTime();
            var goal = to.Icon.Object.WorldPosition;
            // The coins swing outwards before they fly to the counter.
            var route = new Route(scatter, scatter + 5 * (scatter - from), goal - new Vector2(0, 240), goal);
            coin.Object.TweenWorldPosition(scatter, 0.25f).Ease(Easing.OutQuad).InRealTime()
                .Then(() => coin.Object.Add(new PathFollower(route, () =>
                {
                    coin.Object.Destroy();
                    to.Hop();
                    if (isFirst) game.gameSessionManager.UpdateHUDUI();
                }) { speedModifier = speed }));
        }
    }
}
