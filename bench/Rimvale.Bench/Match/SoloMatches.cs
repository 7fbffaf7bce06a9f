/*
 * Sets up matches against time or a challenge's own rules, and hands them over already begun.
 * BeginEvent and BeginChallenge fill the start parameters from the shipped configuration, and both
 * pass them to Begin, which wraps them in an Adapter and adds a simulated player. The caller runs
 * the match to its end and disposes it.
 */
namespace Rimvale.Bench;

/// <summary>
/// Matches of events and challenges that run without a window, with the same rules as in the game. The player has the standard ball, unless
/// the challenge has its own.
/// </summary>
static class SoloMatches
{
    static RG_VDDataHolder Configuration => ShippedCards.Configuration;

    /// <summary>The events that are played alone, against time.</summary>
    public static IEnumerable<RGStreak> Events => Configuration.streakEventsInfo.Where(static streak => !streak.IsAgainstOthers);

    public static SimulatedMatch BeginEvent(RGStreak streak, int seed, Skill skill)
    {
        var parameters = new GameStartParameters(new OrderSource()).InitForSpecialEvent(streak.gameType);
        (parameters.streak, parameters.singlePlayerRules) = (streak, streak.MakeRules());
        parameters.courtModel = Configuration.GetCourtModelWithID(streak.courtId ?? "");
        return Begin(parameters, seed, skill);
    }

    public static SimulatedMatch BeginChallenge(ChallengeMainConfigInfo challenge, int seed, Skill skill)
    {
        // The challenge must have rules in the configuration, since the ! checks nothing at run
        // time.
        var parameters = new GameStartParameters(new OrderSource()).InitForSinglePlayer(ChallengeRuns.FindRules(Configuration, challenge)!);
        parameters.challengeMainConfigInfo = challenge;
        return Begin(parameters, seed, skill);
    }

    static SimulatedMatch Begin(GameStartParameters parameters, int seed, Skill skill)
    {
        var match = new SimulatedMatch(seed, connect: (_, _) => new Adapter(parameters));
        // The player needs the match's driver, so it can only be made after the match, but it must
        // be there before the match begins.
        match.SimulatedPlayer = new(match.Driver, skill, new(seed));
        match.Begin();
        return match;
    }

    sealed class OrderSource : IMatchParametersSource
    {
        /// <summary>
        /// The class name is needed: the property hides the outer one, and would otherwise call
        /// itself without end.
        /// </summary>
        public RG_VDDataHolder Configuration => SoloMatches.Configuration;

        public string SelectedBallId => "";

        public IReadOnlyList<Color> ProfileColors => [];

        /// <summary>
        /// Level 1 whatever the ball, so that upgrades don't influence the results.
        /// </summary>
        public int GetBallUpgradedLevelNumberWithId(string ballId) => 1;
    }

    sealed class Adapter(GameStartParameters parameters) : DummyMetaGameAdapter(parameters, static () => Configuration)
    {
        public override RGMasterValues GetMasterValues() => Configuration.RGMasterValues;

        public override AimConfig GetAimConfig() => Configuration.aimConfig ?? new();

        public override SpawnBoxesModel? GetSpawnBoxesModel(string? spawnWeightsId) =>
            Configuration.GetSpawnBoxesModelWithId(spawnWeightsId ?? "");
    }
}
