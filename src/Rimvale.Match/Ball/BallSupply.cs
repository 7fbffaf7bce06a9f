namespace Rimvale.Match;

/// <summary>A side's supply of balls: what kind they are, and when and where the next one appears.</summary>
public sealed class BallSupply
{
    /// <summary>The ball's id in the catalogue.</summary>
    public string Kind { get; set; } = "";

    /// <summary>The properties of this kind of ball.</summary>
    public BallPropertyData? Data { get; set; }

    /// <summary>The usual time from a throw to the next ball, in match seconds.</summary>
    public float RespawnTime { get; set; }

    /// <summary>The ball that was scheduled last, even after it has been made. Null if there was none yet, and after Stop.</summary>
    public ScheduledBall? Scheduled { get; private set; }

    ScheduledBall? _previous;

    /// <summary>The ball whose spot is reused for the next balls while a card demands that.</summary>
    public ScheduledBall? Latest => Scheduled ?? _previous;

    // Cards of both sides change the following properties.

    /// <summary>Whether all balls appear where the last one did.</summary>
    public bool KeepsSpot { get; set; }

    /// <summary>The maximum Y in the world at which balls appear.</summary>
    public float HighestSpot { get; set; } = float.MaxValue;

    public BallChanges Changes { get; set; } = new();

    public void Schedule(ScheduledBall ball) => (_previous, Scheduled) = (Scheduled, ball);

    public void Stop() => Scheduled = null;
}

/// <summary>The changes that all active cards together make to a side's balls.</summary>
public struct BallChanges()
{
    float _one, _two, _three;

    /// <summary>The factor for the time until the next ball.</summary>
    public float Respawn { get; private set; } = 1;

    /// <summary>The number of cards that change how often balls appear in each zone.</summary>
    public int Count { get; private set; }

    /// <summary>
    /// The chances that a ball appears in each of the three zones: the average of what the cards set. Valid only if Count isn't 0.
    /// </summary>
    public readonly (float One, float Two, float Three) Chances =>
        Count > 1 ? (_one / Count, _two / Count, _three / Count) : (_one, _two, _three);

    public void Add(float respawn, float one, float two, float three)
    {
        if (respawn > 0) Respawn *= respawn;
        if (one < 0 || two < 0 || three < 0) return;
        (_one, _two, _three) = (_one + one, _two + two, _three + three);
        Count++;
    }
}
