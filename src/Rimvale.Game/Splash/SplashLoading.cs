using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The splash screen: a valley in the evening, with a string of lights below the game's name. One light after the other turns
/// on while the ball rises.
/// </summary>
public sealed class SplashLoading : Component, IUIParent
{
    const string Folder = "splash";
    const float LogoScale = 1.25f;
    const int Bulbs = 19;
    const float BallClimb = 40;
    const float BallTurn = 20;
    const float GoatNod = 6;

    // The wire that carries the lights, in points of the design sheet.
    const float WireLeft = 428;
    const float WireRight = 1492;
    const float WireTop = 688;
    const float WireSag = 116;
    const float FirstBulb = 456;
    const float BulbStep = 56;

    readonly List<(SceneObject Light, Sprite Glow)> _bulbs = [];
    SceneObject _ball = null!;
    SceneObject _goatHead = null!;
    Label ProgressIndicator = null!;
    Vector2 _ballStart;
    int _lit;
    float _value;
    float _startValue;
    float _endValue;
    float _duration;
    float _activeTime;
    bool _run;
    Action? _onFirstSceneReadyToLoad;

    /// <summary>
    /// The duration of the whole progress animation, in real seconds. The start itself takes about as long, so the animation hardly delays
    /// it.
    /// </summary>
    public float maxProgressDuration { get; init; } = 0.4f;

    /// <summary>Builds the splash in a scene.</summary>
    public static SplashLoading Build(SceneObject scene)
    {
        scene.Add("Camera").Add(new Camera { Width = GameHost.ScreenWidth });
        var valley = scene.Add("Valley").Add(new Scenery { Folder = Folder });
        return scene.Screen("Splash").Object.Add(new SplashLoading { Valley = valley });
    }

    /// <summary>Begins to load the images before the scene opens.</summary>
    public static IEnumerator<Wait> LoadArt(Host host)
    {
        host.Art.UploadsInOneFrame = true;
        Scenery.Load(host, Folder);
        host.Art.Load([host.Art["home/logo"]], LogoScale);
        host.Art.Load(
            ((string[])["splash/goat", "splash/goat-head", "home/bulb", "home/bulb-lit", "home/bulb-glow"]).Select(name => host.Art[name]));
        yield break;
    }

    /// <summary>The background, which includes the ball.</summary>
    public required Scenery Valley { get; init; }

    /// <param name="onFirstSceneReadyToLoad">Called once, when the progress animation has reached its target.</param>
    public void Init(Action onFirstSceneReadyToLoad) => _onFirstSceneReadyToLoad = onFirstSceneReadyToLoad;

    /// <summary>Animates the progress from its current value to a percentage.</summary>
    public void SetProgress(float percent)
    {
        (_startValue, _endValue, _activeTime, _run) = (_value, percent / 100, 0, true);
        _duration = maxProgressDuration * MathF.Abs(_endValue - _startValue);
    }

    /// <summary>Shows why the game can't go on, until the splash closes.</summary>
    public void ShowReason(Wording why)
    {
        ProgressIndicator.Object.IsOn = false;
        var plate = this.Part("Reason").At(0, -348);
        plate.Picture("kit/tile-dusk").Filling();
        var words = plate.Words(why, TextStyles.TextOnDark);
        plate.Object.Add(new FitText { Label = words, Padding = new(96, 48), MaxWidth = 1200 });
    }

    protected override void OnCreated()
    {
        _ball = Valley.Object.Find("ball")!;
        _ballStart = _ball.Position - new Vector2(0, 0.42f * BallClimb * DesignSheet.UnitsPerPoint);
        AddLights();
        var goat = this.Picture("splash/goat").OnSheet(1440, 436);
        goat.Object.Scale = new(-0.9f, 0.9f);
        AddHead(goat);
        this.Picture("home/logo").At(0, -60).Object.Scale = new(LogoScale);
        ProgressIndicator = this.Text("0", TextStyles.Heading with { TabularDigits = true }).At(0, 540 - 755);
        Show(0);
    }

    protected override void OnFrame()
    {
        if (_run) Move();
        else if (_lit == Bulbs) Flicker();
    }

    /// <summary>Lets the last light flicker, to show that the game is still loading.</summary>
    void Flicker()
    {
        var time = (float)Clock.RealNow;
        _bulbs[^1].Glow.Alpha = 0.6f + 0.4f * MathF.Sin(23 * time) * MathF.Sin(7 * time);
    }

    static Vector2 OnWire(float x)
    {
        var part = (x - WireLeft) / (WireRight - WireLeft);
        return new(x - View.Size.X / 2, View.Size.Y / 2 - WireTop - 4 * WireSag * part * (1 - part));
    }

    void Move()
    {
        _activeTime += Clock.RealDelta;
        Show(float.Lerp(_startValue, _endValue, _duration > 0 ? Math.Min(1, _activeTime / _duration) : 1));
        if (_activeTime < _duration) return;
        _run = false;
        var callback = _onFirstSceneReadyToLoad;
        _onFirstSceneReadyToLoad = null;
        callback?.Invoke();
    }

    void Show(float value)
    {
        _value = value;
        ProgressIndicator.Text = ((int)(value * 100 + 0.001f)).ToString(CultureInfo.CurrentCulture);
        _ball.Position = _ballStart + new Vector2(0, value * BallClimb * DesignSheet.UnitsPerPoint);
        _ball.Rotation = (value - 0.42f) * BallTurn;
        _goatHead.Rotation = -value * GoatNod;
        for (; _lit < MathF.Round(value * Bulbs); _lit++) Light(_lit);
    }

    void Light(int bulb)
    {
        var (light, glow) = _bulbs[bulb];
        light.IsOn = true;
        light.Scale = new(0.4f);
        light.TweenScale(1, 0.2f).Ease(Easing.OutBack).InRealTime();
        glow.TweenAlpha(1, 0.2f).InRealTime();
    }

    void AddHead(Sprite goat)
    {
        var (body, head) = (goat.Picture!, Host.Art["splash/goat-head"]);
        _goatHead = goat.Object.Add("Head");
        _goatHead.Position = head.Pivot - body.Pivot;
        _goatHead.Add(new Sprite { Picture = head });
    }

    void AddLights()
    {
        var places = Enumerable.Range(0, Bulbs).Select(static bulb => OnWire(FirstBulb + bulb * BulbStep)).ToList();
        // Add all glows first, so that they light up the town but not the other bulbs.
        var glows = places.ConvertAll(place => Put("home/bulb-glow", place));
        this.Part("Wire").Object.Add(new Line
        {
            Width = 6,
            Color = Palette.Ink,
            Points = [.. Enumerable.Range(0, 33).Select(static step => OnWire(float.Lerp(WireLeft, WireRight, step / 32f)))],
        });
        for (var i = 0; i < Bulbs; i++)
        {
            Put("home/bulb", places[i]);
            var light = Put("home/bulb-lit", places[i]).Object;
            light.IsOn = false;
            glows[i].Alpha = 0;
            _bulbs.Add((light, glows[i]));
        }

        Sprite Put(string picture, Vector2 place)
        {
            var sprite = this.Picture(picture);
            sprite.Object.Position = place;
            return sprite;
        }
    }
}
