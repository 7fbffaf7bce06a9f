namespace Rimvale.Bench;

/// <summary>How somebody plays.</summary>
/// <param name="Wins">The share of the matches that they win.</param>
/// <param name="Matches">How many they play in a day.</param>
/// <param name="SeesVideos">Whether they watch a film for what it gives.</param>
sealed record Habits(double Wins, int Matches, bool SeesVideos)
{
    /// <summary>The hours of the day at which they sit down to play, a few matches at a time.</summary>
    public double[] Hours => Matches switch
    {
        <= 3 => [19],
        <= 8 => [8, 13, 20],
        _ => [7.5, 12.5, 17, 21],
    };
}
