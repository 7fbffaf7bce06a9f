namespace Rimvale.Game;

/// <summary>The opponent in the match that is about to start.</summary>
/// <param name="Picture">The opponent's profile picture.</param>
/// <param name="Ball">The id of the opponent's ball.</param>
/// <param name="Cards">The cards that the opponent plays with.</param>
/// <param name="Color">The colour of the disc behind the profile picture, or null if there is no disc.</param>
/// <param name="IsMarked">Whether an icon shows the player that the opponent is a bot.</param>
public sealed record MatchOpponent(
    string Name, long Trophies, Picture Picture, string Ball, IReadOnlyList<MultiplayerCardData> Cards,
    Color? Color = null, bool IsMarked = false);
