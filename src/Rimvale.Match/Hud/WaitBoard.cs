namespace Rimvale.Match;

/// <summary>
/// What is seen while everything waits for a player whose line is lost: evening falls, a board tells who is missing and for how long they are
/// waited for, and the court's animal sits down on the ball. All of it moves in real time.
/// </summary>
sealed class WaitBoard(GameManager match, MatchSide missing) : Component
{
    // Real seconds.
    const int Patience = 20;
    const float Nightfall = 0.3f;
    const float Rise = 0.35f;
    const float Sink = 0.2f;
    const float AnimalAfter = 2;
    const float Flight = 0.6f;
    const float BetweenDots = 0.5f;

    const int Order = 2;
    const float RingScale = 2.1f;
    const float Face = 200;

    static readonly TextStyle Heading = TextStyles.Text with { Size = 56, Weight = FontWeight.Bold };
    static readonly TextStyle Number = TextStyles.Heading with { Size = 48, OutlineWidth = 0, ShadowDrop = 0 };

    readonly string _text = LocalizationManager.Of(match.Host).GetText(missing.IsOwn ? "connecting" : "waiting_opponent").Replace("{0}", match.gameStartParameters.enemyPlayerName, StringComparison.Ordinal);

    Sprite _evening = null!;
    Tint _hands = null!;
    Area _board = null!;
    Sprite _ring = null!;
    Label _seconds = null!;
    Label _words = null!;
    Backdrop? _backdrop;
    SceneObject? _animal;
    double _begin;
    int _shownSeconds = -1;
    int _shownDots = -1;

    public static WaitBoard Open(GameManager match, MatchSide missing) =>
        match.Object.FindAbove<GameSceneHierarchy>()!.GetRoot().Add("Wait").Add(new WaitBoard(match, missing));

    /// <summary>The match goes on.</summary>
    public void Leave()
    {
        Object.Name = "Leaving";
        IsOn = false;
        _animal?.TweenWorldPosition(_animal.WorldPosition + new Vector2(-3, 9), Flight).Ease(Easing.InQuad).InRealTime();
        _evening.TweenAlpha(0, Sink).InRealTime();
        _hands.TweenColor(Color.White, Sink).InRealTime();
        _board.Object.TweenPosition(new(0, -900), Sink).Ease(Easing.InQuad).InRealTime();
        _board.Object.TweenScale(1, Flight).InRealTime().Then(Object.Destroy);
    }

    protected override void OnCreated()
    {
        _begin = Clock.RealNow;
        _evening = Object.Add("Evening").Add(new Sprite { Picture = Host.Art["match/still"], SortingOrder = HUDManager.SortingOrder - 1, Alpha = 0 });
        _evening.Object.Scale = new(MathF.Max(1, MathF.Max(Host.View.Window.X / 2240, Host.View.Window.Y / 1400)));
        _evening.TweenAlpha(1, Nightfall).InRealTime();
        _hands = match.Own.Hand.Object.Parent!.Find<Tint>() ?? match.Own.Hand.Object.Parent!.Add<Tint>();
        _hands.TweenColor(Color.FromHex("#6C67A8"), Nightfall).InRealTime();
        BuildBoard();
        Run(BringAnimal());
    }

    protected override void OnFrame()
    {
        var waited = (float)(Clock.RealNow - _begin);
        _ring.Fill = Math.Clamp(1 - waited / Patience, 0, 1);
        var seconds = Math.Max(0, (int)MathF.Ceiling(Patience - waited));
        if (seconds != _shownSeconds) _seconds.SetText($"{_shownSeconds = seconds}");
        var dots = 1 + (int)(waited / BetweenDots) % 3;
        if (dots != _shownDots) _words.Text = _text + new string('.', _shownDots = dots);
    }

    protected override void OnDestroyed()
    {
        _hands.IfAlive()?.Color = Color.White;
        _backdrop.IfAlive()?.AnimalReturns();
    }

    void BuildBoard()
    {
        var screen = Object.Add("Board");
        screen.Add(new Canvas { Order = Order });
        var sheet = screen.Add(new Area());
        sheet.SetSize(View.Size);
        _board = sheet.Part("Board");
        foreach (var x in (float[])[-296, 296])
        {
            _board.Picture("match/ball-shadow", 144, 24).At(x, -480);
            _board.Picture("kit/shelf-post", 40, 256).At(x, -352);
        }
        _board.Picture("kit/panel-shadow", 832, 232).At(0, -292);
        _board.Picture("kit/panel", 832, 232).At(0, -280);
        var face = _board.Part("Face").At(-268, -244);
        Grow(face.Picture("match/loading-ring"));
        _ring = Grow(face.Picture("match/loading-ring-full"));
        _ring.FillDirection = FillDirection.Clockwise;
        var order = match.gameStartParameters;
        var picture = missing.IsOwn ? order.localPicture ?? Host.Art["portraits/ball"] : order.enemyPicture ?? Host.Art["portraits/otto"];
        var portrait = face.Portrait(new Faces(Host, picture)[missing.IsOwn ? Mood.Worry : Mood.Blink], Face, hasFrame: false);
        // Opponents look to the other side.
        portrait.Object.Scale = new(missing.Direction, 1);
        var count = face.Picture("friends/notice-count", 96, 96);
        count.At(92, -80);
        _seconds = face.Text("", Number).Sized(80, 60).At(91, -80);
        _words = _board.Text(_text, Heading).Sized(460, 70).At(146, -254);
        _words.Align = Align.Start;
        var comfort = _board.Words("waiting_comfort", TextStyles.Small with { Size = 30 }).Sized(460, 40).At(146, -316);
        comfort.Align = Align.Start;
        _board.Object.Position = new(0, -900);
        _board.Object.TweenPosition(Vector2.Zero, Rise).Ease(Easing.OutBack).InRealTime();

        static Sprite Grow(Sprite ring)
        {
            ring.Object.Scale = new(RingScale);
            return ring;
        }
    }

    /// <summary>It flies from its wall to the player's ball and sits down, or on the board if no ball is seen.</summary>
    IEnumerator<Wait> BringAnimal()
    {
        yield return Wait.RealSeconds(AnimalAfter);
        _backdrop = Host.Find<Backdrop>();
        _backdrop?.AnimalLeaves();
        var scenery = Backdrop.Find(Host, match.gameStartParameters);
        var animal = _animal = Object.Add("Animal");
        animal.Add(new Sprite { Picture = Host.Art[$"results/guest-{CourtAnimals.Of(scenery[(scenery.LastIndexOf('/') + 1)..])}"], SortingOrder = HUDManager.SortingOrder });
        var ball = match.Own.Court.balls.Find(static ball => ball.Object.IsOn);
        var seat = ball is null ? DesignSheet.At(1160, 706) : ball.Object.WorldPosition + new Vector2(0, 0.8f * RGBall.Radius);
        animal.WorldPosition = _backdrop?.AnimalPlace ?? DesignSheet.At(1040, 760);
        animal.TweenWorldPosition(seat, Flight).Ease(Easing.InOutQuad).InRealTime();
    }
}
