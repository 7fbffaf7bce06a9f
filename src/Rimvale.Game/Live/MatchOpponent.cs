namespace Rimvale.Game;

/// <summary>Whom the player is about to play against.</summary>
/// <param name="Picture">Their face.</param>
/// <param name="Ball">The ball that they play with.</param>
/// <param name="Cards">The cards that they bring.</param>
/// <param name="Color">What is behind the face, if it has nothing of its own.</param>
/// <param name="IsMarked">Whether the player shall see that they are simulated.</param>
public sealed record MatchOpponent(
    string Name, long Trophies, Picture Picture, string Ball, IReadOnlyList<MultiplayerCardData> Cards,
    Color? Color = null, bool IsMarked = false);
