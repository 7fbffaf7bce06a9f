namespace Rimvale.Rules;

/// <summary>The period in which a ball is on sale, or in which a seasonal ball is available.</summary>
/// <param name="TimeType">Whether <c>Seconds</c> counts down to the start or to the end of the period.</param>
/// <param name="Seconds">
/// The seconds until that start or end. -1 if no period is configured for the ball, and -2 if the period has ended.
/// </param>
public readonly record struct BallOffer(QUEST_TIME TimeType, long Seconds)
{
    public const long Endless = -1;
    public const long Over = -2;

    public bool IsRunning => TimeType == QUEST_TIME.END_TIME && Seconds >= 0;

    /// <summary>Returns the offer of a ball, or null if the ball is always available at the same price.</summary>
    /// <param name="now">The server's time in seconds.</param>
    public static BallOffer? Of(BallModel ball, long now) => ball switch
    {
        { isitemonsale: false, iseventball: false } => null,
        { endTime: < 1 } => new(QUEST_TIME.END_TIME, Endless),
        { startTime: var start } when now < start => new(QUEST_TIME.START_TIME, start - now),
        { endTime: var end } when now <= end => new(QUEST_TIME.END_TIME, end - now),
        _ => new(QUEST_TIME.END_TIME, Over),
    };

    /// <summary>Whether a ball's sale or season is running. Its copies cost less then.</summary>
    public static bool IsOnSale(BallModel ball, long now) => Of(ball, now) is { IsRunning: true };

    /// <summary>Whether a ball is seasonal and its season isn't running.</summary>
    public static bool IsOutOfSeason(BallModel ball, long now) => ball.iseventball && Of(ball, now) is { IsRunning: false };
}
