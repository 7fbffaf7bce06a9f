namespace Rimvale.Game;

/// <summary>The screen on which the player waits for an opponent, as <see cref="MatchMakingManager"/> uses it.</summary>
public interface IVersusScreen
{
    /// <summary>Shows the opponent. The search is over, and the player can no longer cancel it.</summary>
    /// <param name="shown">Call this as soon as the opponent is visible. The match's scene is loaded shortly after that.</param>
    void ShowOpponent(MatchOpponent opponent, Action shown);
}
