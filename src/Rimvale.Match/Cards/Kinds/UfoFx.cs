namespace Rimvale.Match;

/// <summary>The card that sends a UFO to and fro in front of the opponent's hoop. Balls that enter its beam end up in its bag.</summary>
[CardKind(CARD_TYPE.UFO)]
public sealed class UfoFx : ObstacleFx
{
    // The UFO's path: its X nearest to the hoop and farthest from it, in world units, and its height on the design sheet.
    const float Nearest = -4.3f;
    const float Farthest = 0.3f;
    const float Height = 330;

    /// <summary>The maximum number of balls that are visible in the bag.</summary>
    const int BagRoom = 5;

    readonly List<SceneObject> _loot = [];
    SceneObject _ufo = null!;
    Sprite _beam = null!;
    Sprite _rings = null!;
    SceneObject _bag = null!;
    SceneObject _hull = null!;
    float _speed;
    float _x;
    float _time;

    protected override bool targetSideIsOpponent => true;

    public override void Advise(ref ShotAdvice advice) => advice.ExtraHeight += 1.2f;

    /// <summary>Keeps balls away from the beam, because a ball that waits there couldn't be thrown.</summary>
    public override void AddExclusionZones(List<ExclusionZone> zones) =>
        zones.Add(new(new(Nearest - 1.8f, DesignSheet.At(0, Height + 240).Y), new(Farthest + 1.8f, 20)));

    protected override void Build()
    {
        _speed = -Value;
        _ufo = Object.Add("Ufo");
        _ufo.Depth = -0.4f;
        _ufo.Position = DesignSheet.At(0, Height) with { X = _x };
        _beam = Part(_ufo, "effects/ufo-beam", 1.3f, 0.3f);
        _rings = Part(_ufo, "effects/ufo-rings", 1.25f, 0.2f);
        _bag = _ufo.Add("Bag");
        _bag.Position = new(-96 * DesignSheet.UnitsPerPoint, 0);
        Part(_bag, "effects/ufo-bag-back", 1, 0.1f);
        // In front of the balls in the bag.
        Part(_bag, "effects/ufo-bag", 1, -0.9f);
        _hull = Part(_ufo, "effects/ufo", 1.1f, -1).Object;

        // The shape for collisions follows the drawn saucer and its dome.
        Block(_hull,
            new PolygonCollider { Points = Scaled([new(-96, 0), new(-60, -20), new(60, -20), new(96, 0), new(40, 56), new(-40, 56)]) });
        var beam = _beam.Object.Add(new PolygonCollider
        {
            IsTrigger = true, Points = Scaled([new(-26, -26), new(26, -26), new(66, -136), new(-66, -136)])
        });
        beam.ContactBegan += contact =>
        {
            if (IsFxActive && contact.Other.Object.Find<RGBall>() is { isThrown: true } ball) Abduct(ball);
        };

        Sprite Part(SceneObject parent, string picture, float scale, float depth)
        {
            var it = parent.Add(picture);
            (it.Scale, it.Depth) = (new(scale), depth);
            return it.Add(new Sprite { Picture = Shown(picture) });
        }

        static Vector2[] Scaled(Vector2[] points) => [.. points.Select(static point => point * DesignSheet.UnitsPerPoint)];
    }

    protected override void Begin(CardContextData? context)
    {
        _ufo.Scale = Vector2.Zero;
        _ufo.TweenScale(1, FromMatchSeconds(0.4f)).Ease(Easing.OutBack);
        Loop(EffectSounds.Hover, 0.5f);
    }

    protected override float GoAway()
    {
        _ufo.StopTweens();
        _ufo.TweenScale(0, FromMatchSeconds(0.4f)).Ease(Easing.InBack);
        _ufo.TweenPosition(_ufo.Position + new Vector2(1.5f, 2.5f), FromMatchSeconds(0.4f)).Ease(Easing.InQuad);
        Play(EffectSounds.WhizzOff, 0.8f);
        return 0.5f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        _x += _speed * gameSeconds;
        if (_x < Nearest || _x > Farthest)
        {
            _x = 2 * (_x < Nearest ? Nearest : Farthest) - _x;
            _speed = -_speed;
        }
        _ufo.Position = DesignSheet.At(0, Height) with { X = _x } + new Vector2(0, 0.08f * MathF.Sin(_time * 2.2f));
        _ufo.Rotation = -3 * MathF.Sign(_speed) + 2 * MathF.Sin(_time * 3);
        _bag.Rotation = -8 + 5 * MathF.Sin(_time * 2.6f);
        _beam.Alpha = 0.93f + 0.07f * MathF.Sin(_time * 7);
        // The rings run up the beam.
        var part = _time * 0.7f % 1;
        _rings.Object.Position = new(0, -0.5f * (1 - part));
        _rings.Alpha = 4 * part * (1 - part);
    }

    protected override void WasHit(SceneObject it, Vector2 place)
    {
        Play(EffectSounds.TinHit);
        it.PunchRotation(9, FromMatchSeconds(0.5f), swings: 3);
    }

    void Abduct(RGBall ball)
    {
        if (ball.WillGetAbducted() is not { } loot) return;
        Play(EffectSounds.SuckedIn);
        loot.SetParent(_bag);
        loot.Depth = -0.1f - 0.01f * _loot.Count;
        var sprite = loot.Get<Sprite>();
        sprite.Color = Color.FromHex("#8CFFF0");
        sprite.TweenColor(Color.White, FromMatchSeconds(0.6f));
        loot.Add("Light").Add(new Sprite { Picture = Shown("balls/light") });
        // The bag fills from below.
        var number = _loot.Count % BagRoom;
        var place = new Vector2(number switch { 0 => -18, 1 => 18, 2 => 0, 3 => -22, _ => 22 },
            number switch { < 2 => -88, 2 => -62, _ => -50 }) * DesignSheet.UnitsPerPoint;
        if (_loot.Count >= BagRoom) _loot[number].IsOn = false;
        _loot.Add(loot);
        loot.TweenScale(0.6f, FromMatchSeconds(0.4f));
        loot.TweenRotation(loot.Rotation + 200, FromMatchSeconds(0.5f));
        loot.TweenPosition(place + new Vector2(0, 0.9f), FromMatchSeconds(0.28f)).Ease(Easing.InOutQuad)
            .Then(() => loot.TweenPosition(place, FromMatchSeconds(0.2f)).Ease(Easing.InQuad));
        After(FromMatchSeconds(0.45f), () => _bag.PunchScale(new(0.1f, -0.12f), FromMatchSeconds(0.4f), swings: 2));
    }
}
