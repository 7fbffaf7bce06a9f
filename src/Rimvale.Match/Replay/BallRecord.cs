using static Rimvale.Match.RGNetworkedBall;

namespace Rimvale.Match;

/// <summary>
/// The recorded path of a ball, reduced to a few states: one at regular intervals, and those around each sudden change, such as a bounce.
/// Between two states, the path is interpolated.
/// </summary>
public sealed class BallRecord
{
    // Match seconds.
    const float LongestGap = 0.2f;

    /// <summary>
    /// The threshold for a sudden change. It applies to the difference between two successive changes of the velocity, and to the distance
    /// between the expected position and the real one.
    /// </summary>
    const float Jolt = 0.3f;

    BallFullSnapShot _last;
    Vector2 _lastChange;

    public List<BallFullSnapShot> snapShots { get; init; } = new(32);

    /// <summary>Takes the ball's state after a physics step. Records only the states that are needed to interpolate the path.</summary>
    public void Add(in BallFullSnapShot state)
    {
        var change = state.vel - _last.vel;
        var way = state.vel * (FromMatchSeconds(state.ts) - FromMatchSeconds(_last.ts));
        var isJolt = Vector2.Distance(change, _lastChange) > Jolt || Vector2.Distance(state.pos, _last.pos + way) > Jolt;
        if (snapShots.Count == 0)
        {
            snapShots.Add(state);
        }
        else if (isJolt || state.ts - snapShots[^1].ts >= LongestGap)
        {
            if (isJolt && snapShots[^1].ts < _last.ts) snapShots.Add(_last);
            snapShots.Add(state);
        }
        (_last, _lastChange) = (state, change);
    }

    /// <summary>Returns a copy of the path so far.</summary>
    public BallRecord Copy()
    {
        var copy = new BallRecord { snapShots = [.. snapShots] };
        if (copy.snapShots is [.., var end] && end.ts < _last.ts) copy.snapShots.Add(_last);
        return copy;
    }

    /// <summary>Returns the ball's state at a moment, or null if the record ends earlier.</summary>
    /// <param name="time">The match seconds since the ball was thrown.</param>
    public BallFullSnapShot? At(float time)
    {
        var next = 0;
        while (next < snapShots.Count && snapShots[next].ts < time) next++;
        if (next == snapShots.Count) return null;
        if (next == 0) return snapShots[0];
        var (from, to) = (snapShots[next - 1], snapShots[next]);
        var length = FromMatchSeconds(to.ts - from.ts);
        var part = (time - from.ts) / (to.ts - from.ts);
        // A cubic curve with the recorded velocities at both ends. With constant acceleration in between, it is exactly the ball's path.
        var (squared, cubed) = (part * part, part * part * part);
        var place = (2 * cubed - 3 * squared + 1) * from.pos + (3 * squared - 2 * cubed) * to.pos
            + length * ((cubed - 2 * squared + part) * from.vel + (cubed - squared) * to.vel);
        var turn = from.angularVel * length;
        turn += MathF.IEEERemainder(to.rot - from.rot - turn, 360);
        return new(place, Vector2.Lerp(from.vel, to.vel, part), from.angularVel, from.rot + part * turn, time);
    }
}
