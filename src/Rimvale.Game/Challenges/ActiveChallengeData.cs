namespace Rimvale.Game;

/// <summary>One run of a challenge that the player can take part in.</summary>
public sealed class ActiveChallengeData(ChallengeMainConfigInfo mainConfigInfo, ActiveEventInfo timersInfo, ChallengeSessionInfo sessionInfo)
{
    /// <summary>How long points can be spent after the end, in seconds.</summary>
    const long Grace = 172_800;

    public ChallengeMainConfigInfo mainConfigInfo { get; } = mainConfigInfo;

    public ActiveEventInfo timersInfo { get; } = timersInfo;

    public ChallengeSessionInfo sessionInfo { get; } = sessionInfo;

    /// <summary>Whether nothing is left to do in it.</summary>
    public bool ChallengeExpired { get; set; }

    /// <summary>What it waits for, and the seconds until then. They are -1 for a run without an end, and -2 when all is over.</summary>
    /// <param name="now">The server's time in seconds.</param>
    public (QUEST_TIME TimerType, long Time) GetTime(long now) => timersInfo switch
    {
        { end_time: <= 0 } => (QUEST_TIME.END_TIME, -1),
        { start_time: var start } when now < start => (QUEST_TIME.START_TIME, start - now),
        { end_time: var end } when now < end => (QUEST_TIME.END_TIME, end - now),
        { end_time: var end } when now < end + Grace => (QUEST_TIME.GRACE_TIME, end + Grace - now),
        _ => (QUEST_TIME.END_TIME, -2),
    };
}
