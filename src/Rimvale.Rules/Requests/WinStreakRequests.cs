namespace Rimvale.Rules;

/// <summary>A request to revive a lost win streak, or to give it up.</summary>
/// <param name="gems">The price that the player agreed to.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.REVIVE_WINSTREAK, "onRevive")]
public sealed record ReviveStreakRequest(bool is_revive, int gems) : UpdateRequest<StreakRevived>;

/// <param name="cost">The price that was paid, in gems.</param>
public sealed record StreakRevived(int cost) : UpdateResult;
