namespace Rimvale.Bench;

/// <summary>How somebody plays.</summary>
/// <param name="Wins">The share of the matches that they win.</param>
/// <param name="Matches">How many they play in a day.</param>
/// <param name="SeesVideos">Whether they watch a film for a match, a ticket or a box that opens sooner.</param>
/// <param name="SeesFilmsForGems">Whether they watch the rest of the day's films, too, which bring gems.</param>
sealed record Habits(double Wins, int Matches, bool SeesVideos, bool SeesFilmsForGems = false)
{
    /// <summary>The hours of the day at which they sit down to play, a few matches at a time.</summary>
    public double[] Hours => Matches switch
    {
        <= 3 => [19],
        <= 10 => [8, 13, 20],
        _ => [7.5, 12.5, 17, 21],
    };
}
