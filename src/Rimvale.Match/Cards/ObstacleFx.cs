namespace Rimvale.Match;

/// <summary>A card that puts something in the way of balls. They really bounce off it, until the card ends.</summary>
public abstract class ObstacleFx : CardFx
{
    /// <summary>Softer touches are not worth a star.</summary>
    const float SlowestHit = 2;

    /// <summary>How high in the world a ball may have to be thrown. Then it is out of sight for a moment, and there is still some strength left.</summary>
    const float HighestThrow = 8.5f;

    readonly List<Collider> _colliders = [];

    /// <summary>Lets balls bounce off a thing.</summary>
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
    /// Keeps balls away from where no throw gets over something that stands on the floor: the lower they wait, the more room they need to rise behind it.
    /// </summary>
    /// <param name="zones">The list of places that are kept free.</param>
    /// <param name="corner">Where it is highest on the side that balls come from.</param>
    protected void AddRoomToRise(List<ExclusionZone> zones, Vector2 corner)
    {
        const float Step = 0.2f;
        corner += new Vector2(RGBall.Radius);
        var hoop = OnCourt(Post.GetHoopMiddlePosition());
        var (wind, mustBounce) = (0f, false);
        foreach (var effect in Side.State.effects)
            (wind, mustBounce) = (wind + effect.Wind, mustBounce || effect.FloorThrow(1) is not null);
        // Of the steepest throw that meets the corner and then the hoop, seen from its highest point.
        var (toCorner, toHoop) = (SecondsBelowTop(corner.Y), SecondsBelowTop(hoop.Y));
        var rest = toCorner + toHoop;
        for (var height = CourtPack.GroundY; height < corner.Y; height += Step)
        {
            var rise = SecondsBelowTop(height) - toCorner;
            // Off the floor it takes the way down there too, and the higher it waits, the longer that is.
            if (mustBounce) rise += 2 * (SecondsBelowTop(CourtPack.GroundY) - SecondsBelowTop(height));
            var start = corner.X + rise * ((corner.X - hoop.X) / rest + wind * (rest + rise) / 2);
            zones.Add(mustBounce
                ? new(corner with { Y = height }, new(start, 20))
                : new(corner with { Y = CourtPack.GroundY }, new(start, height + Step)));
        }

        static float SecondsBelowTop(float height) => MathF.Sqrt(2 * MathF.Max(0, HighestThrow - height) / RimvaleGameConstants.gravity);
    }

    /// <summary>A ball bounced off.</summary>
    /// <param name="it">What it hit.</param>
    /// <param name="place">Where in the world.</param>
    protected virtual void WasHit(SceneObject it, Vector2 place) { }

    /// <summary>The card works no more, and nothing stops balls from now on.</summary>
    /// <returns>The match seconds until nothing is seen of it any more.</returns>
    protected abstract float GoAway();

    protected sealed override float End()
    {
        foreach (var collider in _colliders) collider.IsOn = false;
        return GoAway();
    }

    /// <summary>The outline of an ellipse, for what is nearly one.</summary>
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
