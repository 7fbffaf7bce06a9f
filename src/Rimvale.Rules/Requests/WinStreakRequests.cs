namespace Rimvale.Rules;

/// <summary>Keeps the wins of a streak whose last match was lost, or lets them go.</summary>
/// <param name="gems">The price that the player agreed to.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.REVIVE_WINSTREAK, "onRevive")]
public sealed record ReviveStreakRequest(bool is_revive, int gems) : UpdateRequest<StreakRevived>;

/// <param name="cost">The gems that it took.</param>
public sealed record StreakRevived(int cost) : UpdateResult;
