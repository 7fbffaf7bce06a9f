namespace Rimvale.Match;

/// <summary>
/// The control strip of a replay, drawn as the lower edge of a television. It has buttons for the speed and for closing the replay.
/// </summary>
public sealed class ReplayMenu(GameManager match) : Component
{
    const string Set = "replay/set";
    const string Key = "kit/tile-dusk";
    const string ChosenKey = "kit/tile-gold";
    const string Sign = "kit/notice-badge-wide";
    const float RoomInSign = 200;

    static readonly int[] Speeds = [1, 2, 4];
    static readonly TextStyle Number = TextStyles.Heading with { Size = 40 };
    static readonly TextStyle SignText = TextStyles.Heading with { Size = 26, OutlineWidth = 4, ShadowDrop = 3 };

    readonly Sprite[] _keys = new Sprite[Speeds.Length];
    Area _sheet = null!;
    Button _close = null!;
    bool _didPressClose;
    bool _hasEnded;

    GameManagerReplayDriver Driver => match.replayDriver!;

    public static ArtLoad LoadArt(Host host) =>
        host.Art.Load(((string[])[Set, Key, ChosenKey, Sign, "kit/button-danger", "kit/button-danger-pressed", "kit/button-disabled",
            "icons/cross"]).Select(name => host.Art[name]));

    protected override void OnCreated()
    {
        Object.Add(new Canvas());
        Object.Add(new TouchReceiver());
        var sheet = _sheet = Object.Add(new Area());
        KeepToEdge();
        var strip = sheet.Part("Strip", 624, 120).AtBottom(16);
        strip.TakesTouches = true;
        strip.Picture(Set).Filling(0, 10, 0, -10).Color = ScoreBoard.Ink.WithAlpha(0.35f);
        strip.Picture(Set).Filling();
        for (var i = 0; i < Speeds.Length; i++)
        {
            var speed = Speeds[i];
            var key = strip.Part($"{speed}x", 120, 88).AtLeft(24 + 136 * i);
            _keys[i] = key.Picture(Key).Filling();
            key.Text($"{speed}×", Number).Filling(0, 0, 0, 8);
            key.MakeButton(() => SetSpeed(speed)).Repeats = true;
        }
        _close = strip.DangerButton("", Close).Sized(160, 88).AtRight(24);
        _close.IsCloseButton = true;
        _close.Face!.Get<Area>().Picture("icons/cross", 56, 56);

        var sign = strip.Part("Sign");
        sign.Picture(Sign).Filling();
        var words = sign.Words("replay_sign", SignText);
        sign.Sized(MathF.Min(words.Measure().X, RoomInSign) + 40, 52);
        words.Filling(16, 0, 16, 6);
        sign.AtTopLeft(20, -40);
        sign.Object.Rotation = 4;
        // Hide the zones' numbers, because the control strip would partly cover them.
        match.courtPack.PointAreas.Numbers.IsOn = false;
        SetSpeed(Speeds[0]);
    }

    protected override void OnFrame()
    {
        KeepToEdge();
        if (Host.Focus.WentBack) Close();
        // The replay closes by itself at its end, so disable the button just before.
        if (_close.IsEnabled && Driver.IsReplayAlmostOver) _close.IsEnabled = false;
        if (_hasEnded || !match.gsm.DidGameEnd()) return;
        // The match has ended. Show its result at normal speed, even if the replay was faster.
        _hasEnded = true;
        SetSpeed(Speeds[0]);
    }

    /// <summary>Keeps the strip at the lower edge of the window, like the cards of both players.</summary>
    void KeepToEdge()
    {
        var size = View.Size with { Y = MathF.Max(View.Size.Y, Host.View.Window.Y) };
        if (_sheet.Size != size) _sheet.SetSize(size);
    }

    void SetSpeed(int speed)
    {
        Driver.Speed = speed;
        for (var i = 0; i < Speeds.Length; i++) _keys[i].Picture = Host.Art[Speeds[i] == speed ? ChosenKey : Key];
    }

    void Close()
    {
        if (_didPressClose || Driver.IsReplayAlmostOver) return;
        _didPressClose = true;
        Run(Leave());
    }

    /// <summary>Closes the replay. This waits until the match has loaded, because the next screen isn't set earlier.</summary>
    IEnumerator<Wait> Leave()
    {
        yield return Wait.Until(() => match.gameLoaded);
        match.animationManager.GoOn();
    }
}
