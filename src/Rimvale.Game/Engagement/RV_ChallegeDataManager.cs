namespace Rimvale.Game;

/// <summary>The challenges that a player plays alone.</summary>
public sealed class RV_ChallegeDataManager(List<ChallengeMainConfigInfo> challenges)
{
    public List<ChallengeMainConfigInfo> challengeMainConfigInfoList { get; } = challenges;
}
