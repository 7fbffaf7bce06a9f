/*
 * Lets a cart drive to the spot of the opponent's next scheduled ball and arrive just as the ball
 * is due. BallWait makes the wait longer, and UpdateWithDelta follows the scheduled ball: Load
 * puts its picture on the cart, Walk moves the team, and in the last moments the picture hops to
 * the spot. BallGenerated then hides the picture, because the real ball has taken its place.
 */
namespace Rimvale.Match;

/// <summary>The card that delays the opponent's balls, because an ox cart brings them.</summary>
[CardKind(CARD_TYPE.LOADING)]
public sealed class LoadingFx : CardFx
{
    // In points of the design sheet.
    const float Floor = 928;
    const float CartBehindOx = 158;
    const float SnailBeforeOx = 152;
    const float FirstWay = 430;

    /// <summary>How long the ball takes from the cart to its spot, in match seconds.</summary>
    const float Hop = 0.25f;

    /// <summary>
    /// In world units, unlike the distances above, because Walk divides world distances by it.
    /// </summary>
    const float WheelRadius = 36 * DesignSheet.UnitsPerPoint;

    SceneObject _team = null!;
    SceneObject _ox = null!;
    SceneObject _wheel = null!;
    SceneObject _snail = null!;
    Sprite _load = null!;
    Vector2 _loadPlace;
    /// <summary>
    /// The ball that the cart was last loaded for. Comparing with it makes Load run once for each
    /// new ball.
    /// </summary>
    ScheduledBall? _awaited;
    float _untilBell;
    float _steps;

    public override float BallWait(float wait) => wait + Value;

    protected override void Build()
    {
        // Everything is placed relative to the cart, which stops below the ball's spot.
        _team = Object.Add("Team");
        _team.Depth = -0.5f;
        // The team drives to the left, so the animals in front of the cart have negative offsets:
        // the snail is at −310 points.
        _snail = AddPart(_team, "effects/snail", -CartBehindOx - SnailBeforeOx, 2, 1.15f);
        var ball = LightedBall.PictureOf(Host.Art, Side.Balls.Kind);
        _load = AddPart(_team, ball.Name, 0, -70).Get<Sprite>();
        _loadPlace = _load.Object.Position;
        AddPart(_team, "effects/ox-cart", 0, -32);
        _ox = AddPart(_team, "effects/ox", -CartBehindOx, 0);
        _wheel = AddPart(_team, "effects/cart-wheel", 6, -28);
        _load.Object.IsOn = false;
        _team.Position = DesignSheet.At(2100, Floor);
        _team.IsOn = false;
    }

    protected override void Begin(CardContextData? context) => Play(EffectSounds.Moo, 0.8f);

    public override void UpdateWithDelta(float gameSeconds)
    {
        if (Side.Balls.Scheduled is not { } next || !next.IsStillScheduled()) return;
        if (next != _awaited) Load(next);
        // The time left until the hop begins, but at least this frame's time, so that the cart
        // can't overshoot.
        var seconds = Math.Max(gameSeconds, FromMatchSeconds(next.secondsToMake - Hop));
        var goal = OnCourt(next.areaPos).X;
        // Covers this frame's share of the remaining way. With 3 units and 1.5 seconds left, a
        // frame of 0.02 seconds moves the cart by 0.04, so it arrives on time even if the goal
        // shifts.
        var way = next.secondsToMake <= Hop ? 0 : (goal - _team.Position.X) * Math.Min(1, gameSeconds / seconds);
        Walk(way, gameSeconds);
        if (next.secondsToMake > Hop || !_load.Object.IsOn) return;
        // The ball hops from the cart to its spot.
        var part = 1 - Math.Clamp(next.secondsToMake / Hop, 0, 1);
        // The picture is a child of the team, so its goal must be relative to the team. At half of
        // the hop, part is 0.5 and the arc adds its full height of 0.5.
        var place = OnCourt(next.areaPos) - _team.Position;
        _load.Object.Position = Vector2.Lerp(_loadPlace, place, part) + new Vector2(0, 0.5f * MathF.Sin(part * MathF.PI));
    }

    public override void BallGenerated(RGBall ball)
    {
        if (ActsOn(ball)) _load.Object.IsOn = false;
    }

    protected override float End()
    {
        Play(EffectSounds.Moo);
        if (!_team.IsOn) return 0;
        _load.Object.IsOn = false;
        _team.TweenPosition(_team.Position - new Vector2(2, 0), FromMatchSeconds(1));
        foreach (var part in _team.Children) part.Get<Sprite>().TweenAlpha(0, FromMatchSeconds(0.9f));
        return 1;
    }

    void Load(ScheduledBall next)
    {
        _awaited = next;
        _load.Object.Position = _loadPlace;
        _load.Object.IsOn = true;
        // A team that is already on the court goes on from where it stands; only the first load
        // places it to the right of the goal.
        if (_team.IsOn) return;
        _team.IsOn = true;
        _team.Position = DesignSheet.At(0, Floor) with { X = OnCourt(next.areaPos).X + FirstWay * DesignSheet.UnitsPerPoint };
    }

    void Walk(float way, float gameSeconds)
    {
        _team.Position += new Vector2(way, 0);
        // Rolls without sliding: the way divided by the radius is the angle in radians, so a full
        // turn takes about 226 points.
        _wheel.Rotation -= float.RadiansToDegrees(way / WheelRadius);
        // The animals' motion depends on the distance and not on the time, so they stand still
        // with the cart.
        _steps += MathF.Abs(way);
        _ox.Rotation = 2.5f * MathF.Sin(_steps * 9);
        _snail.Scale = new(1.15f * (1 + 0.08f * MathF.Sin(_steps * 12)), 1.15f);
        _untilBell -= gameSeconds;
        // The countdown goes on while the cart stands, so the bell can ring with the first step
        // afterwards.
        if (_untilBell > 0 || MathF.Abs(way) < 1e-3f) return;
        _untilBell = 0.55f;
        Play(EffectSounds.CowBell, 0.8f);
    }
}
