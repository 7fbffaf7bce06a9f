namespace Rimvale.Game;

/// <summary>The screen on which the player waits for an opponent, as <see cref="MatchMakingManager"/> uses it.</summary>
public interface IVersusScreen
{
    /// <summary>Shows the opponent. The search is over, and the player can no longer cancel it.</summary>
    /// <param name="shown">Must be called as soon as the opponent is visible. The match begins about two seconds later.</param>
    void ShowOpponent(MatchOpponent opponent, Action shown);
}
