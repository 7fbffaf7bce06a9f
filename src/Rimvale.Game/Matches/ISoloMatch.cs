namespace Rimvale.Game;

/// <summary>A feature that starts matches which the player plays alone, such as challenges, and is notified of how they go.</summary>
public interface ISoloMatch
{
    /// <summary>Called after each throw that counts as a hit.</summary>
    /// <param name="steps">How many parts of the match the player has completed.</param>
    /// <param name="points">All points so far.</param>
    void MovedOn(int steps, int points);

    /// <param name="hasWon">Whether the player has completed all parts of the match.</param>
    void Ended(bool hasWon, int steps, int points);

    /// <summary>Shows the results on top of the court.</summary>
    void ShowResults();
}
