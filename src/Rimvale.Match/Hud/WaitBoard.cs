namespace Rimvale.Match;

/// <summary>
/// The screen while a match is paused for a missing player. The court gets dark, a board shows who is missing and how long the match still
/// waits, and the court's animal sits down on the ball. Everything is animated in real time.
/// </summary>
public sealed class WaitBoard(GameManager match, MatchSide missing) : Component
{
    // Real seconds.
    const float Nightfall = 0.3f;
    const float Rise = 0.35f;
    const float Sink = 0.2f;
    const float AnimalAfter = 2;
    const float Flight = 0.6f;
    const float BetweenDots = 0.5f;
    static readonly float Timeout = (float)RoomProtocol.OpponentTimeout.TotalSeconds;

    const int Order = 2;
    const float RingScale = 2.1f;
    const float Face = 200;

    static readonly TextStyle Heading = TextStyles.Text with { Size = 56, Weight = FontWeight.Bold };
    static readonly TextStyle Number = TextStyles.Heading with { Size = 48, OutlineWidth = 0, ShadowDrop = 0 };

    static readonly string[] Pictures =
        ["kit/panel", "kit/panel-shadow", "kit/shelf-post", "kit/page-dot", "friends/notice-count", "icons/pause", "alerts/mast",
            "alerts/waves", "home/goat"];

    readonly string _text = LocalizationManager.Of(match.Host)
        .GetTextWithOneParameter(missing.IsOwn ? "connecting" : "waiting_opponent", match.gameStartParameters.enemyPlayerName);

    Sprite _evening = null!;

    /// <summary>The objects above the dark layer, which are darkened separately: the cards and the countdown's text.</summary>
    Tint[] _lit = null!;

    Area? _board;
    Sprite _ring = null!;
    SceneObject _count = null!;
    Label _seconds = null!;
    Label _words = null!;
    TextLocalizer _comfort = null!;
    Backdrop? _backdrop;
    SceneObject? _animal;
    SceneObject? _pause;
    double _begin;
    int _shownSeconds = -1;
    int _shownDots = -1;

    public static WaitBoard Open(GameManager match, MatchSide missing) =>
        match.Object.FindAbove<GameSceneHierarchy>()!.GetRoot().Add("Wait").Add(new WaitBoard(match, missing));

    /// <summary>Closes the board and brightens the court again.</summary>
    public void Leave()
    {
        Object.Name = "Leaving";
        IsOn = false;
        _pause?.Destroy();
        SetWakes(true);
        _animal?.TweenWorldPosition(_animal.WorldPosition + new Vector2(-3, 9), Flight).Ease(Easing.InQuad).InRealTime();
        _evening.TweenAlpha(0, Sink).InRealTime();
        foreach (var tint in _lit) tint.TweenColor(Color.White, Sink).InRealTime();
        _board?.Object.TweenPosition(new(0, -900), Sink).Ease(Easing.InQuad).InRealTime();
        Object.TweenScale(1, Flight).InRealTime().Then(Object.Destroy);
    }

    protected override void OnCreated()
    {
        _begin = Clock.RealNow;
        _evening = Object.Add("Evening")
            .Add(new Sprite { Picture = Host.Art["match/still"], SortingOrder = HUDManager.SortingOrder - 1, Alpha = 0 });
        CoverWindow();
        _evening.TweenAlpha(1, Nightfall).InRealTime();
        SetWakes(false);
        _lit = [.. new[] { match.Own.Hand.Object.Parent!, match.gameStartTimer.Object }.Select(static thing =>
            thing.Find<Tint>() ?? thing.Add<Tint>())];
        foreach (var tint in _lit) tint.TweenColor(Color.FromHex("#6C67A8"), Nightfall).InRealTime();
        Run(Build());
    }

    IEnumerator<Wait> Build()
    {
        yield return Wait.For(Host.Art.Load(Pictures.Select(name => Host.Art[name])));
        // If the player's own connection is lost, the goat on the antenna mast hints at the reason.
        if (missing.IsOwn) AddGoat();
        var clock = match.rules.useTugOfWar && match.hudManager.tugOfWarBar is { } rope ? rope.timer : match.hudManager.scoreBoardTimer!;
        var pause = _pause = clock.Face.Add("Pause");
        pause.WorldPosition = clock.Face.WorldPosition + new Vector2(0, 34 * DesignSheet.UnitsPerPoint);
        (pause.Scale, pause.Depth) = (new(0.36f), -0.1f);
        pause.Add(new Sprite { Picture = Host.Art["icons/pause"] });
        BuildBoard();
        Run(BringAnimal());
    }

    /// <summary>Makes the dark layer as large as the window, whose shape can change while the board is open.</summary>
    void CoverWindow() =>
        _evening.Object.Scale = new(MathF.Max(1, MathF.Max(Host.View.Window.X / 2240, Host.View.Window.Y / 1400)));

    protected override void OnFrame()
    {
        CoverWindow();
        if (_board is null) return;
        var waited = (float)(Clock.RealNow - _begin);
        _ring.Fill = Math.Clamp(1 - waited / Timeout, 0, 1);
        var seconds = Math.Max(0, (int)MathF.Ceiling(Timeout - waited));
        if (seconds != _shownSeconds) _seconds.SetText($"{_shownSeconds = seconds}");
        if (seconds == 0 && _count.IsOn) ShowNeutralText();
        var dots = 1 + (int)(waited / BetweenDots) % 3;
        if (dots != _shownDots) _words.Text = _text + new string('.', _shownDots = dots);
    }

    /// <summary>
    /// Replaces the remaining time with a neutral text when it is up. The result of the match isn't known yet: the server may have begun to
    /// count later, or can't be reached.
    /// </summary>
    void ShowNeutralText()
    {
        _count.IsOn = false;
        _comfort.Wording = "waiting_over";
    }

    protected override void OnDestroyed()
    {
        _pause?.IfAlive()?.Destroy();
        foreach (var tint in _lit) tint.IfAlive()?.Color = Color.White;
        _backdrop.IfAlive()?.AnimalReturns();
    }

    /// <summary>
    /// Shows or hides the trails of the balls in the air. They are hidden while the match is paused, because the balls stand still.
    /// </summary>
    void SetWakes(bool areOn)
    {
        foreach (var side in (MatchSide[])[match.Own, match.Opponent])
            foreach (var ball in side.Court.balls)
                ball.Wake.IsOn = areOn && ball.isThrown;
    }

    /// <summary>Adds the goat on the antenna mast, behind the court.</summary>
    void AddGoat()
    {
        var scene = Object.Add("Goat");
        scene.Add(new SortingGroup { SortingOrder = RimvaleGameConstants.backgroundSortingOrder });
        scene.Depth = -1;
        Put("alerts/mast", 1336, 520, 1.3f);
        Put("home/goat", 1326, 203, 1.21f);
        Put("alerts/waves", 1336, 103, 1.3f).TweenAlpha(0.3f, 0.6f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();

        Sprite Put(string picture, float x, float y, float scale)
        {
            var sprite = DesignSheet.Add(scene, picture, x, y);
            sprite.Object.Scale = new(scale);
            return sprite;
        }
    }

    void BuildBoard()
    {
        var screen = Object.Add("Board");
        screen.Add(new Canvas { Order = Order });
        var sheet = screen.Add(new Area());
        sheet.SetSize(View.Size);
        var board = _board = sheet.Part("Board");
        foreach (var x in (float[])[-296, 296])
        {
            board.Picture("match/ball-shadow", 144, 24).At(x, -480);
            board.Picture("kit/shelf-post", 40, 256).At(x, -352);
        }
        board.Picture("kit/panel-shadow", 832, 232).At(0, -292);
        board.Picture("kit/panel", 832, 232).At(0, -280);
        var face = board.Part("Face").At(-268, -244);
        Grow(face.Picture("match/loading-ring"));
        _ring = Grow(face.Picture("match/loading-ring-full"));
        _ring.FillDirection = FillDirection.CounterClockwise;
        var parameters = match.gameStartParameters;
        var picture = missing.IsOwn ? parameters.GetLocalPicture(Host.Art) : parameters.GetEnemyPicture(Host.Art);
        var portrait = face.Portrait(new Faces(Host, picture)[missing.IsOwn ? Mood.Worry : Mood.Blink], Face);
        // The opponent's portrait faces the other way.
        portrait.Object.Scale = new(missing.Direction, 1);
        var count = face.Part("Count").At(92, -80);
        _count = count.Object;
        count.Picture("friends/notice-count", 96, 96);
        _seconds = count.Text("", Number).Sized(80, 60).At(-1, 0);
        _words = board.Text(_text, Heading).Sized(460, 70).At(146, -254);
        _words.Align = Align.Start;
        var comfort = board.Words("waiting_comfort", TextStyles.Small with { Size = 30, Fill = Color.FromHex("#5B5680") })
            .Sized(460, 40).At(146, -316);
        comfort.Align = Align.Start;
        _comfort = comfort.Object.Get<TextLocalizer>();
        board.Object.Position = new(0, -900);
        board.Object.TweenPosition(Vector2.Zero, Rise).Ease(Easing.OutBack).InRealTime();

        static Sprite Grow(Sprite ring)
        {
            ring.Object.Scale = new(RingScale);
            return ring;
        }
    }

    /// <summary>
    /// Lets the court's animal fly from its wall to the player's ball and sit down there, or on the board if no ball is visible.
    /// </summary>
    IEnumerator<Wait> BringAnimal()
    {
        yield return Wait.RealSeconds(AnimalAfter);
        if (Host.Find<Backdrop>() is not { AnimalPlace: { } wall } backdrop) yield break;
        _backdrop = backdrop;
        backdrop.AnimalLeaves();
        var animal = _animal = Object.Add("Animal");
        animal.Add(new Sprite
        {
            Picture = Host.Art[CourtAnimals.GuestOf(Backdrop.Find(Host, match.gameStartParameters))], SortingOrder = HUDManager.SortingOrder
        });
        var ball = match.Own.Court.balls.Find(static ball => ball.Object.IsOn);
        var seat = ball is null ? DesignSheet.At(1160, 706) : ball.Object.WorldPosition + new Vector2(0, 0.8f * RGBall.Radius);
        animal.WorldPosition = wall;
        animal.TweenWorldPosition(seat, Flight).Ease(Easing.InOutQuad).InRealTime();
    }
}
