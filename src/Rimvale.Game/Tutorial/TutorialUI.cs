namespace Rimvale.Game;

/// <summary>
/// The overlay of a lesson in the menu. The screen is dark except for one control, which the coach explains. If a hand points at the
/// control, the player must press the control, and nothing else can be touched. Otherwise, a tap anywhere continues.
/// </summary>
public sealed class TutorialUI(MainGameHandler game) : Component, IUIParent, ITouchShape, IPointerClick, IKeyStroke
{
    /// <summary>The time after which a new step accepts a tap, in real seconds.</summary>
    const float FirstTap = 0.5f;

    /// <summary>The minimum time between two taps, in real seconds.</summary>
    const float BetweenTaps = 0.2f;

    /// <summary>The time after which a step shows that the player has to tap, in real seconds.</summary>
    const float HintAfter = 3;

    /// <summary>The time for which the coach waits for the next step before he leaves, in seconds.</summary>
    const float StaysFor = 0.4f;

    /// <summary>The time in which the overlay disappears at the end of the lesson, in real seconds.</summary>
    const float Leaving = 0.15f;

    /// <summary>The time for which a control must stay in its place before it is pointed at, in real seconds.</summary>
    const float Rest = 0.2f;

    // Distances, in points.
    const float Margin = 16;
    const float MarginBelow = 24;
    const float BesideHole = 24;
    const float Edge = 16;

    /// <summary>The width of the hand to the right of the point on which it taps.</summary>
    const float HandWidth = 156;

    TutorialStep? _step;
    Func<Area?>? _place;
    Spot? _shownAt;
    Spot? _seenAt;
    double _seen;
    DarkLayer _dark = null!;
    CoachBoard _coach = null!;
    TapHand _hand = null!;
    IDisposable? _focus;
    double _shown;

    /// <summary>Finds an area that the coach doesn't cover if there is space elsewhere.</summary>
    public Func<Area?>? Spared { get; set; }

    /// <summary>Raised when the player taps during a step that has no control to press.</summary>
    public event Action? Tapped;

    /// <summary>Whether a hand points at the control.</summary>
    bool HasHand => _step is { objectPosition: var place } && place != Vector2.Zero;

    public static TutorialUI Build(MainGameHandler game, SceneObject scene)
    {
        var it = scene.Add(nameof(TutorialUI));
        it.Add(new Canvas { Order = CanvasOrder.Lessons });
        it.Add(new TouchReceiver());
        it.Add(new Area { TakesTouches = true }).SetSize(View.Cover);
        return it.Add(new TutorialUI(game));
    }

    /// <summary>Shows a step of a lesson.</summary>
    /// <param name="place">
    /// Finds the area that the step explains. It is called in every frame, and the step appears once the area is visible and has stopped
    /// moving. If null, the coach is in the middle of the screen.
    /// </param>
    public void ExecuteGatchaTutorial(TutorialStep step, Func<Area?>? place)
    {
        (_step, _place, _shownAt, _seenAt) = (step, place, null, null);
        if (place is null) Show(null);
    }

    /// <summary>Ends the current step. Nothing can be touched until the next one. If that follows soon, the coach stays visible.</summary>
    public void DismissTutorialView()
    {
        (_step, _place, _shownAt) = (null, null, null);
        _hand.Leave();
        After(StaysFor, () =>
        {
            if (_shownAt is not null) return;
            _coach.Leave();
            _dark.CloseHole();
        });
    }

    /// <summary>Destroys the overlay after a short animation. From now on, it doesn't block touches.</summary>
    public void Leave()
    {
        Object.Get<Area>().SubtreeIgnoresTouches = true;
        _hand.Leave();
        _coach.Leave();
        _dark.FadeOut(Leaving);
        Host.Routines.Start(Object, End());

        IEnumerator<Wait> End()
        {
            yield return Wait.RealSeconds(Leaving);
            Object.Destroy();
        }
    }

    // Touches inside the hole reach the control below it.
    public bool Takes(Vector2 point) =>
        !(HasHand && _shownAt is { } hole && Vector2.Abs(point - hole.Middle) is var away && away.X <= hole.Size.X / 2
            && away.Y <= hole.Size.Y / 2);

    public void OnPointerClick(Pointer pointer) => Tap();

    public bool OnKeyStroke(Stroke stroke)
    {
        if (_step is null || HasHand || stroke.Key is not (Key.Enter or Key.Space)) return false;
        Tap();
        return true;
    }

    protected override void OnCreated()
    {
        _dark = DarkLayer.Build(Object);
        _coach = CoachBoard.Build(this);
        _hand = TapHand.Build(Object);
        DisposeAtEnd(game.Holds.lockBackBtnAction.Take());
        TakeKeys();
    }

    protected override void OnFrame()
    {
        if (_step is null) return;
        if (!HasHand && _shownAt is not null && Clock.RealNow - _shown > HintAfter) _coach.ShowHint();
        if (_place is null) return;
        // Wait until the control is visible and has stopped moving.
        var place = Find(_place);
        if (place != _seenAt) (_seenAt, _seen) = (place, Clock.RealNow);
        else if (place is { } rest && place != _shownAt && Clock.RealNow - _seen > Rest) Show(rest);
    }

    /// <summary>Gives the lesson the keyboard focus. Otherwise a screen that has opened since the last step would have it.</summary>
    void TakeKeys()
    {
        Release(_focus);
        _focus = DisposeAtEnd(Host.Focus.BeginScope(Object));
    }

    Spot? Find(Func<Area?>? find)
    {
        if (find?.Invoke() is not { Object.IsActiveInHierarchy: true } area) return null;
        var (middle, scale) = (Object.ToLocal(area.Object.ToWorld(area.Center)), area.Object.WorldScale);
        // Round the position, so that the tiny changes at the end of an animation don't count as movement.
        var spot = new Spot(Vector2.Round(middle), Vector2.Round(area.Size * Vector2.Abs(scale)));
        // A control that hasn't popped up yet has no size.
        return spot.Size is { X: > 0, Y: > 0 } ? spot : null;
    }

    void Show(Spot? control)
    {
        _shownAt = control ?? default;
        _shown = Clock.RealNow;
        TakeKeys();
        _dark.FadeIn();
        if (control is not { } it)
        {
            _dark.CloseHole();
            Speak(float.MaxValue, static _ => (new(0, -CoachBoard.CoachHeight / 2), false));
            return;
        }
        var hole = new Spot(it.Middle - new Vector2(0, (MarginBelow - Margin) / 2),
            it.Size + new Vector2(2 * Margin, Margin + MarginBelow));
        _dark.OpenHole(hole.Middle, hole.Size);
        var finger = it.Middle + it.Size * _step!.objectPosition;
        var taken = HasHand ? finger.X + HandWidth : hole.Middle.X;
        var (left, right) = FindRoom(hole, taken);
        Speak(Math.Max(left, right), board => PlaceBoard(hole, board, taken, HasHand ? 0 : CoachBoard.HintHeight, Find(Spared)));
        if (HasHand) _hand.PointAt(finger);
    }

    /// <summary>Lets the coach say the text of the step. If his place changes, he leaves and arrives again.</summary>
    /// <param name="room">The maximum width of the coach's board.</param>
    /// <param name="findPlace">Returns the middle of a board of the given size, and whether the coach looks to the left.</param>
    void Speak(float room, Func<Vector2, (Vector2 Middle, bool LooksLeft)> findPlace)
    {
        var before = _coach.Object.Position;
        _coach.Say(game.GetText(_step!.keyIdentifier), room);
        var (middle, looksLeft) = findPlace(_coach.Size);
        if (middle != before)
        {
            _coach.Leave();
            _coach.Say(_coach.Text, room);
        }
        _coach.Place(middle, looksLeft);
    }

    /// <summary>Returns how wide the coach's board can be to the left and to the right of the hole.</summary>
    /// <param name="hole">The area that must stay visible.</param>
    /// <param name="taken">
    /// The X position of the right edge of the hand that points at the control. Without a hand, the X position of the hole's middle.
    /// </param>
    static (float Left, float Right) FindRoom(Spot hole, float taken)
    {
        var screen = View.Size.X / 2 - Edge - BesideHole;
        return (hole.Middle.X - hole.Size.X / 2 + screen, screen - MathF.Max(hole.Middle.X + hole.Size.X / 2, taken));
    }

    /// <summary>
    /// Finds a place for the coach's board, which explains a control. The dark layer has a hole at the control. If there is space, the
    /// board is beside the hole and the hand, level with the hole's lower edge. Otherwise it is above or below the hole.
    /// </summary>
    /// <param name="hole">The area that must stay visible.</param>
    /// <param name="board">The board's size.</param>
    /// <param name="taken">
    /// The X position of the right edge of the hand that points at the control. Without a hand, the X position of the hole's middle.
    /// </param>
    /// <param name="foot">The height of the space below the board that the hint needs.</param>
    /// <param name="spared">
    /// An area that a board beside the hole must not cover. If it would, the board is placed above or below the hole.
    /// </param>
    /// <returns>The board's middle, and whether the coach must look to the left to see the hole.</returns>
    internal static (Vector2 Middle, bool LooksLeft) PlaceBoard(Spot hole, Vector2 board, float taken, float foot = 0, Spot? spared = null)
    {
        var screen = View.Size / 2 - new Vector2(Edge);
        var (min, max) = (hole.Middle - hole.Size / 2, hole.Middle + hole.Size / 2);
        var (left, right) = FindRoom(hole, taken);
        var lowest = -screen.Y + foot + board.Y / 2;
        var highest = screen.Y - CoachBoard.CoachHeight - board.Y / 2;
        if (Math.Max(left, right) >= board.X)
        {
            var isLeft = left >= right;
            var x = isLeft ? min.X - BesideHole - board.X / 2 : MathF.Max(max.X, taken) + BesideHole + board.X / 2;
            var beside = new Vector2(x, Math.Clamp(min.Y + foot + board.Y / 2, lowest, highest));
            if (spared is not { } it || !Covers(beside, it)) return (beside, !isLeft);
        }
        var above = max.Y + BesideHole + foot + board.Y / 2;
        var y = above <= highest ? above : Math.Max(lowest, min.Y - BesideHole - board.Y / 2 - CoachBoard.CoachHeight);
        return (new(Math.Clamp(hole.Middle.X, -screen.X + board.X / 2, screen.X - board.X / 2), y), hole.Middle.X < 0);

        bool Covers(Vector2 middle, Spot it)
        {
            var away = Vector2.Abs(middle + new Vector2(0, CoachBoard.CoachHeight / 2) - it.Middle);
            return away.X < (board.X + it.Size.X) / 2 && away.Y < (board.Y + CoachBoard.CoachHeight + it.Size.Y) / 2;
        }
    }

    void Tap()
    {
        if (_step is null || HasHand || _shownAt is null || Clock.RealNow - _shown < FirstTap) return;
        // Ignore a quick second tap: it isn't meant for the next step.
        _shown = Clock.RealNow + BetweenTaps - FirstTap;
        Tapped?.Invoke();
    }

    /// <summary>An area on the screen, in points from the middle of the screen.</summary>
    internal readonly record struct Spot(Vector2 Middle, Vector2 Size);
}
