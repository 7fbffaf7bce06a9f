namespace Rimvale.Rules;

/// <summary>
/// What no match can bring, however well it goes. The limits are far from what anybody plays: they are there for results that were made up,
/// and who wins honestly must never come near. <c>bench … wins</c> measures how near the best hand comes. Run it when cards or balls get quicker.
/// </summary>
public static class MatchLimits
{
    /// <summary>
    /// The seconds that a win takes on average, with the way to the next match. The best hand needs 12.1 for the match, with the cards that hurry most and
    /// against opponents without any. Results, search, versus screen and countdown take 9.7 more, however quickly they are tapped away: 22 together. A
    /// hand that never slips, which nobody has, would need 17. Matches that one plays alone take longer.
    /// </summary>
    public const int AverageWin = 18;

    /// <summary>So many wins may be told of at once, after an evening without a connection.</summary>
    public const int LateWins = 50;

    /// <summary>So many may be won sooner by who has just come, and has no time left over yet.</summary>
    public const int FirstWins = 5;

    /// <summary>The seconds that a ball takes alone, where each waits for the one before. The best hand needs 2.3 at least, and one that never slips 1.8.</summary>
    const float ShortestBall = 1.8f;

    /// <summary>Seconds to the lead with which a tug of war is over. The best hand needs 9.4 at least, and one that never slips 5.2.</summary>
    const int ShortestTugOfWar = 5;

    /// <summary>The lead with which a tug of war is over. On the clock any lead wins.</summary>
    const int TugOfWarLead = 20;

    /// <summary>Elsewhere the clock decides. Both sides' time thieves may steal up to 11 s of it at a time, but not more than this part is left.</summary>
    const int ShortestPart = 3;

    /// <summary>What each hit brings at most of the lead that ends a match early. Nobody gets there with fewer than six.</summary>
    const int LeadAHit = 10;

    /// <summary>What a card brings of a lead without a hit: it may take points from the opponent, up to 2 for each of their balls in 7 s.</summary>
    const int LeadACard = 10;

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

    /// <summary>How many balls one can throw in this time in a match alone. A second may have been cut off.</summary>
    public static long GetMostBalls(long seconds, SinglePlayerRulesModel rules) =>
        rules.mode == 0 ? (long)((seconds + 1) / ShortestBall) : GetMostBalls(seconds);

    /// <summary>Whether a match can be won in this time, against somebody who stays.</summary>
    public static bool MayBeWon(long seconds, int courtSeconds, bool isTugOfWar) =>
        seconds >= (isTugOfWar ? ShortestTugOfWar : courtSeconds / ShortestPart);

    /// <summary>Whether a match can have ended like this.</summary>
    /// <param name="seconds">From its beginning to its end. Both were cut to whole seconds.</param>
    /// <param name="courtSeconds">The court's playing time.</param>
    /// <param name="isTugOfWar">Whether a lead can end it early.</param>
    /// <param name="hasOpponentLeft">Whether it ended by that, which may be at any moment.</param>
    public static bool IsPlausible(GameResultRequest result, long seconds, int courtSeconds, bool isTugOfWar, bool hasOpponentLeft = false)
    {
        if (!hasOpponentLeft && result.match_result == GameResultRequest.Won && !MayBeWon(seconds, courtSeconds, isTugOfWar)) return false;
        var balls = GetMostBalls(seconds, courtSeconds);
        return (long)result.pt1_total_goals + result.pt2_total_goals + result.pt3_total_goals <= balls
            && result.total_booster_cards_used <= balls + Hand
            && result.total_game_points <= balls * PointsABall;
    }

    /// <summary>Whether somebody who has won has the points and the hits for it. Before the clock can be down, that is a whole rope.</summary>
    public static bool HasLead(GameResultRequest result, long seconds, int courtSeconds)
    {
        var hits = (long)result.pt1_success_goals + result.pt2_success_goals + result.pt3_success_goals;
        var lead = Math.Min(result.total_game_points, LeadAHit * hits) + (long)LeadACard * result.total_booster_cards_used;
        return lead >= (seconds < courtSeconds / ShortestPart ? TugOfWarLead : 1);
    }
}
