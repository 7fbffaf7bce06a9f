using System.Runtime.InteropServices;

namespace Rimvale.Match;

/// <summary>How a ball of the other player really flew: the states that came from their game, for its copy here to follow.</summary>
/// <param name="getBallTime">The copy's own time since it was thrown, or -1 before that.</param>
public sealed class RGNetworkedBall(Func<float> getBallTime)
{
    /// <summary>So much later than the copy a state may be and still counts. Match seconds.</summary>
    const float Tolerance = 0.01f;

    /// <summary>The states that weren't applied yet, as they look on this side of the court.</summary>
    public List<BallFullSnapShot> receivedSnapShots { get; } = [];

    /// <summary>Where a ball is some time after a state, and how fast.</summary>
    public static Vector2 TimeAppliedPosition(Vector2 startPos, Vector2 startVelocity, Vector2 accel, float time, out Vector2 newVelocity)
    {
        newVelocity = startVelocity + accel * time;
        return startPos + startVelocity * time + accel * (0.5f * MathF.Abs(time) * time);
    }

    /// <summary>Takes a state of the other side, unless the copy is past it.</summary>
    public void Receive(BallFullSnapShot state)
    {
        if (state.ts > getBallTime() - Tolerance) receivedSnapShots.Add(state.Mirror());
    }

    /// <summary>How a ball moves at a moment.</summary>
    /// <param name="ts">The match seconds since it was thrown.</param>
    public readonly record struct BallFullSnapShot(Vector2 pos, Vector2 vel, float angularVel, float rot, float ts)
    {
        const int Size = 7;

        /// <summary>The same on the other side of the court.</summary>
        public BallFullSnapShot Mirror() => new(pos with { X = -pos.X }, vel with { X = -vel.X }, -angularVel, -rot, ts);

        public byte[] Write(int ball) =>
            [.. BitConverter.GetBytes(ball),
                .. MemoryMarshal.AsBytes((ReadOnlySpan<float>)[pos.X, pos.Y, vel.X, vel.Y, angularVel, rot, ts])];

        public static (int Ball, BallFullSnapShot State)? Read(ReadOnlySpan<byte> content)
        {
            if (content.Length != sizeof(int) + Size * sizeof(float)) return null;
            float[] it = [.. MemoryMarshal.Cast<byte, float>(content[sizeof(int)..])];
            return Array.TrueForAll(it, float.IsFinite)
                ? (BitConverter.ToInt32(content), new(new(it[0], it[1]), new(it[2], it[3]), it[4], it[5], it[6]))
                : null;
        }
    }
}
