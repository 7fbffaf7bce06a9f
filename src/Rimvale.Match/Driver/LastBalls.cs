namespace Rimvale.Match;

/// <summary>
/// The end of a round after play has ended: balls land, and cards report the points that they have collected. Each side ends separately; a
/// remote player's game reports when theirs has ended. Whatever takes too long is given up.
/// </summary>
sealed class LastBalls(GameManager match)
{
    /// <summary>
    /// The maximum wait for balls in the air, in match seconds. A flight takes up to 6; the rest is for the result to arrive from another
    /// game.
    /// </summary>
    const float LongestWaitForBalls = 7;

    /// <summary>
    /// After the wait for balls, the maximum wait for cards to report the points that they have collected, in match seconds.
    /// </summary>
    const float LongestWaitForCards = 3;

    /// <summary>
    /// How many times longer the waits can be if results come from another game, whose connection or computer may be slow.
    /// </summary>
    const int RemoteTimeoutFactor = 3;

    float _matchSeconds;

    public void Begin() => _matchSeconds = 0;

    /// <summary>Called in each frame after play has ended, until the round's result is decided.</summary>
    /// <returns>Whether both sides have ended and all their points are counted.</returns>
    public bool Land(float matchSeconds)
    {
        var (own, other, opponent) = (match.Own.State, match.Opponent.State, match.Opponent.Player);
        _matchSeconds += matchSeconds / (opponent.ReportsOwnResults ? RemoteTimeoutFactor : 1);
        if (_matchSeconds > LongestWaitForBalls)
        {
            GiveUpBalls(match.Own);
            GiveUpBalls(match.Opponent);
            other.HasEndedThrowing = true;
        }
        if (other.HasEndedThrowing && opponent.ReportsOwnResults)
        {
            // The opponent's game has reported everything about this round, or took too long. Balls and cards without a result score
            // nothing.
            EndUntoldBalls(match.Opponent);
            match.CardBook.SettleAllWithoutPoints();
        }
        if (_matchSeconds > LongestWaitForBalls + LongestWaitForCards) match.CardBook.GiveUpWaiting();

        if (own.HasEndedThrowing && other is { HasEndedThrowing: true, numBallsInTheAir: <= 0 })
            return match.CardBook.AreAllCardsResolved();
        if (!opponent.ReportsOwnResults && other.numBallsInTheAir <= 0) other.HasEndedThrowing = true;
        // The points that cards have collected belong to the round. So wait, too, for the cards whose points this game calculates.
        if (!own.HasEndedThrowing && own.numBallsInTheAir <= 0 && match.CardBook.AreOwnCardsSettled())
        {
            own.HasEndedThrowing = true;
            opponent.OtherSideDidEndThrowing();
        }
        return false;
    }

    /// <summary>Ends the balls that are still in the air. A result that the opponent's game has already sent for a ball counts.</summary>
    public static void GiveUpBalls(MatchSide side)
    {
        ForEachOpen(side, static ball => ball.GiveUp());
        // Don't wait for balls that were removed without a result.
        side.State.numBallsInTheAir = 0;
    }

    static void EndUntoldBalls(MatchSide side) => ForEachOpen(side, static ball =>
    {
        if (!ball.HasResult) ball.EndWithoutResult();
    });

    /// <summary>Calls an action for each thrown ball that hasn't ended yet. The action can remove balls from the list.</summary>
    static void ForEachOpen(MatchSide side, Action<RGBall> end)
    {
        var balls = side.Court.balls;
        for (var i = balls.Count - 1; i >= 0; i--)
            if (i < balls.Count && balls[i] is { isThrown: true, didSendBallConcludeMessage: false } ball)
                end(ball);
    }
}
