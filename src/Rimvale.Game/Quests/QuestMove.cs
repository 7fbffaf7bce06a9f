namespace Rimvale.Game;

/// <summary>A quest that has progressed.</summary>
/// <param name="Before">The quest's progress before the change.</param>
public sealed record QuestMove(UserQuests Quest, long Before);
