namespace Rimvale.Rules;

/// <summary>The response to a request that gives the player something.</summary>
/// <param name="rewardDetails">
/// The rewards, as JSON. Empty if there are none, if the player already has them, or if the request came too late.
/// </param>
public sealed record Granted(string rewardDetails) : UpdateResult;
