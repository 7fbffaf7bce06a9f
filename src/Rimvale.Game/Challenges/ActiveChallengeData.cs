namespace Rimvale.Game;

/// <summary>One run of a challenge that the player can take part in.</summary>
public sealed class ActiveChallengeData(ChallengeMainConfigInfo mainConfigInfo, ActiveEventInfo timersInfo,
    ChallengeSessionInfo sessionInfo, SinglePlayerRulesModel? rulesModel = null)
{
    public ChallengeMainConfigInfo mainConfigInfo { get; } = mainConfigInfo;

    public ActiveEventInfo timersInfo { get; private set; } = timersInfo;

    public ChallengeSessionInfo sessionInfo { get; private set; } = sessionInfo;

    public SinglePlayerRulesModel rulesModel { get; } = rulesModel ?? new();

    /// <summary>The name of the court's scenery.</summary>
    public string Scenery { get; init; } = "";

    /// <summary>Replaces what the server has sent again. Open screens keep this object.</summary>
    internal void Update(ActiveEventInfo timers, ChallengeSessionInfo record) => (timersInfo, sessionInfo) = (timers, record);

    /// <summary>Whether the player has enough points for a prize that they haven't claimed yet.</summary>
    public bool CanShowChallengeItem => sessionInfo.CanClaimAny(rulesModel);

    /// <summary>Whether the player has all prizes, so that further matches bring nothing.</summary>
    public bool IsAllTaken => sessionInfo.HasClaimedAll(rulesModel);

    /// <summary>
    /// Returns the next change of the challenge (its start, its end, or the end of the time to spend points), and the seconds until then.
    /// The seconds are -1 if the challenge has no end, and -2 if all three are in the past.
    /// </summary>
    /// <param name="now">The server's time in seconds.</param>
    public (QUEST_TIME TimerType, long Time) GetTime(long now) => timersInfo switch
    {
        { end_time: <= 0 } => (QUEST_TIME.END_TIME, -1),
        { start_time: var start } when now < start => (QUEST_TIME.START_TIME, start - now),
        { end_time: var end } when now < end => (QUEST_TIME.END_TIME, end - now),
        { end_time: var end } when now < end + ChallengeRuns.Grace => (QUEST_TIME.GRACE_TIME, end + ChallengeRuns.Grace - now),
        _ => (QUEST_TIME.END_TIME, -2),
    };

    /// <summary>Whether matches of the challenge can be played now.</summary>
    public bool IsOn(long now) => GetTime(now) is (QUEST_TIME.END_TIME, not -2);

    /// <summary>
    /// Returns the number of free matches. Returns 0 once the player has all prizes or the challenge has ended, because free matches are
    /// useless then.
    /// </summary>
    public int CountFreeTickets(long now) =>
        IsAllTaken || GetTime(now) is (QUEST_TIME.GRACE_TIME, _) or (_, -2) ? 0 : sessionInfo.FreeMatches;

    /// <summary>
    /// Whether the player can do nothing more in the challenge. For a while after its end, they can't play matches, but can still spend
    /// points on prizes.
    /// </summary>
    public bool IsOver(long now) =>
        GetTime(now) is var (type, left) && (left == -2 || type == QUEST_TIME.GRACE_TIME && !CanShowChallengeItem);
}
