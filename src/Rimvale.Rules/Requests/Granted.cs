namespace Rimvale.Rules;

/// <summary>The response to a request that gives the player something.</summary>
/// <param name="rewardDetails">The rewards, as JSON. Empty if the player already had them, came too late, or if there were none.</param>
public sealed record Granted(string rewardDetails) : UpdateResult;
