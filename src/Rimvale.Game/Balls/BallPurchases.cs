using System.Globalization;

namespace Rimvale.Game;

/// <summary>Buys further copies of balls. Nothing is paid before the server agrees.</summary>
public static class BallPurchases
{
    /// <summary>What an offer costs now.</summary>
    public static int GetCost(MainGameHandler game, BallModel ball, BallCountPurchase offer) =>
        offer.GetOfferCost(BallOffer.IsOnSale(ball, game.serverTimer.ServerTimeStamp));

    /// <summary>Whether the player can pay an offer. If not, the store speaks to them.</summary>
    public static bool CanPayOrOpenStore(MainGameHandler game, BallModel ball, BallCountPurchase offer) =>
        game.gameSessionManager.CanPayOrOpenStore(offer.costType, GetCost(game, ball, offer));

    /// <summary>Buys what a ball's offer has. Until the server has answered, the player can do nothing else.</summary>
    /// <param name="price">The price that the player saw. They never pay more.</param>
    /// <param name="bought">Called with whether the copies are there.</param>
    public static void PurchaseBallCount(MainGameHandler game, BallModel ball, BallCountPurchase offer, int price, Action<bool> bought)
    {
        var session = game.gameSessionManager;
        var isLimited = session.IsBallUnlocked(ball.BallID) && BallOffer.IsOnSale(ball, game.serverTimer.ServerTimeStamp);
        var request = new PurchaseBallCountRequest(
            int.Parse(ball.BallID.AsSpan().TrimStart('o'), CultureInfo.InvariantCulture), isLimited ? 1 : 2, offer.sequence, price);
        game.serverGameState.SendAndWait(
            request,
            made =>
            {
                // It may be less than the player saw: a sale has begun since.
                var (coins, gems) = offer.costType == SG_COST_TYPE.CASH ? (0, made.cost) : (made.cost, 0);
                session.UpdateHUDValues(coins, gems, 0, isDeduction: true, "balls", $"{ball.ballNameForAnalytics}_{offer.Count}");
                session.UpdateBallDetails(new(ball.BallID, offer.Count));
                // Who bought it has seen it.
                session.removeCardNotificationFromList(ball.BallID, isCard: false);
            },
            bought);
    }
}
