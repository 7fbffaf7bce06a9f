namespace Rimvale.Match;

/// <summary>How a shot went, as somebody on the wall would tell it.</summary>
public enum ShotKind
{
    /// <summary>It went in and touched nothing.</summary>
    Clean,
    Basket,

    /// <summary>The rim threw it out.</summary>
    RimOut,

    /// <summary>It met the board, but not the rim.</summary>
    OffTheGlass,

    /// <summary>It touched nothing at all.</summary>
    Airball,
}

/// <summary>One shot and what it means for its side.</summary>
/// <param name="IsOpponents">Whose shot it was.</param>
/// <param name="Kind">How it went.</param>
/// <param name="Points">What it brought.</param>
/// <param name="Streak">The side's baskets in a row, this one included. A miss ends them.</param>
/// <param name="EndedStreak">The streak that a miss has just ended.</param>
public readonly record struct ShotStory(bool IsOpponents, ShotKind Kind, int Points, int Streak, int EndedStreak)
{
    /// <summary>A streak that one is sorry for when it breaks.</summary>
    public const int ProudStreak = 3;

    public bool IsBasket => Kind is ShotKind.Clean or ShotKind.Basket;

    /// <summary>Which step of a streak this basket reached, 1 to 3, or 0. From the tenth basket on every fifth is one.</summary>
    public int StreakStep => Streak switch
    {
        ProudStreak => 1,
        5 => 2,
        >= 10 when Streak % 5 == 0 => 3,
        _ => 0,
    };

    /// <summary>How hot a side is after so many baskets in a row, from 0 to 3.</summary>
    public static int HeatOf(int streak) => streak switch { >= 10 => 3, >= 5 => 2, >= ProudStreak => 1, _ => 0 };
}

/// <summary>Tells the crowd, the words and the sounds of a match what just happened, so that all of them speak of the same.</summary>
public sealed class ShotTeller
{
    int _ownStreak;
    int _opponentsStreak;

    public Signal<Action<ShotStory>> Told { get; } = new();

    /// <summary>The player's baskets in a row.</summary>
    public int OwnStreak => _ownStreak;

    /// <summary>Hears of a ball's end.</summary>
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

    /// <summary>Tells a shot, whoever saw it.</summary>
    public void Tell(bool isOpponents, ShotKind kind, int points)
    {
        ref var streak = ref isOpponents ? ref _opponentsStreak : ref _ownStreak;
        var before = streak;
        streak = kind is ShotKind.Clean or ShotKind.Basket ? before + 1 : 0;
        Told.Tell?.Invoke(new(isOpponents, kind, points, streak, streak == 0 ? before : 0));
    }
}
