namespace Rimvale.Match;

/// <summary>
/// The slingshot: two bands from the waiting ball to a grip that the player pulls back, and an arc that shows the power. After a throw the
/// grip snaps back.
/// </summary>
public sealed class PowerBar : Component
{
    const float SnapTime = 0.1f;
    const int ArcParts = 5;
    const float ShortestPull = 0.5f;

    // The distance of each band from the middle line, at the ball and at the grip, in points.
    const float WidthAtBall = 52;
    const float WidthAtGrip = 14;

    // The widths of a band's dark line and of the narrower line on top of it, in points.
    const float BandWidth = 17;
    const float InnerBandWidth = 6;

    static readonly Color Ink = Color.FromHex("#14213D");
    static readonly Color Band = Color.FromHex("#FFF8EC");
    static readonly Color Strained = Color.FromHex("#FFC93C");
    static readonly Color Strongest = Color.FromHex("#EF476F");

    /// <summary>
    /// The width of a band along its length, as factors, for pulls from the weakest to the strongest. A strong pull makes the middle thin.
    /// </summary>
    static readonly Curve[] Thinning =
        [.. Enumerable.Range(0, 11).Select(static step => new Curve((0, 1), (0.5f, 1 - 0.06f * step), (1, 1)))];

    AimConfig _aimConfig = null!;
    GamePlayAudioManager _audioManager = null!;
    GamePlayResourceManager _resourceManager = null!;
    Vector2 _startPos;
    Vector2 _deltaPos;
    int _arcParts;

    /// <summary>Real seconds since the grip was released, or -1 if it isn't snapping back.</summary>
    float _currentSnapTime = -1;

    /// <summary>The ring around the ball that holds the bands.</summary>
    public required SceneObject Ring { get; init; }

    /// <summary>The parent of the bands, the grip and the arc.</summary>
    public required SceneObject Sling { get; init; }

    /// <summary>Both bands. Each is drawn as a wide dark line and a narrower one on top.</summary>
    public required IReadOnlyList<(Line Edge, Line Inner)> Bands { get; init; }

    /// <summary>The grip at the pulled end.</summary>
    public required SceneObject endBall { get; init; }

    /// <summary>The arc around the grip, which turns with the pull.</summary>
    public required SceneObject whiteDirection { get; init; }

    /// <summary>The segments of the arc, from the weakest to the strongest pull.</summary>
    public required IReadOnlyList<Sprite> arcParts { get; init; }

    public static PowerBar Build(SceneObject scene)
    {
        var it = scene.Add("PowerBar");
        // Behind the ball, and in front of most other things on the court.
        it.Depth = -0.8f;
        var ring = it.Add("Ring");
        ring.Depth = -0.01f;
        ring.Add(new Sprite { Picture = Art("loading-ring") });
        ring.Add(new Sprite { Picture = Art("loading-ring-full") });
        var sling = it.Add("Sling");
        var bands = new[] { AddBand(), AddBand() };
        var arc = sling.Add("Arc");
        arc.Add(new Sprite { Picture = Art("power-arc") });
        var parts = Enumerable.Range(1, ArcParts).Select(part => arc.Add(new Sprite { Picture = Art($"power-arc-{part}") })).ToArray();
        var grip = sling.Add("Grip");
        grip.Add(new Sprite { Picture = Art("aim-grip") });
        it.IsOn = false;
        return it.Add(new PowerBar { Ring = ring, Sling = sling, Bands = bands, endBall = grip, whiteDirection = arc, arcParts = parts });

        Picture Art(string name) => it.Host.Art[$"match/{name}"];

        (Line, Line) AddBand() =>
            (AddLine(BandWidth, Ink), AddLine(InnerBandWidth, Band));

        Line AddLine(float width, Color color) => sling.Add("Band").Add(new Line
        {
            Points = [default, default],
            Width = width * DesignSheet.UnitsPerPoint,
            Color = color,
        });
    }

    public void Init(AimConfig aimConfig, GamePlayAudioManager audioManager, GamePlayResourceManager resourceManager) =>
        (_aimConfig, _audioManager, _resourceManager) = (aimConfig, audioManager, resourceManager);

    /// <param name="ball">Where the ball is.</param>
    /// <param name="pull">The offset of the grip from the ball.</param>
    public void StartPull(Vector2 ball, Vector2 pull)
    {
        if (!_aimConfig.usePowerBar) return;
        _currentSnapTime = -1;
        _arcParts = 0;
        _startPos = ball;
        Object.IsOn = true;
        UpdatePull(pull);
    }

    public void UpdatePull(Vector2 pull)
    {
        _deltaPos = pull;
        if (Object.IsOn) Refresh(_startPos + pull);
    }

    /// <summary>Lets the grip snap back.</summary>
    public void BallThrown()
    {
        if (Object.IsOn && _currentSnapTime < 0) _currentSnapTime = 0;
    }

    protected override void OnFrame()
    {
        if (_currentSnapTime < 0) return;
        _currentSnapTime += Clock.RealDelta;
        if (_currentSnapTime < SnapTime)
        {
            Refresh(Vector2.Lerp(_startPos + _deltaPos, _startPos, _currentSnapTime / SnapTime));
            return;
        }
        _currentSnapTime = -1;
        Object.IsOn = false;
    }

    void Refresh(Vector2 grip)
    {
        var longest = MathF.Max(_aimConfig.maxPowerBarLength, ShortestPull + 0.01f);
        var shortest = MathF.Max(_aimConfig.minPowerBarLength, ShortestPull);
        var strain = Math.Clamp((_deltaPos.Length() - shortest) / (longest - shortest), 0, 1);
        Ring.Position = _startPos;
        Sling.IsOn = _deltaPos != Vector2.Zero;
        if (!Sling.IsOn) return;
        endBall.Position = whiteDirection.Position = grip;

        var way = Vector2.Normalize(_deltaPos);
        whiteDirection.Rotation = float.RadiansToDegrees(MathF.Atan2(way.Y, way.X));
        var across = new Vector2(-way.Y, way.X) * DesignSheet.UnitsPerPoint;
        var color = _aimConfig.useColoredPowerBar ? ColorOf(strain) : Band;
        for (var i = 0; i < Bands.Count; i++)
        {
            var side = across * (i == 0 ? 1 : -1);
            Stretch(Bands[i].Edge, side);
            Stretch(Bands[i].Inner, side);
            Bands[i].Inner.Color = color;
        }
        ShowPower((int)MathF.Ceiling(strain * ArcParts));

        void Stretch(Line band, Vector2 side)
        {
            (band.Points[0], band.Points[1]) = (_startPos + side * WidthAtBall, grip + side * WidthAtGrip);
            band.Widths = Thinning[(int)(strain * (Thinning.Length - 1))];
        }
    }

    static Color ColorOf(float strain) =>
        strain < 0.5f ? Color.Mix(Band, Strained, strain * 2) : Color.Mix(Strained, Strongest, strain * 2 - 1);

    void ShowPower(int parts)
    {
        if (parts == _arcParts && arcParts[0].Alpha > 0 == parts > 0) return;
        for (var i = 0; i < ArcParts; i++) arcParts[i].Alpha = i < parts ? 1 : 0;
        // Play a sound when more segments light up. The stronger the pull, the higher the sound.
        if (parts > _arcParts) _audioManager.PlayOneShotSFX(_resourceManager.AimPull[parts - 1]);
        _arcParts = parts;
    }
}
