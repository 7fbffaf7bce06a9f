namespace Rimvale.Match;

/// <summary>The card that puts the opponent in an attic, where balls bounce off the beam.</summary>
[CardKind(CARD_TYPE.CEILING)]
public sealed class CeilingFx : ObstacleFx
{
    // In points of the design sheet: the height of the beam if the card's value is 0, the width of a piece of the attic, and the distance
    // to the next beam.
    const float Lowest = 276;
    const float Piece = 320;
    const float BeamAbove = 236;

    /// <summary>The height of the collider above the beam's lower edge, in world units.</summary>
    const float Thickness = 3;

    /// <summary>How far above its position the attic is before it comes down, in world units.</summary>
    const float Above = 5;

    SceneObject _attic = null!;
    Sprite _bat = null!;
    Particles _dust = null!;
    float _offset;
    float _asleepIn;

    /// <summary>The height of the beam's lower edge.</summary>
    float Beam => DesignSheet.At(0, Lowest).Y + _offset;

    public override void Advise(ref ShotAdvice advice) => advice.IsLow = true;

    public override void AddExclusionZones(List<ExclusionZone> zones) =>
        zones.Add(new(new(-20, Beam - 2 * RGBall.Radius), new(20, Beam + 10)));

    public override void ConstrainCardValueToRange(float minValue, float maxValue)
    {
        var offset = Math.Clamp(Value, minValue, maxValue);
        if (offset == _offset) return;
        _offset = offset;
        _attic.TweenPosition(new(0, Beam), FromMatchSeconds(0.3f)).Ease(Easing.OutQuad);
    }

    protected override void Build()
    {
        _offset = Value;
        _attic = Object.Add("Attic");
        // Behind the hoop and the balls.
        _attic.Depth = 4;
        // Build more than the view shows, because some windows show more above and beside it. The opponent's attic begins where the
        // player's court ends.
        for (var row = 2; row >= 0; row--)
            for (var x = -4 * Piece; x <= (Side.IsOwn ? 10 : 2.5f) * Piece; x += Piece)
            {
                var piece = _attic.Add("Piece");
                piece.Position = new(DesignSheet.At(x, 0).X, row * BeamAbove * DesignSheet.UnitsPerPoint);
                piece.Add(new Sprite { Picture = Shown("effects/attic") });
            }
        var shadow = _attic.Add("Shadow");
        shadow.Position = new(0, -12 * DesignSheet.UnitsPerPoint);
        shadow.Depth = 0.01f;
        if (Side.IsOwn)
            shadow.Add(new Box
            {
                Size = new(View.Cover.X * DesignSheet.UnitsPerPoint, 24 * DesignSheet.UnitsPerPoint), Color = ScoreBoard.Ink.WithAlpha(0.2f)
            });
        _bat = _attic.Add("Bat").Add(new Sprite { Picture = Shown("effects/bat") });
        // On the player's court, the bat hangs beside the words for the player's shots.
        _bat.Object.Position = new(DesignSheet.At(Side.IsOwn ? 800 : 690, 0).X, 4 * DesignSheet.UnitsPerPoint);
        _bat.Object.Scale = new(1.25f);
        _bat.Object.Depth = -0.1f;
        var dust = _attic.Add("Dust");
        dust.Depth = -5;
        _dust = dust.Add(new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/puff")], EmitterSize = new(1.6f, 0.05f), Direction = (-120, -60),
            Speed = (0.2f, 1), Gravity = new(0, -1.5f), Life = (0.6f, 1.2f),
            Size = (0.25f, 0.6f), Sizes = PuffSizes,
        });
        Block(_attic, new BoxCollider { Size = new(60, Thickness), Offset = new(0, Thickness / 2) });
        _attic.Position = new(0, Beam + Above);
    }

    protected override void Begin(CardContextData? context)
    {
        _attic.TweenPosition(new(0, Beam), FromMatchSeconds(0.45f)).Ease(Easing.OutBounce);
        Play(EffectSounds.Beams);
        After(FromMatchSeconds(0.2f), () => Crumble(0, 10));
    }

    protected override float GoAway()
    {
        _attic.TweenPosition(_attic.Position + new Vector2(0, Above), FromMatchSeconds(0.4f)).Ease(Easing.InBack);
        Play(EffectSounds.Beams, 0.7f);
        return 0.5f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _bat.Object.Rotation = 2.5f * MathF.Sin((float)Clock.Now * 1.8f);
        if (_asleepIn <= 0) return;
        _asleepIn -= gameSeconds;
        if (_asleepIn <= 0) _bat.Picture = Shown("effects/bat");
    }

    protected override void WasHit(SceneObject it, Vector2 place)
    {
        Play(EffectSounds.HollowKnock);
        Crumble(_attic.ToLocal(place).X, 7);
        _bat.Picture = Shown("effects/bat-awake");
        _bat.Object.PunchScale(new(0.12f), FromMatchSeconds(0.4f), swings: 2);
        _asleepIn = FromMatchSeconds(1.4f);
    }

    void Crumble(float x, int puffs)
    {
        _dust.Object.Position = new(x, 0);
        _dust.Burst(puffs);
    }
}
