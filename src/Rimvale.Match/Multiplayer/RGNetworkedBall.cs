using System.Runtime.InteropServices;

namespace Rimvale.Match;

/// <summary>The states of one of the opponent's balls, received from their game. The copy of the ball in this game follows them.</summary>
/// <param name="getBallTime">Returns the match seconds since the copy was thrown, or -1 before that.</param>
public sealed class RGNetworkedBall(Func<float> getBallTime)
{
    /// <summary>A received state may be this much older than the local copy and still be used, in match seconds.</summary>
    const float Tolerance = 0.01f;

    /// <summary>The received states that haven't been applied yet, in this game's coordinates.</summary>
    public List<BallFullSnapShot> receivedSnapShots { get; } = [];

    /// <summary>Returns where a ball is after some time of constant acceleration, and its velocity then.</summary>
    public static Vector2 TimeAppliedPosition(Vector2 startPos, Vector2 startVelocity, Vector2 accel, float time, out Vector2 newVelocity)
    {
        newVelocity = startVelocity + accel * time;
        return startPos + startVelocity * time + accel * (0.5f * MathF.Abs(time) * time);
    }

    /// <summary>Adds a state from the opponent's game, unless the copy is already past it.</summary>
    public void Receive(BallFullSnapShot state)
    {
        if (state.ts > getBallTime() - Tolerance) receivedSnapShots.Add(state.Mirror());
    }

    /// <summary>The position and motion of a ball at one moment.</summary>
    /// <param name="ts">The match seconds since the ball was thrown.</param>
    public readonly record struct BallFullSnapShot(Vector2 pos, Vector2 vel, float angularVel, float rot, float ts)
    {
        const int Size = 7;

        /// <summary>Returns the same state on the other side of the court.</summary>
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
