namespace Rimvale.Bench;

/// <summary>The habits of a simulated player.</summary>
/// <param name="Wins">The share of matches that the player wins.</param>
/// <param name="Matches">The number of matches per day.</param>
/// <param name="SeesVideos">Whether the player watches rewarded videos for a match, a challenge ticket, or a box that opens sooner.</param>
/// <param name="SeesFilmsForGems">Whether the player also watches the rest of the day's videos, for gems.</param>
sealed record Habits(double Wins, int Matches, bool SeesVideos, bool SeesFilmsForGems = false)
{
    /// <summary>The hours of the day at which the player starts to play. The day's matches are spread over them.</summary>
    public double[] Hours => Matches switch
    {
        <= 3 => [19],
        <= 10 => [8, 13, 20],
        _ => [7.5, 12.5, 17, 21],
    };
}
