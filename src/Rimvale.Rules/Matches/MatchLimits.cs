namespace Rimvale.Rules;

/// <summary>
/// The limits that no real match exceeds, however well it goes. They are there to find made-up results, so honest players must never come
/// close to them. <c>bench … wins</c> measures how close the best simulated player comes. Run it when cards or balls get faster.
/// </summary>
public static class MatchLimits
{
    /// <summary>
    /// The minimum average time for a win, in seconds, from the beginning of a match to the beginning of the next one. The best simulated
    /// player needs 22 s: 12.1 s for the match, with the cards that save most time and against opponents without cards, and 9.7 s to skip
    /// the results, search, versus screen and countdown. Only a player who never makes a mistake could beat the limit, with 17 s. Nobody
    /// can do that. Matches without an opponent take longer.
    /// </summary>
    public const int AverageWin = 18;

    /// <summary>The maximum number of wins that a player can report at once, for example after an evening without a connection.</summary>
    public const int LateWins = 50;

    /// <summary>
    /// The number of wins that a new player can report at once. One more is possible each time that <see cref="AverageWin"/> has passed.
    /// </summary>
    public const int FirstWins = 5;

    /// <summary>
    /// The minimum time for each ball, in seconds, in matches without an opponent where the next ball only appears after the last throw has
    /// ended. The best simulated player needs at least 2.3 s, and a player who never makes a mistake 1.8 s.
    /// </summary>
    const float ShortestBall = 1.8f;

    /// <summary>
    /// The minimum time in which a tug of war can be won, in seconds. The best simulated player needs at least 9.4 s, and a player who
    /// never makes a mistake 5.2 s.
    /// </summary>
    const int ShortestTugOfWar = 5;

    /// <summary>The lead that ends a tug of war, in points. When the time is up, any lead wins.</summary>
    const int TugOfWarLead = 20;

    /// <summary>
    /// A match lasts at least the court's playing time divided by this number, unless a lead ends it early. A match can be shorter than the
    /// playing time, because both players can have cards that steal up to 11 s at a time.
    /// </summary>
    const int ShortestPart = 3;

    /// <summary>
    /// The maximum number of points that a hit can add to the winner's lead. This is generous: in practice, the lead that ends a tug of war
    /// takes at least six hits.
    /// </summary>
    const int LeadAHit = 10;

    /// <summary>
    /// The maximum number of points by which a card can increase the lead without a hit. The card "Wrong Hoop" lasts up to 7 s, and takes
    /// up to 2 points from the opponent for each ball that lands in its hoop.
    /// </summary>
    const int LeadACard = 10;

    /// <summary>
    /// The maximum time that extra rounds after a tie can add, in seconds. This is enough for ten rounds. A player who takes longer has
    /// paused the game.
    /// </summary>
    const int LongestTie = 150;

    /// <summary>
    /// The maximum number of balls per second. A card can make the next ball appear after 0.1 s, and nobody can aim and release it in less
    /// than 0.23 s.
    /// </summary>
    const int BallsASecond = 3;

    /// <summary>
    /// The maximum number of points for each ball that can be thrown. A clean shot from the far zone brings 4. Cards add 1 each for a clean
    /// shot, a burning ball, a rainbow and the front row, and double it all, which makes 16. The rest is a margin. The card "Avalanche" can
    /// bring even more for a few seconds, but nobody throws nearly as many balls as possible in the rest of the match.
    /// </summary>
    const int PointsABall = 24;

    /// <summary>The number of cards in a hand. All of them may be ready when the match begins.</summary>
    const int Hand = 3;

    /// <summary>
    /// Returns the maximum number of balls that a player can throw in this time, with all cards that make them appear sooner.
    /// </summary>
    public static long GetMostBalls(long seconds) => BallsASecond * (seconds + 1);

    /// <summary>
    /// Returns the maximum number of balls that a player can throw in a match. Time beyond the longest possible match was a pause, and
    /// doesn't count.
    /// </summary>
    public static long GetMostBalls(long seconds, int courtSeconds) => GetMostBalls(Math.Clamp(seconds, 0, courtSeconds + LongestTie));

    /// <summary>
    /// Returns the maximum number of balls that a player without an opponent can throw in this time. The time may have been rounded down
    /// by up to a second.
    /// </summary>
    public static long GetMostBalls(long seconds, SinglePlayerRulesModel rules) =>
        rules.mode == 0 ? (long)((seconds + 1) / ShortestBall) : GetMostBalls(seconds);

    /// <summary>Whether a match can be won in this time if the opponent doesn't leave.</summary>
    public static bool MayBeWon(long seconds, int courtSeconds, bool isTugOfWar) =>
        seconds >= (isTugOfWar ? ShortestTugOfWar : courtSeconds / ShortestPart);

    /// <summary>Whether a match can have ended with this result.</summary>
    /// <param name="seconds">The time from the beginning of the match to its end. Both times were rounded down to whole seconds.</param>
    /// <param name="courtSeconds">The court's playing time.</param>
    /// <param name="isTugOfWar">Whether a lead can end the match early.</param>
    /// <param name="hasOpponentLeft">Whether the match ended because the opponent left, which can happen at any time.</param>
    public static bool IsPlausible(GameResultRequest result, long seconds, int courtSeconds, bool isTugOfWar, bool hasOpponentLeft = false)
    {
        if (!hasOpponentLeft && result.match_result == GameResultRequest.Won && !MayBeWon(seconds, courtSeconds, isTugOfWar)) return false;
        var balls = GetMostBalls(seconds, courtSeconds);
        return (long)result.pt1_total_goals + result.pt2_total_goals + result.pt3_total_goals <= balls
            && result.total_booster_cards_used <= balls + Hand
            && result.total_game_points <= balls * PointsABall;
    }

    /// <summary>
    /// Whether the winner's points, hits and cards are enough for a win. If the match was too short for the playing time to be up, they
    /// must be enough for the lead that ends a tug of war.
    /// </summary>
    public static bool HasLead(GameResultRequest result, long seconds, int courtSeconds)
    {
        var hits = (long)result.pt1_success_goals + result.pt2_success_goals + result.pt3_success_goals;
        var lead = Math.Min(result.total_game_points, LeadAHit * hits) + (long)LeadACard * result.total_booster_cards_used;
        return lead >= (seconds < courtSeconds / ShortestPart ? TugOfWarLead : 1);
    }
}
