namespace Rimvale.Match;

/// <summary>How a shot went, as a spectator would describe it.</summary>
public enum ShotKind
{
    /// <summary>The ball went in and touched nothing but the net.</summary>
    Clean,
    Basket,

    /// <summary>The ball touched the rim and missed.</summary>
    RimOut,

    /// <summary>The ball touched the backboard, but not the rim, and missed.</summary>
    OffTheGlass,

    /// <summary>The ball missed without touching rim or backboard.</summary>
    Airball,
}

/// <summary>A finished shot, with the streak that it continued or ended.</summary>
/// <param name="IsOpponents">Whether the opponent threw the ball.</param>
/// <param name="Kind">How the shot went.</param>
/// <param name="Points">The points that it scored.</param>
/// <param name="Streak">The side's baskets in a row, including this one; 0 after a miss.</param>
/// <param name="EndedStreak">The length of the streak that this miss has ended, or 0.</param>
public readonly record struct ShotStory(bool IsOpponents, ShotKind Kind, int Points, int Streak, int EndedStreak)
{
    /// <summary>The minimum number of baskets in a row that is celebrated. When such a streak ends, the crowd is disappointed.</summary>
    public const int ProudStreak = 3;

    public bool IsBasket => Kind is ShotKind.Clean or ShotKind.Basket;

    /// <summary>
    /// The stage of the streak that this basket reached, from 1 to 3, or 0 if it reached none. From the tenth basket on, every fifth one
    /// reaches stage 3.
    /// </summary>
    public int StreakStep => Streak switch
    {
        ProudStreak => 1,
        5 => 2,
        >= 10 when Streak % 5 == 0 => 3,
        _ => 0,
    };

    /// <summary>Returns how hot a side's balls look after a number of baskets in a row, from 0 to 3.</summary>
    public static int HeatOf(int streak) => streak switch { >= 10 => 3, >= 5 => 2, >= ProudStreak => 1, _ => 0 };
}

/// <summary>
/// The source of shot events for the crowd, the words and the sounds of a match, so that all of them react to the same shot.
/// </summary>
public sealed class ShotEvents
{
    int _ownStreak;
    int _opponentsStreak;

    public Signal<Action<ShotStory>> ShotFinished { get; } = new();

    /// <summary>The player's baskets in a row.</summary>
    public int OwnStreak => _ownStreak;

    /// <summary>Reports a shot as soon as its final result is known.</summary>
    internal void Hear(RGBall ball, BallThrowResult result)
    {
        // The ball is still in play.
        if (result.intermediaryResult) return;
        var kind = result switch
        {
            { didScore: true, isCleanShot: true } => ShotKind.Clean,
            { didScore: true } => ShotKind.Basket,
            _ when ball.didTouchRim => ShotKind.RimOut,
            _ when ball.didTouchWood => ShotKind.OffTheGlass,
            _ => ShotKind.Airball,
        };
        Tell(ball.enemyBall, kind, ball.enemyBall ? result.deltaEnemyScore : result.deltaLocalScore);
    }

    /// <summary>Updates the side's streak and raises <see cref="ShotFinished"/>.</summary>
    public void Tell(bool isOpponents, ShotKind kind, int points)
    {
        ref var streak = ref isOpponents ? ref _opponentsStreak : ref _ownStreak;
        var before = streak;
        streak = kind is ShotKind.Clean or ShotKind.Basket ? before + 1 : 0;
        ShotFinished.Listeners?.Invoke(new(isOpponents, kind, points, streak, streak == 0 ? before : 0));
    }
}
