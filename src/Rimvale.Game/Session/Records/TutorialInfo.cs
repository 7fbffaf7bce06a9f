namespace Rimvale.Game;

/// <summary>What the game knows of the player's lessons.</summary>
public sealed record TutorialInfo : TutorialProgress;
