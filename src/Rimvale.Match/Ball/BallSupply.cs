namespace Rimvale.Match;

/// <summary>What is known of the balls that a side will get.</summary>
public sealed class BallSupply
{
    /// <summary>The ball's id in the catalogue.</summary>
    public string Kind { get; set; } = "";

    /// <summary>What its kind is good at.</summary>
    public BallPropertyData? Data { get; set; }

    /// <summary>The usual wait after a throw, in match seconds.</summary>
    public float RespawnTime { get; set; }

    /// <summary>The next ball, or the last one while none is planned.</summary>
    public ScheduledBall? Scheduled { get; private set; }

    ScheduledBall? _previous;

    /// <summary>The ball whose place counts as the side's current one.</summary>
    public ScheduledBall? Latest => Scheduled ?? _previous;

    // What cards of both sides change.

    /// <summary>Whether all balls come where the last one did.</summary>
    public bool KeepsSpot { get; set; }

    /// <summary>How high balls may appear.</summary>
    public float HighestSpot { get; set; } = float.MaxValue;

    public BallChanges Changes { get; set; } = new();

    public void Schedule(ScheduledBall ball) => (_previous, Scheduled) = (Scheduled, ball);

    public void Stop() => Scheduled = null;
}

/// <summary>What the active cards together change about a side's balls.</summary>
public struct BallChanges()
{
    float _one, _two, _three;

    /// <summary>A factor for the wait.</summary>
    public float Respawn { get; private set; } = 1;

    /// <summary>How many cards set the chances of the zones.</summary>
    public int Count { get; private set; }

    /// <summary>The chances of the three zones, if a card sets them.</summary>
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
