namespace Rimvale.Rules;

/// <summary>Answers a request that gives the player something.</summary>
/// <param name="rewardDetails">What they got, as JSON; empty when they had it already, came too late, or there was nothing for them.</param>
public sealed record Granted(string rewardDetails) : UpdateResult;
