namespace Rimvale.Match;

/// <summary>A card that puts an obstacle in the way of balls. They bounce off it until the card ends.</summary>
public abstract class ObstacleFx : CardFx
{
    /// <summary>The minimum speed of a hit that shows a star, in world units per game second.</summary>
    const float SlowestHit = 2;

    /// <summary>
    /// Behind an obstacle that stands on the floor, balls appear only where a throw over it needn't rise above this Y in the world. Players
    /// can throw higher, but at this height the ball is already out of view for a moment.
    /// </summary>
    const float HighestThrow = 8.5f;

    readonly List<Collider> _colliders = [];

    /// <summary>Makes balls bounce off an object.</summary>
    protected T Block<T>(SceneObject it, T collider) where T : Collider
    {
        collider.Bounce = 0.55f;
        collider.ContactBegan += contact =>
        {
            if (contact.Speed < SlowestHit || contact.Other.Object.Find<RGBall>() is null) return;
            Flash("effects/burst", contact.Point, 1.1f);
            WasHit(it, contact.Point);
        };
        _colliders.Add(collider);
        return it.Add(collider);
    }

    /// <summary>
    /// Adds areas without balls behind an obstacle that stands on the floor, because throws from there would have to rise above
    /// <see cref="HighestThrow"/> to get over it. The lower a ball waits, the more distance it needs.
    /// </summary>
    /// <param name="zones">The list to add to.</param>
    /// <param name="corner">The highest point of the obstacle on the side that the balls come from.</param>
    protected void AddRoomToRise(List<ExclusionZone> zones, Vector2 corner)
    {
        const float Step = 0.2f;
        corner += new Vector2(RGBall.Radius);
        var hoop = OnCourt(Post.GetHoopMiddlePosition());
        var (wind, mustBounce) = (0f, false);
        foreach (var effect in Side.State.effects)
            (wind, mustBounce) = (wind + effect.Wind, mustBounce || effect.FloorThrow(1) is not null);
        // For the steepest throw over the corner into the hoop: the ball's time from the corner up to its highest point, and from there
        // down to the hoop.
        var (toCorner, toHoop) = (SecondsBelowTop(corner.Y), SecondsBelowTop(hoop.Y));
        var rest = toCorner + toHoop;
        for (var height = CourtPack.GroundY; height < corner.Y; height += Step)
        {
            var rise = SecondsBelowTop(height) - toCorner;
            // If the ball must bounce off the floor first, add the time that it takes down to the floor and back up. Higher balls take
            // longer.
            if (mustBounce) rise += 2 * (SecondsBelowTop(CourtPack.GroundY) - SecondsBelowTop(height));
            var start = corner.X + rise * ((corner.X - hoop.X) / rest + wind * (rest + rise) / 2);
            zones.Add(mustBounce
                ? new(corner with { Y = height }, new(start, 20))
                : new(corner with { Y = CourtPack.GroundY }, new(start, height + Step)));
        }

        static float SecondsBelowTop(float height) => MathF.Sqrt(2 * MathF.Max(0, HighestThrow - height) / RimvaleGameConstants.gravity);
    }

    /// <summary>Called when a ball has bounced off the obstacle.</summary>
    /// <param name="it">The object that was hit.</param>
    /// <param name="place">The position of the hit in the world.</param>
    protected virtual void WasHit(SceneObject it, Vector2 place) { }

    /// <summary>Removes the obstacle, which balls already pass through.</summary>
    /// <returns>The match seconds until nothing of it is visible any more.</returns>
    protected abstract float GoAway();

    protected sealed override float End()
    {
        foreach (var collider in _colliders) collider.IsOn = false;
        return GoAway();
    }

    /// <summary>Returns the outline of an ellipse, for objects that are nearly elliptical.</summary>
    protected static Vector2[] Ellipse(float halfWidth, float halfHeight, Vector2 middle = default)
    {
        var points = new Vector2[8];
        for (var i = 0; i < points.Length; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / points.Length);
            points[i] = middle + new Vector2(cos * halfWidth, sin * halfHeight) * 1.05f;
        }
        return points;
    }
}
