namespace Rimvale.Game;

/// <summary>Whom the player is about to play against.</summary>
/// <param name="picture">Their face.</param>
/// <param name="ball">The ball that they play with.</param>
/// <param name="cards">The cards that they bring.</param>
public sealed record MatchOpponent(string name, long trophies, Picture picture, string ball, IReadOnlyList<MultiplayerCardData> cards);

/// <summary>The screen on which the player waits for an opponent, as <see cref="MatchMakingManager"/> uses it.</summary>
public interface IVersusScreen
{
    /// <summary>The search is over, and the player can no longer cancel it. Shows the opponent.</summary>
    /// <param name="shown">To be called when they can be seen. The match begins two seconds later.</param>
    void ShowOpponent(MatchOpponent opponent, Action shown);
}
