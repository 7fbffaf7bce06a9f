namespace Rimvale.Game;

/// <summary>The screen on which the player waits for an opponent, as <see cref="MatchMakingManager"/> uses it.</summary>
public interface IVersusScreen
{
    /// <summary>The search is over, and the player can no longer cancel it. Shows the opponent.</summary>
    /// <param name="shown">To be called when they can be seen. The match begins two seconds later.</param>
    void ShowOpponent(MatchOpponent opponent, Action shown);
}
