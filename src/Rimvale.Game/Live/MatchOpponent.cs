namespace Rimvale.Game;

/// <summary>Whom the player is about to play against.</summary>
/// <param name="picture">Their face.</param>
/// <param name="ball">The ball that they play with.</param>
/// <param name="cards">The cards that they bring.</param>
/// <param name="color">What is behind the face, if it has nothing of its own.</param>
/// <param name="isMarked">Whether the player shall see that they are simulated.</param>
public sealed record MatchOpponent(
    string name, long trophies, Picture picture, string ball, IReadOnlyList<MultiplayerCardData> cards, Color? color = null, bool isMarked = false);
