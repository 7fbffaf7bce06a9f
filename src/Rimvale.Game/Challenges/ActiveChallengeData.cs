namespace Rimvale.Game;

/// <summary>One run of a challenge that the player can take part in.</summary>
public sealed class ActiveChallengeData(ChallengeMainConfigInfo mainConfigInfo, ActiveEventInfo timersInfo,
    ChallengeSessionInfo sessionInfo, SinglePlayerRulesModel? rulesModel = null)
{
    public ChallengeMainConfigInfo mainConfigInfo { get; } = mainConfigInfo;

    public ActiveEventInfo timersInfo { get; } = timersInfo;

    public ChallengeSessionInfo sessionInfo { get; } = sessionInfo;

    public SinglePlayerRulesModel rulesModel { get; } = rulesModel ?? new();

    /// <summary>The scenery of its court.</summary>
    public string Scenery { get; init; } = "";

    /// <summary>Whether a prize can be taken.</summary>
    public bool CanShowChallengeItem => sessionInfo.CanClaimAny(rulesModel);

    /// <summary>Whether the player has all prizes, so that further matches bring nothing.</summary>
    public bool IsAllTaken => sessionInfo.HasClaimedAll(rulesModel);

    /// <summary>What it waits for, and the seconds until then. They are -1 for a run without an end, and -2 when all is over.</summary>
    /// <param name="now">The server's time in seconds.</param>
    public (QUEST_TIME TimerType, long Time) GetTime(long now) => timersInfo switch
    {
        { end_time: <= 0 } => (QUEST_TIME.END_TIME, -1),
        { start_time: var start } when now < start => (QUEST_TIME.START_TIME, start - now),
        { end_time: var end } when now < end => (QUEST_TIME.END_TIME, end - now),
        { end_time: var end } when now < end + ChallengeRuns.Grace => (QUEST_TIME.GRACE_TIME, end + ChallengeRuns.Grace - now),
        _ => (QUEST_TIME.END_TIME, -2),
    };

    /// <summary>Whether its matches can be played.</summary>
    public bool IsOn(long now) => GetTime(now) is (QUEST_TIME.END_TIME, not -2);

    /// <summary>The free matches in which there is still something to win.</summary>
    public int CountFreeTickets(long now) =>
        IsAllTaken || GetTime(now) is (QUEST_TIME.GRACE_TIME, _) or (_, -2) ? 0 : sessionInfo.FreeMatches;

    /// <summary>Whether nothing is left to do in it: after its end one can only spend points.</summary>
    public bool IsOver(long now) =>
        GetTime(now) is var (type, left) && (left == -2 || type == QUEST_TIME.GRACE_TIME && !CanShowChallengeItem);
}
