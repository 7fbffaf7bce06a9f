namespace Rimvale.Rules;

/// <summary>
/// What no match can bring, however well it goes. The limits are far from what anybody plays: they are there for results that were made up,
/// and who wins honestly must never come near.
/// </summary>
public static class MatchLimits
{
    /// <summary>Where one ball comes after the other, none comes, flies and lands in less, in seconds.</summary>
    public const float ShortestBall = 0.8f;

    /// <summary>
    /// Seconds to a lead of 20, with which a tug of war is over: five clean shots from the far zone bring 4 points each. A ball comes 0.8 s after
    /// the last one at the earliest, and the last flight takes most of a second. Cards help only after the first points.
    /// </summary>
    const int ShortestTugOfWar = 4;

    /// <summary>Elsewhere the clock decides. Both sides' time thieves may steal up to 11 s of it at a time, but not more than this part is left.</summary>
    const int ShortestPart = 3;

    /// <summary>Seconds that rounds after a tie may add: ten of them. Whoever stays longer has paused.</summary>
    const int LongestTie = 150;

    /// <summary>With a rapid fire a ball may come after 0.1 s. Nobody presses, pulls and lets go in less than the rest.</summary>
    const int BallsASecond = 3;

    /// <summary>
    /// A clean shot from the far zone brings 4. Cards add 3 for clean shots, 2 for a burning ball, 2 for a rainbow and 1 in the front row, and
    /// double it all. What an avalanche multiplies for a few seconds is far less than what is never thrown in all others.
    /// </summary>
    const int PointsABall = 24;

    /// <summary>The cards in a hand, which may all be ready when play begins.</summary>
    const int Hand = 3;

    /// <summary>How many balls one can throw in this time, with all cards that bring them sooner.</summary>
    public static long GetMostBalls(long seconds) => BallsASecond * (seconds + 1);

    /// <summary>How many balls one can throw in a match. Who was away longer has paused.</summary>
    public static long GetMostBalls(long seconds, int courtSeconds) => GetMostBalls(Math.Clamp(seconds, 0, courtSeconds + LongestTie));

    /// <summary>Whether a match can be won in this time, against somebody who stays.</summary>
    public static bool MayBeWon(long seconds, int courtSeconds, bool isTugOfWar) => seconds >= (isTugOfWar ? ShortestTugOfWar : courtSeconds / ShortestPart);

    /// <summary>Whether a match can have ended like this.</summary>
    /// <param name="seconds">From its beginning to its end. Both were cut to whole seconds.</param>
    /// <param name="courtSeconds">The court's playing time.</param>
    /// <param name="isTugOfWar">Whether a lead can end it early.</param>
    /// <param name="hasOpponentLeft">Whether it ended by that, which may be at any moment.</param>
    public static bool Allow(GameResultRequest result, long seconds, int courtSeconds, bool isTugOfWar, bool hasOpponentLeft = false)
    {
        if (!hasOpponentLeft && result.match_result == GameResultRequest.Won && !MayBeWon(seconds, courtSeconds, isTugOfWar)) return false;
        var balls = GetMostBalls(seconds, courtSeconds);
        return (long)result.pt1_total_goals + result.pt2_total_goals + result.pt3_total_goals <= balls
            && result.total_booster_cards_used <= balls + Hand
            && result.total_game_points <= balls * PointsABall;
    }
}
