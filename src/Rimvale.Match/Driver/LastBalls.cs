namespace Rimvale.Match;

/// <summary>
/// Brings a round to its end once its time is up: balls land, and cards tell what they have collected. Each side ends for itself, and who plays
/// elsewhere says when theirs has. What takes too long is given up.
/// </summary>
sealed class LastBalls(GameManager match)
{
    /// <summary>How long a ball may stay in the air, in match seconds. A flight takes 6 at most, and its result may have a way to go.</summary>
    const float LongestWaitForBalls = 7;

    /// <summary>How much longer cards may take to tell what they have collected.</summary>
    const float LongestWaitForCards = 3;

    /// <summary>How many times as long another game may take, whose line or machine is slow.</summary>
    const int PatienceWithOthers = 3;

    float _matchSeconds;

    public void Begin() => _matchSeconds = 0;

    /// <summary>Called in each frame until everything has landed.</summary>
    /// <returns>Whether both sides have ended, and all that they brought is counted.</returns>
    public bool Land(float matchSeconds)
    {
        var (own, other, opponent) = (match.Own.State, match.Opponent.State, match.Opponent.Player);
        _matchSeconds += matchSeconds / (opponent.ReportsOwnResults ? PatienceWithOthers : 1);
        if (_matchSeconds > LongestWaitForBalls)
        {
            GiveUpBalls(match.Own);
            GiveUpBalls(match.Opponent);
            other.HasEndedThrowing = true;
        }
        if (other.HasEndedThrowing && opponent.ReportsOwnResults)
        {
            // With that all was told of the round. What wasn't, brought nothing.
            EndUntoldBalls(match.Opponent);
            match.CardBook.EndUntold();
        }
        if (_matchSeconds > LongestWaitForBalls + LongestWaitForCards) match.CardBook.GiveUpWaiting();

        if (own.HasEndedThrowing && other is { HasEndedThrowing: true, numBallsInTheAir: <= 0 })
            return match.CardBook.AreAllCardsResolved();
        if (!opponent.ReportsOwnResults && other.numBallsInTheAir <= 0) other.HasEndedThrowing = true;
        // What its cards have collected belongs to the round too.
        if (!own.HasEndedThrowing && own.numBallsInTheAir <= 0 && match.CardBook.AreOwnCardsSettled())
        {
            own.HasEndedThrowing = true;
            opponent.OtherSideDidEndThrowing();
        }
        return false;
    }

    /// <summary>Ends what still flies. What a game elsewhere has told of it counts.</summary>
    public static void GiveUpBalls(MatchSide side)
    {
        ForEachOpen(side, static ball => ball.GiveUp());
        // Balls that are gone without a word don't count either.
        side.State.numBallsInTheAir = 0;
    }

    static void EndUntoldBalls(MatchSide side) => ForEachOpen(side, static ball =>
    {
        if (!ball.IsToldOf) ball.EndUntold();
    });

    /// <summary>Goes through the thrown balls whose outcome is open. They leave their list when they end.</summary>
    static void ForEachOpen(MatchSide side, Action<RGBall> end)
    {
        var balls = side.Court.balls;
        for (var i = balls.Count - 1; i >= 0; i--)
            if (i < balls.Count && balls[i] is { isThrown: true, didSendBallConcludeMessage: false } ball)
                end(ball);
    }
}
