namespace Rimvale.Rules;

/// <summary>The time in which a ball is on sale, or in which a season's ball is there.</summary>
/// <param name="TimeType">What the seconds lead to: its start or its end.</param>
/// <param name="Seconds">-1 when it has no end, and -2 when it is over.</param>
public readonly record struct BallOffer(QUEST_TIME TimeType, long Seconds)
{
    public const long Endless = -1;
    public const long Over = -2;

    public bool IsRunning => TimeType == QUEST_TIME.END_TIME && Seconds >= 0;

    /// <summary>The ball's offer; none for a ball that is always to be had at its price.</summary>
    /// <param name="ball">The ball.</param>
    /// <param name="now">The server's time in seconds.</param>
    public static BallOffer? Of(BallModel ball, long now) => ball switch
    {
        { isitemonsale: false, iseventball: false } => null,
        { endTime: < 1 } => new(QUEST_TIME.END_TIME, Endless),
        { startTime: var start } when now < start => new(QUEST_TIME.START_TIME, start - now),
        { endTime: var end } when now <= end => new(QUEST_TIME.END_TIME, end - now),
        _ => new(QUEST_TIME.END_TIME, Over),
    };

    /// <summary>Whether a ball's sale or season runs, in which its copies cost less.</summary>
    public static bool IsOnSale(BallModel ball, long now) => Of(ball, now) is { IsRunning: true };

    /// <summary>Whether a ball is out of its season.</summary>
    public static bool IsOutOfSeason(BallModel ball, long now) => ball.iseventball && Of(ball, now) is { IsRunning: false };
}
