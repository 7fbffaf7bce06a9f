namespace Rimvale.Match;

/// <summary>
/// The card that turns off the lights for both players and starts a disco. Ball, aim and scores stay bright. Only one disco is open at a
/// time: if a second card of this kind is played meanwhile, its disco opens when the first one has ended.
/// </summary>
[CardKind(CARD_TYPE.CLUBBING)]
public sealed class ClubbingFx : CardFx
{
    const float DarkDepth = -0.55f;
    const float Darkness = 0.52f;

    /// <summary>How much the rim is darkened. It stays brighter than the rest of the court, because players need to see it.</summary>
    const float RimDarkness = 0.25f;

    static readonly Color Night = Color.FromHex("#0E0B33");
    static readonly Color[] Colors = [Color.FromHex("#8BE04E"), Color.FromHex("#3AB4F2"), Color.FromHex("#EF476F"),
        Color.FromHex("#FFC93C"), Color.FromHex("#B06BF5"), Color.FromHex("#2BD9B0")];

    // The position of each laser on the design sheet, the angle around which it swings, and how far it swings to each side, in degrees.
    static readonly (float X, float Y, float Angle, float Sweep)[] Lasers =
        [(60, 1080, 66, 12), (60, 1080, 38, 10), (200, 1080, 24, 8), (1720, 1080, 156, 8), (1860, 1080, 142, 10), (1860, 1080, 114, 12)];

    readonly Sprite[] _lasers = new Sprite[Lasers.Length];
    readonly Sprite[] _beams = new Sprite[2];
    readonly Sprite[] _spots = new Sprite[24];
    SceneObject _lights = null!;
    SceneObject _ball = null!;
    Box _dark = null!;
    Tint? _rim;
    Action? _takeShadesOff;
    float _time;
    bool _isOpen;

    protected override bool targetSideIsOpponent => true;

    protected override bool IsFar => false;

    public override void Advise(ref ShotAdvice advice) => advice.Blur += 0.35f;

    protected override void Build()
    {
        // The disco covers both courts.
        (Object.Layer, Object.Scale, Object.Depth) = (RimvaleGameConstants.localPlayerLayer, Vector2.One, 0);
        var dark = Object.Add("Dark");
        dark.Depth = DarkDepth;
        _dark = dark.Add(new Box { Size = View.Cover * DesignSheet.UnitsPerPoint, Color = Night.WithAlpha(0) });
        _lights = Object.Add("Lights");
        _lights.Depth = DarkDepth - 0.01f;
        var (ceiling, floor) = (AddAnchor(_lights, 1), AddAnchor(_lights, -1));
        for (var i = 0; i < _spots.Length; i++)
        {
            _spots[i] = Light(_lights, "effects/light-spot", Vector2.Zero, Colors[i % Colors.Length], 0.45f);
            _spots[i].Object.Scale = new(0.8f);
        }
        for (var i = 0; i < _beams.Length; i++)
        {
            _beams[i] = Light(ceiling, "effects/light-beam", DesignSheet.At(i == 0 ? 0 : 1920, 0), Colors[i == 0 ? 2 : 1], 0.5f);
            _beams[i].Object.Scale = new(1.6f, 1.5f);
        }
        for (var i = 0; i < Lasers.Length; i++)
            _lasers[i] = Light(floor, "effects/laser", DesignSheet.At(Lasers[i].X, Lasers[i].Y), Colors[i], 0.75f);
        _ball = AddAnchor(Object, 1).Add("Ball");
        _ball.Position = DesignSheet.At(960, 330);
        _ball.Depth = DarkDepth - 0.02f;
        _ball.Add(new Sprite { Picture = Host.Art["effects/disco-ball"] });
        var shades = _ball.Add("Shades");
        (shades.Position, shades.Scale, shades.Depth) = (new(0, 12 * DesignSheet.UnitsPerPoint), new(1.9f), -0.01f);
        shades.Add(new Sprite { Picture = Host.Art["effects/shades"] });
        _ball.IsOn = _lights.IsOn = false;

        // The ball hangs from the upper edge, and the lights shine from the edges.
        static SceneObject AddAnchor(SceneObject parent, int edge)
        {
            var it = parent.Add("Edge");
            it.Add(new EdgeAnchor { Edge = edge });
            return it;
        }

        Sprite Light(SceneObject parent, string picture, Vector2 place, Color color, float alpha)
        {
            var it = parent.Add(picture);
            it.Position = place;
            return it.Add(new Sprite { Picture = Host.Art[picture], Color = color.WithAlpha(alpha), IsAdditive = true });
        }
    }

    protected override void Begin(CardContextData? context) => OpenIfAlone();

    void OpenIfAlone()
    {
        if (IsParty(Game.gsm.LocalPlayerState) || IsParty(Game.gsm.EnemyPlayerState)) return;
        _isOpen = true;
        _dark.TweenAlpha(Darkness, FromMatchSeconds(0.5f));
        // The front of the rim is drawn in front of the dark layer, like the ball. So darken it separately.
        _rim = Game.worldSimulation.basketPost.hoopGroup.foreSpriteRenderer.Object.Add<Tint>();
        _rim.TweenColor(Color.Mix(Color.White, Night, RimDarkness), FromMatchSeconds(0.5f));
        Game.lineDotter.Object.Depth += DarkDepth;
        After(FromMatchSeconds(0.5f), LightUp);
        Play(EffectSounds.LightsOut);

        static bool IsParty(PlayerState side) => side.effects.Exists(static effect => effect is ClubbingFx { _isOpen: true });
    }

    protected override float End()
    {
        if (!_isOpen) return 0;
        _isOpen = false;
        _takeShadesOff?.Invoke();
        Game.lineDotter.Object.Depth -= DarkDepth;
        _rim?.Destroy();
        _lights.TweenScale(new Vector2(1, 0), FromMatchSeconds(0.35f)).Ease(Easing.InQuad);
        foreach (var light in (Sprite[])[.. _lasers, .. _beams, .. _spots]) light.TweenAlpha(0, FromMatchSeconds(0.35f));
        _ball.StopTweens();
        _ball.TweenPosition(_ball.Position + new Vector2(0, 6), FromMatchSeconds(0.4f)).Ease(Easing.InBack);
        _dark.TweenAlpha(0, FromMatchSeconds(0.4f)).Delay(FromMatchSeconds(0.25f));
        return 0.7f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        if (!_isOpen) OpenIfAlone();
        if (!_lights.IsOn) return;
        Host.Sound.Music.GiveWay();
        for (var i = 0; i < _lasers.Length; i++)
            _lasers[i].Object.Rotation = Lasers[i].Angle + Lasers[i].Sweep * MathF.Sin(_time * (0.9f + 0.13f * i) + i * 1.7f);
        for (var i = 0; i < _beams.Length; i++) _beams[i].Object.Rotation = (i == 0 ? 45 : -45) + 12 * MathF.Sin(_time * 0.8f + i);
        var reach = DistanceToEdge / DesignSheet.UnitsPerPoint + 140;
        for (var i = 0; i < _spots.Length; i++)
        {
            // The spots of light wander across the window, as if the disco ball turned.
            var x = 960 - reach + (i * 211 + _time * 90) % (2 * reach);
            _spots[i].Object.Position = DesignSheet.At(x, 380 + i * 167 % 640 + 30 * MathF.Sin(x / 200));
        }
        // The disco ball nods to the beat.
        _ball.Rotation = 5 * MathF.Sin(_time * 2.1f);
    }

    void LightUp()
    {
        if (!IsFxActive) return;
        _lights.IsOn = _ball.IsOn = true;
        UpdateWithDelta(0);
        Arrive(_ball, new(0, 4));
        Loop(EffectSounds.Beat);
        _takeShadesOff = Host.Find<Crowd>()?.Wear(Host.Art["effects/shades"], 0.62f);
    }
}
