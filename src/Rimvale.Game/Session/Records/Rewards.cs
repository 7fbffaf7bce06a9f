namespace Rimvale.Game;

/// <summary>Copies of a card that the player is given.</summary>
public sealed record CardsRewardsList(string ID, int Count);

/// <summary>Copies of a ball that the player is given or, if the count is negative, gives away.</summary>
public sealed record BallsRewardsList(string ID, int Count);
