namespace Rimvale.Game;

/// <summary>Whoever lets the player into a match that they play alone, and hears how it goes.</summary>
public interface ISoloMatch
{
    /// <summary>A throw went in.</summary>
    /// <param name="steps">The parts that are done.</param>
    /// <param name="points">All points so far.</param>
    void MovedOn(int steps, int points);

    /// <param name="hasWon">Whether all parts are done.</param>
    void Ended(bool hasWon, int steps, int points);

    /// <summary>Shows what came of it, over the court.</summary>
    void ShowResults();
}
