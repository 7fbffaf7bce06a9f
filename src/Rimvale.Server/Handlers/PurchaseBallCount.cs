namespace Rimvale.Server;

/// <summary>The sale of balls. Players buy several copies of a ball at a time.</summary>
static class PurchaseBallCount
{
    /// <summary>
    /// A sale or season still counts this long after its end: the player may have ordered in the last second.
    /// </summary>
    static readonly TimeSpan Grace = TimeSpan.FromSeconds(StoreDay.Grace);

    [GameStateQuery]
    static UpdateResult Buy(RequestContext context, Player player, PurchaseBallCountRequest request)
    {
        var id = $"o{request.entity_id}";
        var ball = context.Game.GetBallItemWithID(id);
        var owned = player.balls.Find(ball => ball.ball_id == id);
        if (ball?.PurchaseCostBallAvailable.Find(offer => offer.sequence == request.sequence) is not { } offer
            // Out of season, a ball is only sold to players who have it already.
            || owned is null && IsOutOfSeason(context.Now) && IsOutOfSeason(context.Now - Grace)) return UpdateResult.Refused;

        var cost = Math.Min(GetCost(context.Now), GetCost(context.Now - Grace));
        if (request.price < cost) return UpdateResult.Refused;
        var (coins, gems) = offer.costType == SG_COST_TYPE.CASH ? (0, cost) : (cost, 0);
        var scores = player.profile.scores;
        if (scores.coins < coins || scores.cash < gems) return UpdateResult.Refused;

        scores.Change(coins, gems, 0, isDeduction: true);
        player.AddBall(id, offer.Count);
        return new Bought(cost);

        bool IsOutOfSeason(DateTimeOffset time) => BallOffer.IsOutOfSeason(ball, time.ToUnixTimeSeconds());

        int GetCost(DateTimeOffset time) => offer.GetOfferCost(BallOffer.IsOnSale(ball, time.ToUnixTimeSeconds()));
    }
}
