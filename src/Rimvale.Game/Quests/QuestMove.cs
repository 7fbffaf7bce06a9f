namespace Rimvale.Game;

/// <summary>A quest that went on.</summary>
/// <param name="Before">How far it was before.</param>
public sealed record QuestMove(UserQuests Quest, long Before);
