using static Rimvale.Match.RGNetworkedBall;

namespace Rimvale.Match;

/// <summary>
/// How a ball flew, as few moments of it: one a while, and those around everything that gave it a jolt. Between two of them it flew evenly.
/// </summary>
public sealed class BallRecord
{
    // Match seconds.
    const float LongestGap = 0.2f;

    /// <summary>So much the speed may change unlike the step before, and so far the place may be off.</summary>
    const float Jolt = 0.3f;

    BallFullSnapShot _last;
    Vector2 _lastChange;

    public List<BallFullSnapShot> snapShots { get; init; } = new(32);

    /// <summary>Hears where the ball is after a step of the physics.</summary>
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

    /// <summary>The flight until now.</summary>
    public BallRecord Copy()
    {
        var copy = new BallRecord { snapShots = [.. snapShots] };
        if (copy.snapShots is [.., var end] && end.ts < _last.ts) copy.snapShots.Add(_last);
        return copy;
    }

    /// <summary>How the ball moved at a moment, or nothing when that isn't known.</summary>
    /// <param name="time">The match seconds since it was thrown.</param>
    public BallFullSnapShot? At(float time)
    {
        var next = 0;
        while (next < snapShots.Count && snapShots[next].ts < time) next++;
        if (next == snapShots.Count) return null;
        if (next == 0) return snapShots[0];
        var (from, to) = (snapShots[next - 1], snapShots[next]);
        var length = FromMatchSeconds(to.ts - from.ts);
        var part = (time - from.ts) / (to.ts - from.ts);
        // The curve that leaves and arrives with the right speeds. For whatever is pulled evenly it is the very one.
        var (squared, cubed) = (part * part, part * part * part);
        var place = (2 * cubed - 3 * squared + 1) * from.pos + (3 * squared - 2 * cubed) * to.pos
            + length * ((cubed - 2 * squared + part) * from.vel + (cubed - squared) * to.vel);
        var turn = from.angularVel * length;
        turn += MathF.IEEERemainder(to.rot - from.rot - turn, 360);
        return new(place, Vector2.Lerp(from.vel, to.vel, part), from.angularVel, from.rot + part * turn, time);
    }
}
