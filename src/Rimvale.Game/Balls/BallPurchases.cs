using System.Globalization;

namespace Rimvale.Game;

/// <summary>Purchases of more copies of a ball. The price is deducted only after the server has accepted.</summary>
public static class BallPurchases
{
    /// <summary>Returns the current price of an offer.</summary>
    public static int GetCost(MainGameHandler game, BallModel ball, BallCountPurchase offer) =>
        offer.GetOfferCost(BallOffer.IsOnSale(ball, game.serverTimer.ServerTimeStamp));

    /// <summary>Returns whether the player can pay for an offer. If not, opens the store's panel for the missing coins or gems.</summary>
    public static bool CanPayOrOpenStore(MainGameHandler game, BallModel ball, BallCountPurchase offer) =>
        game.gameSessionManager.CanPayOrOpenStore(offer.costType, GetCost(game, ball, offer));

    /// <summary>Buys the copies of a ball's offer. The player can't do anything else until the server has answered.</summary>
    /// <param name="price">The price that the player saw. The server refuses the purchase rather than charge more.</param>
    /// <param name="bought">Called with whether the purchase succeeded.</param>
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
                // Deduct the server's price. It can be lower than the price that the player saw: a sale may have begun since, and the
                // server still grants the sale price shortly after a sale.
                var (coins, gems) = offer.costType == SG_COST_TYPE.CASH ? (0, made.cost) : (made.cost, 0);
                session.UpdateHUDValues(coins, gems, 0, isDeduction: true, "balls", $"{ball.ballNameForAnalytics}_{offer.Count}");
                session.UpdateBallDetails(new(ball.BallID, offer.Count));
                // The player has just bought the ball, so don't mark it as new.
                session.removeCardNotificationFromList(ball.BallID, isCard: false);
            },
            bought,
            (offer.costType, price));
    }
}
