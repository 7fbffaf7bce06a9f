/*
 * Keeps a row of airships drifting across the court as obstacles. Begin launches the first; after
 * that UpdateWithDelta moves them all, destroys those that are out of view and calls Launch
 * whenever the countdown runs out. Launch builds a ship, gives it a collider and adds it to
 * _blimps, the list that the movement and GoAway work through.
 */
namespace Rimvale.Match;

/// <summary>The card that sends airships through the opponent's shots, one after the other.</summary>
[CardKind(CARD_TYPE.BLIMP)]
public sealed class BlimpFx : ObstacleFx
{
    // In points of the design sheet.
    const float StartX = 590;
    const float Height = 336;

    const float Size = 0.78f;

    /// <summary>The X from which the airships are out of view, in world units.</summary>
    const float OutOfSight = 14;

    static readonly string[] Kinds = ["effects/blimp", "effects/blimp-pig", "effects/blimp-trout"];

    readonly List<SceneObject> _blimps = [];
    int _launched;
    /// <summary>
    /// Game seconds until the next launch. Launch adds the pause to it instead of setting it.
    /// </summary>
    float _untilNext;
    float _time;

    /// <summary>The match seconds between two airships.</summary>
    float Pause => Card.cardData.cVL is [_, var pause, ..] ? pause : 3;

    public override void Advise(ref ShotAdvice advice) => advice.ExtraHeight += 1;

    /// <summary>
    /// The zone begins 2 units left of the launch point and 130 sheet points below the flight line,
    /// as Y grows downwards on the sheet.
    /// </summary>
    public override void AddExclusionZones(List<ExclusionZone> zones) =>
        zones.Add(new(new(DesignSheet.At(StartX, 0).X - 2, DesignSheet.At(0, Height + 130).Y), new(20, 20)));

    protected override void Begin(CardContextData? context)
    {
        Launch();
        Play(EffectSounds.BrassBand, 0.7f);
    }

    protected override float GoAway()
    {
        foreach (var blimp in _blimps)
        {
            blimp.StopTweens();
            blimp.TweenScale(0, FromMatchSeconds(0.45f)).Ease(Easing.InBack);
            blimp.TweenRotation(70, FromMatchSeconds(0.45f)).Ease(Easing.InQuad);
        }
        Play(EffectSounds.AirOut);
        return 0.5f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        // Runs backwards, because RemoveAt moves the later ships down by one index.
        for (var i = _blimps.Count - 1; i >= 0; i--)
        {
            var blimp = _blimps[i];
            var x = blimp.Position.X + Value * gameSeconds;
            // The height is worked out afresh from the flight line, so the bobbing can't add up to
            // a drift. Having x in the sine makes ships at different places bob out of step.
            blimp.Position = DesignSheet.At(0, Height) with { X = x } + new Vector2(0, 0.06f * MathF.Sin(_time * 1.7f + x));
            if (x < OutOfSight) continue;
            _blimps.RemoveAt(i);
            blimp.Destroy();
        }
        // An overshoot carries over: at -0.02 the next wait is 0.02 shorter, which keeps the
        // launches evenly spaced.
        _untilNext -= gameSeconds;
        if (_untilNext <= 0) Launch();
    }

    protected override void WasHit(SceneObject it, Vector2 place)
    {
        Play(EffectSounds.BalloonSqueak);
        it.PunchScale(new(0.1f, -0.14f), FromMatchSeconds(0.5f), swings: 3);
        it.PunchRotation(place.X < it.WorldPosition.X ? -8 : 8, FromMatchSeconds(0.6f), swings: 2);
    }

    void Launch()
    {
        _untilNext += FromMatchSeconds(Pause);
        var blimp = Object.Add("Blimp");
        blimp.Position = DesignSheet.At(StartX, Height);
        blimp.Depth = -0.4f - 0.01f * _launched;
        blimp.Scale = new(0.05f);
        var hull = blimp.Add("Hull");
        hull.Scale = new(Size);
        // The depth above uses the same number before it goes up. The fourth ship has number 3, so
        // its depth is -0.43 and its picture is the first again.
        hull.Add(new Sprite { Picture = Shown(Kinds[_launched++ % Kinds.Length]) });
        var flags = blimp.Add("Flags");
        (flags.Position, flags.Depth) = (new Vector2(-110 * Size, -4) * DesignSheet.UnitsPerPoint, 0.1f);
        flags.Add(new Sprite { Picture = Shown("effects/blimp-flags") });
        // A child of the first flags, so it unfurls with them and needs no Size factor of its own.
        var more = flags.Add("More");
        more.Position = new(-130 * DesignSheet.UnitsPerPoint, 0);
        more.Add(new Sprite { Picture = Shown("effects/blimp-flags") });
        // The flags unfurl later, when there is space for them in front of the hoop.
        flags.Scale = new(0, Size);
        flags.TweenScale(Size, FromMatchSeconds(1)).Delay(FromMatchSeconds(1));
        // The collider sits on the ship, not on the scaled hull, so its radii need Size: 106
        // points become about 83.
        Block(blimp,
            new PolygonCollider { Points = Ellipse(106 * Size * DesignSheet.UnitsPerPoint, 49 * Size * DesignSheet.UnitsPerPoint) });
        _blimps.Add(blimp);
        blimp.TweenScale(1, FromMatchSeconds(0.5f)).Ease(Easing.OutBack);
        Play(EffectSounds.BlowUp, 0.7f);
    }
}
