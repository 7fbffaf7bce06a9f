namespace Rimvale.Match;

public sealed partial class RGBall
{
    /// <summary>The ball's radius in world units. Its picture is slightly larger, because the outline may overlap other objects.</summary>
    public const float Radius = 0.35f;

    const float Friction = 0.5f;

    // The depth of parts of the ball, relative to the ball. The glow is behind the hoops.
    const float GlowDepth = 1.1f;
    const float WakeDepth = 0.2f;

    static readonly Gradient WakeColors = new(Color.FromHex("#FFF8EC66"), Color.FromHex("#FFF8EC00"));

    /// <summary>Creates a ball that waits on a side's court.</summary>
    public static RGBall Build(MatchSide side, GameManager gameManager, Vector2 spot)
    {
        var kind = side.Balls.Kind;
        var scale = RimvaleGameConstants.defaultBallScale;
        var it = side.Court.Object.Add("Ball");
        it.Layer = side.BallLayer;
        it.Depth = -side.Direction;
        it.Scale = scale;
        it.WorldPosition = spot;

        var body = it.Add(new Body { IsKinematic = true });
        var collider = it.Add(new CircleCollider
        {
            Radius = Radius / scale.X, Friction = Friction, Bounce = RimvaleGameConstants.ballBounciness
        });

        // Only the visible part grows when the ball appears. The collider has its full size from the start.
        var look = it.Add("Look");
        look.Scale = Vector2.One / scale;
        var tint = look.Add(new Tint { Alpha = side.IsOwn ? 1 : FarGhost });
        var sprite = look.Add(new Sprite { Picture = side.ApplyLook(LightedBall.PictureOf(it.Host.Art, kind)) });
        if (gameManager.resourceManager.LoadLightedBall(kind) is { } light)
        {
            light.SetParent(look, keepPlace: false);
            light.SetLayerRecursively(it.Layer);
            var picture = light.Get<Sprite>();
            picture.Picture = side.ApplyLook(picture.Picture!);
        }

        var ball = it.Add(new RGBall
        {
            gameManager = gameManager,
            Side = side,
            rigidBody = body,
            ActorCollider = collider,
            regularSpriteRenderer = sprite,
            Tint = tint,
            ballGlow = AddGlow(look, side),
            Wake = AddWake(it),
        });
        if (!side.IsOwn) return ball;
        var heat = look.Add("Heat");
        heat.Depth = GlowDepth;
        heat.Add(new BallHeat { Ball = ball });
        return ball;
    }

    static SceneObject AddGlow(SceneObject look, MatchSide side)
    {
        var glow = look.Add("Glow");
        glow.Depth = GlowDepth;
        glow.Add(new Sprite { Picture = glow.Host.Art["match/ball-glow"] });
        glow.Add(new Sprite { Picture = glow.Host.Art["match/ball-halo"] });
        glow.IsOn = side.IsOwn;
        return glow;
    }

    static Trail AddWake(SceneObject ball)
    {
        var wake = ball.Add("Wake");
        wake.Depth = WakeDepth;
        return wake.Add(new Trail
        {
            IsOn = false, Seconds = 0.22f, Step = 0.15f, Width = 1.4f * Radius, EndWidth = 0, Colors = WakeColors
        });
    }
}
