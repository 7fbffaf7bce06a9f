using System.Globalization;
using static Rimvale.Game.ServerGameStateConstants;

namespace Rimvale.Game;

/// <summary>Buys further copies of balls. Nothing is paid before the server agrees.</summary>
public static class BallPurchases
{
    /// <summary>Buys what a ball's offer has, unless the player can't pay it. Until the server has answered, they can do nothing else.</summary>
    /// <param name="bought">Hears that the copies are there.</param>
    /// <returns>Whether the player has enough. If not, the store speaks to them.</returns>
    public static bool PurchaseBallCount(MainGameHandler game, BallModel ball, BallCountPurchase offer, Action<bool> bought)
    {
        var session = game.gameSessionManager;
        var isOnSale = BallOffer.IsOnSale(ball, game.serverTimer.ServerTimeStamp);
        var cost = offer.GetOfferCost(isOnSale);
        var price = cost.ToString(CultureInfo.InvariantCulture);
        var isInGems = offer.costType == SG_COST_TYPE.CASH;
        if (!(isInGems ? session.isCashAvailable(price) : session.isCoinsAvailable(price))) return false;

        var isOwned = session.IsBallUnlocked(ball.BallID);
        var touches = game.holds.touches.Take();
        var request = new PurchaseBallCountRequest(
            int.Parse(ball.BallID.AsSpan().TrimStart('o'), CultureInfo.InvariantCulture), isOwned && isOnSale ? 1 : 2, offer.sequence);
        game.serverGameState.UpdateGameState(new(request, VALIDATION_RESULT, VERSION, COST), parts =>
        {
            touches.Dispose();
            if (parts is not null)
            {
                // A sale that ended on the way changed the price.
                if (parts.TryGetValue(COST, out var paid)) cost = paid.GetInt32();
                session.UpdateHUDValues(isInGems ? 0 : cost, isInGems ? cost : 0, 0, isDeduction: true, "balls", $"{ball.ballNameForAnalytics}_{offer.Count}");
                session.UpdateBallDetails(new(ball.BallID, offer.Count));
                // Who bought it has seen it.
                session.removeCardNotificationFromList(ball.BallID, isCard: false);
            }
            bought(parts is not null);
        });
        return true;
    }
}
