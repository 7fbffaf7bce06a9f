namespace Rimvale.Match;

public sealed partial class RGBall
{
    /// <summary>The position and rotation of a ball at one moment of its flight.</summary>
    /// <param name="pos">The position in the world.</param>
    /// <param name="rot">The angle in degrees.</param>
    /// <param name="ts">The match seconds since it was thrown.</param>
    public readonly record struct BallSnapShot(Vector2 pos, float rot, float ts);

    /// <summary>
    /// The last part of a ball's flight, up to the moment that decided it. With it, the opponent's game can show the same ending.
    /// </summary>
    public sealed class BallPath
    {
        const int MaxSnapShots = 30;

        /// <summary>The length of the path's end that FindNearest ignores, in match seconds.</summary>
        const float ShortestEnding = 0.2f;

        public List<BallSnapShot> snapShots { get; } = new(MaxSnapShots + 1);

        /// <summary>In degrees per second.</summary>
        public float finalAngularVelocity { get; set; }

        public Vector2 finalVelocity { get; set; }

        /// <summary>
        /// Returns the moment at which the ball was nearest to a place. Ignores the last moments, so that enough of the path is left to be
        /// shown.
        /// </summary>
        public BallSnapShot FindNearest(Vector2 place)
        {
            var nearest = snapShots[0];
            foreach (var it in snapShots)
                if (it.ts <= snapShots[^1].ts - ShortestEnding && Vector2.Distance(it.pos, place) < Vector2.Distance(nearest.pos, place))
                    nearest = it;
            return nearest;
        }

        /// <summary>Adds a moment of the flight, and removes the oldest one if there are too many.</summary>
        public void Record(BallSnapShot snapShot)
        {
            snapShots.Add(snapShot);
            if (snapShots.Count > MaxSnapShots) snapShots.RemoveAt(0);
        }

        /// <summary>Ends the path with the moment that decided the flight.</summary>
        public void Conclude(BallSnapShot last, Vector2 velocity, float angularVelocity)
        {
            snapShots.Add(last);
            (finalVelocity, finalAngularVelocity) = (velocity, angularVelocity);
        }

        /// <summary>Mirrors the path, for the other side of the court.</summary>
        public void Reverse()
        {
            finalAngularVelocity = -finalAngularVelocity;
            finalVelocity = finalVelocity with { X = -finalVelocity.X };
            for (var i = 0; i < snapShots.Count; i++)
                snapShots[i] = snapShots[i] with { pos = snapShots[i].pos with { X = -snapShots[i].pos.X }, rot = -snapShots[i].rot };
        }

        /// <summary>
        /// For the opponent's side, converts the path from the opponent's view of the court to the player's, by mirroring a copy. For the
        /// player's side, changes nothing.
        /// </summary>
        public BallPath SeenFrom(MatchSide side)
        {
            if (side.IsOwn) return this;
            var mirrored = new BallPath { finalAngularVelocity = finalAngularVelocity, finalVelocity = finalVelocity };
            mirrored.snapShots.AddRange(snapShots);
            mirrored.Reverse();
            return mirrored;
        }

        // Messages between two games contain a path as four lists of numbers, and the final velocities.

        public float[] GetXs() => [.. snapShots.Select(static it => it.pos.X)];

        public float[] GetYs() => [.. snapShots.Select(static it => it.pos.Y)];

        public float[] GetRots() => [.. snapShots.Select(static it => it.rot)];

        public float[] GetTss() => [.. snapShots.Select(static it => it.ts)];

        /// <summary>Rebuilds a path from its lists of numbers. If one of them was cut short, so is the path.</summary>
        public static BallPath CreateFromRawFloats(
            float[]? xs, float[]? ys, float[]? rots, float[]? tss, float angularVelocity, float velocityX, float velocityY)
        {
            var path = new BallPath { finalAngularVelocity = angularVelocity, finalVelocity = new(velocityX, velocityY) };
            if (xs is null || ys is null || rots is null || tss is null) return path;
            var count = Math.Min(Math.Min(xs.Length, ys.Length), Math.Min(rots.Length, tss.Length));
            for (var i = 0; i < count; i++) path.snapShots.Add(new(new(xs[i], ys[i]), rots[i], tss[i]));
            return path;
        }
    }
}
