namespace Rimvale.Match;

/// <summary>
/// The card that makes the opponent's balls count only if they hit all crates first. Each crate knocks the ball on to the next one, and the
/// last one to the hoop. The nearer to a crate's middle the ball hits, the more precisely it flies on. An animal is the judge.
/// </summary>
[CardKind(CARD_TYPE.SKILL_SHOT)]
public sealed class SkillShotFx : CardFx
{
    const int MaxCrates = 3;

    /// <summary>The side of a crate, in points.</summary>
    const float CrateSize = 84;

    /// <summary>
    /// If a ball hits only the edge of a crate, it misses the next crate's middle, or the hoop's, by this much, in world units.
    /// </summary>
    const float LargestError = 0.6f;

    /// <summary>How much LargestError grows with each additional crate, because the ball begins to tumble. In world units.</summary>
    const float Tumble = 0.2f;

    // The positions of the crates on the design sheet, for one, two and three crates.
    static readonly Vector2[][] Places = [[new(700, 430)], [new(670, 430), new(930, 450)], [new(640, 430), new(850, 400), new(1060, 450)]];

    // The judge's position relative to the last crate: hidden behind it, and when it raises the star.
    static readonly Vector2 JudgeHidden = new Vector2(30, -40) * DesignSheet.UnitsPerPoint;
    static readonly Vector2 JudgeSeen = new Vector2(34, 60) * DesignSheet.UnitsPerPoint;

    readonly List<Crate> _crates = [];
    readonly List<(RGBall Ball, int Hits)> _hits = [];
    SceneObject _row = null!;
    SceneObject _judge = null!;
    float _middle;

    public override bool NeedsDetour => true;

    public override bool MayScore(RGBall ball) => BitOperations.PopCount((uint)HitsOf(ball)) >= _crates.Count;

    public override void Advise(ref ShotAdvice advice)
    {
        var crate = _crates[^1];
        advice.Via = crate.Object.WorldPosition + new Vector2(0, crate.Half + RGBall.Radius);
    }

    public override Footprint? Footprint =>
        new(2 * (_crates[^1].Place.X + _crates[^1].Half - _middle),
            _middle - Game.worldSimulation.basketPost.GetInvariantHoopEdgePosition().X);

    public override void StandAt(float x) => _row.Position = new(x - _middle, 0);

    public override void AddExclusionZones(List<ExclusionZone> zones)
    {
        foreach (var crate in _crates)
        {
            // A ball right below a crate couldn't be thrown anywhere.
            var room = new Vector2(crate.Half + 2 * RGBall.Radius);
            var place = _row.Position + crate.Place;
            zones.Add(new(place - room - new Vector2(0, 4 * RGBall.Radius), place + room));
        }
    }

    protected override void Build()
    {
        var places = Places[Math.Clamp((int)Value, 1, MaxCrates) - 1];
        var bounce = Card.cardData.cVL is [_, var strength, ..] ? strength : (int)Value switch { 1 => 0.775f, 2 => 0.825f, _ => 1 };
        var size = Card.cardData.cVL is [_, _, var scale, ..] ? scale : 1.25f;
        _row = Object.Add("Crates");
        for (var i = 0; i < places.Length; i++) _crates.Add(AddCrate(i, places[i], bounce, size));
        _middle = (_crates[0].Place.X + _crates[^1].Place.X) / 2;
        _judge = _crates[^1].Object.Add("Judge");
        _judge.Depth = 0.05f;
        _judge.Position = JudgeHidden;
        _judge.Scale = new(0.9f);
        _judge.Add(new Sprite { Picture = Shown("effects/crate-judge") });
    }

    protected override void Begin(CardContextData? context)
    {
        foreach (var crate in _crates) Arrive(crate.Object, new(0, 9));
        Play(EffectSounds.Creak);
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        foreach (var crate in _crates) crate.Object.Rotation = 4 * MathF.Sin((float)Clock.Now * 1.6f + crate.Number);
    }

    public override void BallThrown(RGBall ball)
    {
        if (!ActsOn(ball)) return;
        foreach (var crate in _crates) crate.Sign.Picture = Shown("effects/crate");
        _judge.TweenPosition(JudgeHidden, FromMatchSeconds(0.2f));
    }

    public override void BasketScored(RGBall ball, BallThrowResult result) => Forget(ball);

    public override void BasketNotScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        // The crates that the ball hasn't hit shake their heads.
        foreach (var crate in _crates)
        {
            if ((HitsOf(ball) & 1 << crate.Number) != 0) continue;
            crate.Sign.Picture = Shown("effects/crate-missed");
            crate.Object.PunchRotation(9, FromMatchSeconds(0.5f), swings: 2);
        }
        Forget(ball);
    }

    protected override float End()
    {
        foreach (var crate in _crates)
        {
            crate.Collider.IsOn = false;
            Leave(crate.Object, new(0, 8));
        }
        Play(EffectSounds.Creak);
        return 0.6f;
    }

    Crate AddCrate(int number, Vector2 place, float bounce, float size)
    {
        var it = _row.Add("Crate");
        it.Position = DesignSheet.At(place.X, place.Y);
        var half = CrateSize / 2 * size * DesignSheet.UnitsPerPoint;
        for (var y = 0; y < 20; y++)
        {
            var rope = it.Add("Rope");
            rope.Position = new Vector2(0, 60 + 32 * y) * DesignSheet.UnitsPerPoint;
            rope.Depth = 0.1f;
            rope.Add(new Sprite { Picture = Shown("effects/rope") });
        }
        var box = it.Add("Box");
        box.Scale = new(size);
        var sign = box.Add(new Sprite { Picture = Shown("effects/crate") });
        var collider = box.Add(new BoxCollider
        {
            Size = new Vector2(CrateSize) * DesignSheet.UnitsPerPoint, Bounce = bounce, Friction = 0.3f
        });
        var crate = new Crate(number, it, sign, collider, it.Position, half);
        collider.ContactBegan += contact => Touch(crate, contact);
        return crate;
    }

    void Touch(Crate crate, Contact contact)
    {
        if (contact.Other.Object.Find<RGBall>() is not { ballPhysicallyResolved: false } ball || (HitsOf(ball) & 1 << crate.Number) != 0)
            return;
        var hits = HitsOf(ball) | 1 << crate.Number;
        _hits.RemoveAll(hit => hit.Ball == ball);
        _hits.Add((ball, hits));
        crate.Sign.Picture = Shown("effects/crate-hit");
        crate.Sign.Object.PunchScale(new(0.25f), FromMatchSeconds(0.35f), swings: 2);
        Play(EffectSounds.Knock);
        KnockOn(crate, ball);
        // The judge raises a star when the ball has hit all crates.
        if (MayScore(ball)) _judge.TweenPosition(JudgeSeen, FromMatchSeconds(0.3f)).Ease(Easing.OutBack);
    }

    void KnockOn(Crate crate, RGBall ball)
    {
        const float Rise = 1.3f;
        var place = ball.Object.WorldPosition;
        var goal = Post.GetHoopMiddlePosition();
        foreach (var other in _crates)
            if ((HitsOf(ball) & 1 << other.Number) == 0)
                goal = other.Object.WorldPosition + new Vector2(0, other.Half + RGBall.Radius);
        // Fly high enough to get over the obstacles of other cards.
        var advice = new ShotAdvice();
        foreach (var effect in Side.State.effects) effect.Advise(ref advice);
        var error = (place.X - crate.Object.WorldPosition.X) / (crate.Half + RGBall.Radius);
        ball.rigidBody.Velocity = GameManager.CalculateIdealVelocity(Rise + advice.ExtraHeight,
            goal + new Vector2(error * (LargestError + Tumble * (_crates.Count - 1)), 0) - place);
        // Let the ball pass the crate for a moment, or it would hit the crate again.
        crate.Collider.IsOn = false;
        After(FromMatchSeconds(0.25f), () => crate.Collider.IsOn = IsFxActive);
    }

    int HitsOf(RGBall ball)
    {
        foreach (var (other, hits) in _hits)
            if (other == ball)
                return hits;
        return 0;
    }

    void Forget(RGBall ball) => _hits.RemoveAll(hit => hit.Ball == ball || hit.Ball.IsDestroyed);

    sealed record Crate(int Number, SceneObject Object, Sprite Sign, BoxCollider Collider, Vector2 Place, float Half);
}
