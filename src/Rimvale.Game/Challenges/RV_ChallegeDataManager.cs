namespace Rimvale.Game;

/// <summary>The challenges that a player plays alone.</summary>
public sealed class RV_ChallegeDataManager(List<ChallengeMainConfigInfo> challenges)
{
    public List<ChallengeMainConfigInfo> challengeMainConfigInfoList { get; } = challenges;

    /// <summary>Those that the player can take part in now. Runs of the same event stand behind one another.</summary>
    public List<ActiveChallengeData> activeChallenges { get; } = [];
}
