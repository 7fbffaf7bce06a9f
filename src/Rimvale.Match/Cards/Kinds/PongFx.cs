/*
 * Moves a solid bar up and down between StartY and EndY at a speed taken from the card's value.
 * Build assembles the figure and its collider, StandAt sets only X, and UpdateWithDelta changes
 * only Y, so placing and moving don't disturb each other. The same update leans the cap and turns
 * the pupils. WasHit adds a blink, a jump of the gloves and a sound, without affecting the
 * movement.
 */
namespace Rimvale.Match;

/// <summary>The card that puts a goalkeeper in front of the opponent's hoop. The goalkeeper moves up and down.</summary>
[CardKind(CARD_TYPE.PONG)]
public sealed class PongFx : ObstacleFx
{
    // The lowest and the highest position of the goalkeeper, in world units.
    const float StartY = -0.31f;
    const float EndY = 3.4f;

    /// <summary>How far a pupil moves from the middle of its eye.</summary>
    const float Glance = 6.5f * DesignSheet.UnitsPerPoint;

    /// <summary>
    /// The middles of the two eyes in the local space of _eyes. The pupils are placed relative to
    /// them on each update.
    /// </summary>
    static readonly Vector2[] Eyes = [new(-15 * DesignSheet.UnitsPerPoint, 0), new(15 * DesignSheet.UnitsPerPoint, 0)];

    readonly SceneObject[] _pupils = new SceneObject[2];
    SceneObject _keeper = null!;
    SceneObject _eyes = null!;
    SceneObject _cap = null!;
    SceneObject[] _gloves = [];
    float _speed;

    public override Footprint? Footprint => new(1.5f, MinDistance: 1.47f, Priority: -1);

    public override void StandAt(float x) => _keeper.Position = _keeper.Position with { X = x };

    public override void AddExclusionZones(List<ExclusionZone> zones)
    {
        const float Margin = 0.6f;
        // The zone follows the X that StandAt has set, so the keeper must be in place first. In
        // height it covers the whole path, from 1.5 below StartY up to 20, and not just the
        // current position.
        var x = _keeper.Position.X;
        zones.Add(new(new(x - Margin, StartY - 1.5f), new(x + Margin, 20)));
    }

    public override void Advise(ref ShotAdvice advice) => advice.ExtraHeight += 0.7f;

    protected override void Build()
    {
        // The sign gives the first direction. The keeper starts at StartY, so a negative value is
        // turned upwards by the first update that moves it.
        _speed = Value;
        _keeper = Object.Add("Keeper");
        _keeper.Depth = -0.3f;
        _keeper.Position = new(0, StartY);
        AddPart(_keeper, "effects/paddle", 0, 0);
        _gloves =
            [AddPart(_keeper, "effects/keeper-glove", -32, 62, 0.9f, -0.1f), AddPart(_keeper, "effects/keeper-glove", 32, 62, 0.9f, -0.1f)];
        // The negative X scale mirrors the left glove, so both can use one picture.
        _gloves[0].Scale = new(-0.9f, 0.9f);
        (_gloves[0].Rotation, _gloves[1].Rotation) = (8, -8);
        _eyes = AddPart(_keeper, "effects/keeper-eyes", 0, -64, 1.1f, -0.2f);
        for (var i = 0; i < 2; i++)
        {
            _pupils[i] = _eyes.Add("Pupil");
            _pupils[i].Depth = -0.01f;
            _pupils[i].Add(new Sprite { Picture = Shown("effects/keeper-pupil") });
        }
        _cap = AddPart(_keeper, "effects/keeper-cap", -2, -78, 1.05f, -0.3f);

        // Balls bounce only off the bar, and not off the cap or the gloves.
        const float HalfWidth = 20 * DesignSheet.UnitsPerPoint;
        const float HalfHeight = 84 * DesignSheet.UnitsPerPoint;
        const float Round = HalfWidth;
        // The eight points run counter-clockwise around the bar. In sheet points, the sides end at
        // a height of 64 and the flat ends at 84 are only 20 wide, which cuts off the corners.
        Block(_keeper, new PolygonCollider
        {
            Points =
            [
                new(-HalfWidth, -HalfHeight + Round), new(-HalfWidth / 2, -HalfHeight), new(HalfWidth / 2, -HalfHeight),
                new(HalfWidth, -HalfHeight + Round),
                new(HalfWidth, HalfHeight - Round), new(HalfWidth / 2, HalfHeight), new(-HalfWidth / 2, HalfHeight),
                new(-HalfWidth, HalfHeight - Round),
            ],
        });
    }

    protected override void Begin(CardContextData? context)
    {
        _keeper.Scale = Vector2.Zero;
        _keeper.TweenScale(1, FromMatchSeconds(0.35f)).Ease(Easing.OutBack);
        Play(EffectSounds.Hup);
    }

    protected override float GoAway()
    {
        // Stops the growth from Begin if it is still running, so that it can't work against the
        // shrinking.
        _keeper.StopTweens();
        _keeper.TweenScale(0, FromMatchSeconds(0.2f)).Ease(Easing.InBack);
        Play(EffectSounds.Hup, 0.5f);
        return 0.3f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        var y = _keeper.Position.Y + _speed * gameSeconds;
        if (y > EndY || y < StartY)
        {
            // Reflects the overshoot instead of clamping it, so no distance is lost at the turn.
            // For example, 3.45 becomes 2 * 3.4 - 3.45 = 3.35. This lands inside the range as long
            // as the overshoot is no more than its length, 3.71.
            y = 2 * (y > EndY ? EndY : StartY) - y;
            _speed = -_speed;
        }
        _keeper.Position = _keeper.Position with { Y = y };
        // The cap leans in the direction of the movement, and the eyes follow the ball.
        _cap.Rotation = 4 + 3 * MathF.Sign(_speed);
        // The eyes follow the last ball in the list. With an empty list, the pupils return to the
        // middle.
        var ball = Side.Court.balls is [.., var last] ? last : null;
        for (var i = 0; i < 2; i++)
        {
            var way = ball is null ? Vector2.Zero : _eyes.ToLocal(ball.Object.WorldPosition) - Eyes[i];
            // A ball within 0.1 of the eye's middle also centres the pupil. This keeps a zero
            // vector out of Normalize, which would give NaN.
            _pupils[i].Position = Eyes[i] + (way.LengthSquared() > 0.01f ? Vector2.Normalize(way) * Glance : Vector2.Zero);
        }
    }

    protected override void WasHit(SceneObject it, Vector2 place)
    {
        Play(EffectSounds.Rubber);
        // A new hit may come during a blink, so the old tween is stopped before the eyes are
        // flattened again.
        _eyes.StopTweens();
        _eyes.Scale = new(1.1f, 0.1f);
        _eyes.TweenScale(1.1f, FromMatchSeconds(0.15f)).Delay(FromMatchSeconds(0.15f));
        foreach (var glove in _gloves) glove.PunchPosition(new(0, 0.3f), FromMatchSeconds(0.4f), swings: 1);
    }
}
