/*
 * Builds a wall as high as the card's value, out of stacked brick courses and a cap on which an
 * animal sits. Build makes all the parts once; afterwards ShowHeight alone decides how much of the
 * wall is seen, driven by a number tween upwards in Begin and downwards in GoAway. The collider's
 * shape doesn't follow that animation. Hits throw chips and make the animal flutter.
 */
namespace Rimvale.Match;

/// <summary>The card that puts a wall in the way of the opponent's low shots, with the court's animal on top.</summary>
[CardKind(CARD_TYPE.BRICK_WALL)]
public sealed class BrickFx : ObstacleFx
{
    const float Course = 64 * DesignSheet.UnitsPerPoint;
    const float Cap = 26 * DesignSheet.UnitsPerPoint;
    const float HalfWidth = 64 * DesignSheet.UnitsPerPoint;
    const float BuildTime = 0.5f;

    SceneObject _wall = null!;
    SceneObject _cap = null!;
    SceneObject _animal = null!;
    /// <summary>
    /// From the bottom up; ShowHeight relies on this order.
    /// </summary>
    Sprite[] _courses = [];
    Particles _dust = null!;
    Particles _chips = null!;
    Particles? _feathers;

    public override Footprint? Footprint => new(2.2f, MinDistance: 1.6f);

    /// <summary>
    /// The collider, animal and particles hang on the wall and move with it. AddExclusionZones
    /// reads this position, so the zones fit only once the wall stands in its place.
    /// </summary>
    public override void StandAt(float x) => _wall.Position = new(x, CourtPack.GroundY);

    public override void AddExclusionZones(List<ExclusionZone> zones)
    {
        // Keep waiting balls out of the wall, and out of the space above it.
        const float Margin = HalfWidth + 1.2f * RGBall.Radius;
        var foot = _wall.Position;
        // The margin is 1.2 ball radii, so a ball centred on the zone's edge still clears the
        // bricks by 0.2 of a radius.
        zones.Add(new(foot - new Vector2(Margin, 0), foot + new Vector2(Margin, 20)));
        AddRoomToRise(zones, foot + new Vector2(HalfWidth, Value));
    }

    public override void Advise(ref ShotAdvice advice) => advice.ExtraHeight += 1;

    protected override void Build()
    {
        _wall = Object.Add("Wall");
        _wall.Depth = -0.2f;
        var shadow = _wall.Add("Shadow");
        (shadow.Depth, shadow.Scale) = (0.1f, new(2.6f, 1.3f));
        shadow.Add(new Sprite { Picture = Shown("match/ball-shadow") });
        // The cap takes up the last part of the height. If 2.5 courses remain below it, three are
        // made and the top one is only half filled.
        _courses = new Sprite[(int)MathF.Ceiling((Value - Cap) / Course)];
        for (var i = 0; i < _courses.Length; i++)
        {
            var course = _wall.Add("Course");
            course.Position = new(0, i * Course);
            // Every second course is mirrored, so the same bricks don't line up.
            course.Scale = new(i % 2 == 0 ? 1 : -1, 1);
            _courses[i] = course.Add(new Sprite { Picture = Shown("effects/brick-wall"), FillDirection = FillDirection.Up });
        }
        _cap = _wall.Add("Cap");
        _cap.Depth = -0.01f;
        _cap.Add(new Sprite { Picture = Shown("effects/brick-wall-top") });
        _animal = DrawAnimal(0, 0);
        // As a child of the cap, the animal rides up and down with it. Its seat is set afterwards,
        // relative to the cap, and must match the one in Flutter.
        _animal.SetParent(_cap);
        _animal.Position = new(0, Cap - 0.05f);

        // The top is pointed, so that no ball comes to rest on it.
        var height = Value;
        Block(_wall, new PolygonCollider
        {
            Points = [new(-HalfWidth, 0), new(HalfWidth, 0), new(HalfWidth, height - 0.2f), new(0.1f, height), new(-0.1f, height),
                new(-HalfWidth, height - 0.2f)],
        });

        _dust = Add("Dust", new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/puff")], Bursts = [(0, 9), (0.25f, 6)],
            EmitterSize = new(2.4f * HalfWidth, 0.1f), Direction = (20, 160), Speed = (0.4f, 2), Drag = 2,
            Life = (0.6f, 1.2f), Size = (0.5f, 1.1f), Sizes = PuffSizes,
        });
        _chips = Add("Chips", new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/brick-chip")], Direction = (0, 150), Speed = (2, 4.5f), Gravity = new(0, -12),
            Life = (0.6f, 0.9f), Size = (0.6f, 1),
            Rotation = (0, 360), Spin = (-400, 400),
        });
        // IsBird reads the animal's name, so this has to come after DrawAnimal. For other animals
        // Build ends here and _feathers stays null; parts that every wall needs belong above this
        // line.
        if (!IsBird) return;
        _feathers = Add("Feathers", new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/hen-feather")], Radius = 0.4f, Speed = (0.6f, 1.8f), Drag = 1.2f,
            Gravity = new(0, -1.2f), Life = (1, 1.8f), Size = (0.6f, 1),
            Rotation = (0, 360), Spin = (-120, 120), Colors = new((0.7f, Color.White), (1, Color.White.WithAlpha(0))),
        });

        Particles Add(string name, Particles particles)
        {
            var it = _wall.Add(name);
            it.Depth = -1;
            return it.Add(particles);
        }
    }

    bool IsBird => _animal.Name is "guest-hen" or "guest-gull" or "guest-duck" or "guest-owl";

    protected override void Begin(CardContextData? context)
    {
        _wall.TweenNumber(0, Value - Cap, FromMatchSeconds(BuildTime), ShowHeight).Ease(Easing.OutQuad);
        // Flattens the wall at once, without waiting for the tween's first step.
        ShowHeight(0);
        _dust.Play();
        Play(EffectSounds.Trowel);
    }

    protected override float GoAway()
    {
        const float Time = 0.5f;
        // A building tween that still ran would call ShowHeight too, and fight with the one that
        // lowers the wall.
        _wall.StopTweens();
        // Goes on below 0 to -Cap, because ShowHeight uses the negative range to squash the cap
        // once the courses are gone.
        _wall.TweenNumber(Value - Cap, -Cap, FromMatchSeconds(Time), ShowHeight).Ease(Easing.InQuad);
        Flutter(2.5f);
        _animal.Get<Sprite>().TweenAlpha(0, FromMatchSeconds(0.25f)).Delay(FromMatchSeconds(Time));
        _dust.Play();
        Play(EffectSounds.BrickThud, 0.8f);
        // The animal's fade ends at 0.5 + 0.25 = 0.75, within the 1 returned here.
        return Time + 0.5f;
    }

    protected override void WasHit(SceneObject it, Vector2 place)
    {
        _chips.Object.WorldPosition = place;
        _chips.Burst(5);
        Play(EffectSounds.BrickThud);
        Flutter(0.75f);
        Play(EffectSounds.Squawk, 0.8f);
    }

    /// <summary>Makes the animal jump up, offended, and sit down again.</summary>
    void Flutter(float height)
    {
        var seat = new Vector2(0, Cap - 0.05f);
        // A new hit can interrupt a flutter. The angle is reset so that tilts don't add up, while
        // the jump starts from wherever the animal is and ends at the fixed seat.
        _animal.StopTweens();
        _animal.Rotation = 0;
        _animal.PunchRotation(-16, FromMatchSeconds(0.6f), swings: 3);
        _animal.TweenPosition(seat + new Vector2(0, height), FromMatchSeconds(0.25f)).Ease(Easing.OutQuad)
            .Then(() => _animal.TweenPosition(seat, FromMatchSeconds(0.35f)).Ease(Easing.InQuad));
        if (_feathers is null) return;
        // The emitter and the cap are both children of the wall, so the cap's position can be used
        // directly and follows its present height.
        _feathers.Object.Position = _cap.Position + new Vector2(0, 0.6f);
        _feathers.Burst(4);
    }

    /// <summary>Shows the wall up to this height.</summary>
    void ShowHeight(float height)
    {
        // Each course shows its own share: a height of 2.5 courses gives fills of 1, 1 and 0.5.
        for (var i = 0; i < _courses.Length; i++) _courses[i].Fill = Math.Clamp(height / Course - i, 0, 1);
        _cap.Position = new(0, Math.Max(height, 0));
        // Full size for heights from 0 up. Below that the cap stays on the ground and shrinks:
        // -Cap / 2 gives 0.5, and -Cap gives 0.
        _cap.Scale = new(1, Math.Clamp(1 + height / Cap, 0, 1));
    }
}
