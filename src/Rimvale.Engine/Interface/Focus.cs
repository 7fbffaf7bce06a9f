namespace Rimvale.Engine;

/// <summary>
/// Which control the keyboard speaks to. Tab and the arrows move the focus among all that a finger could reach, and it is
/// seen as long as they are used.
/// </summary>
public sealed class Focus
{
    // How much more it counts to lie aside than to lie far.
    const float Aside = 2;

    readonly Host _host;
    readonly List<IFocusable> _reachable = [];
    readonly List<SceneObject> _opened = [];
    Area? _ring;

    // The control that Enter pressed last, and the time.
    IFocusable? _entered;
    double _enteredAt;

    internal Focus(Host host) => _host = host;

    public IFocusable? Current { get; private set; }

    /// <summary>Whether Escape was pressed in this frame, and no control took it for itself.</summary>
    public bool WentBack { get; private set; }

    public void Set(IFocusable? control)
    {
        if (control == Current) return;
        var last = Current;
        Current = control;
        if (last is { Object.IsDestroyed: false }) Tell(last, static it => it.FocusChanged(false));
        // Who lost the focus may have sent it elsewhere.
        if (control is not null && Current == control) Tell(control, static it => it.FocusChanged(true));
    }

    /// <summary>Takes the keyboard, if the player uses it, along into something that opened, and back when what this gives back is disposed.</summary>
    public IDisposable BeginScope(SceneObject opened) => new Visit(this, opened);

    /// <summary>
    /// Moves the focus to the main control of something that has opened. If a press there costs something, the focus is nowhere instead, and
    /// the next key shows it there.
    /// </summary>
    public void Begin(IFocusable main) => Set(main.IsCostlyOrFinal ? null : main);

    internal void Frame()
    {
        WentBack = false;
        if (Current is { CanFocus: false }) Set(null);
        foreach (var stroke in _host.Input.Strokes)
        {
            // Each key press is one action. The repeats of a held key would press whatever its first stroke has opened.
            if (stroke is { IsRepeat: true, Key: Key.Enter or Key.Back }) continue;
            // An alert may lie above it by now, and keys mustn't go through that either.
            if (Current is not null && !CanReach(Current)) Set(null);
            if (!TryAccept(stroke)) continue;
            if (Current is not null && Take(Current, stroke)) continue;
            if (TakeAround(stroke)) continue;
            switch (stroke.Key)
            {
                case Key.Tab:
                    MoveOn(stroke.HasShift ? -1 : 1);
                    break;
                // Who begins with the keys sees first what they will press.
                case Key.Enter when Current is null:
                    MoveOn(1);
                    break;
                case Key.Left:
                    MoveTowards(-Vector2.UnitX);
                    break;
                case Key.Right:
                    MoveTowards(Vector2.UnitX);
                    break;
                case Key.Up:
                    MoveTowards(Vector2.UnitY);
                    break;
                case Key.Down:
                    MoveTowards(-Vector2.UnitY);
                    break;
                case Key.Back:
                    WentBack = true;
                    break;
            }
        }
    }

    /// <summary>Puts the ring around the control where it is at the frame's end.</summary>
    internal void LateFrame()
    {
        if (_ring is null) return;
        if (Current is not { CanFocus: true } control)
        {
            _ring.Object.IsOn = false;
            return;
        }
        var area = control.Object.Get<Area>();
        var scale = control.Object.WorldScale;
        _ring.Object.Position = control.Object.ToWorld(area.Center);
        _ring.SetSize(area.Size * new Vector2(scale.X, MathF.Abs(scale.Y)));
    }

    /// <summary>A finger came down on an object, or on none.</summary>
    internal void Touched(SceneObject? touched)
    {
        HideRing();
        if (Current is not null && (touched is null || !IsWithin(touched, Current.Object))) Set(null);
    }

    internal void HideRing()
    {
        if (_ring is not null) _ring.Object.IsOn = false;
    }

    /// <summary>
    /// Whether a key is for what has the focus. As with a double click, a quick second Enter isn't, if the first one has moved the focus:
    /// it would press something that the player hasn't seen yet.
    /// </summary>
    bool TryAccept(Stroke stroke)
    {
        if (stroke.Key != Key.Enter)
        {
            _entered = null;
            return true;
        }
        var now = _host.Pointers.Now;
        if (_entered is not null && _entered != Current && now - _enteredAt < Pointers.DoubleClickSeconds) return false;
        (_entered, _enteredAt) = (Current, now);
        return true;
    }

    bool Take(IFocusable control, Stroke stroke)
    {
        try
        {
            return control.TryHandle(stroke);
        }
        catch (Exception error)
        {
            _host.Report(error, control);
            return true;
        }
    }

    /// <summary>Offers a stroke that no control took to what lies around the control, or to what opened last.</summary>
    bool TakeAround(Stroke stroke)
    {
        var around = Current?.Object ?? _opened.FindLast(static opened => opened.IsActiveInHierarchy);
        if (around?.FindAbove<IKeyStroke>() is not { } listener) return false;
        try
        {
            return listener.OnKeyStroke(stroke);
        }
        catch (Exception error)
        {
            _host.Report(error, listener);
            return true;
        }
    }

    void Tell(IFocusable control, Action<IFocusable> tell)
    {
        try { tell(control); }
        catch (Exception error) { _host.Report(error, control); }
    }

    void MoveOn(int step)
    {
        FindReachable();
        if (_reachable.Count == 0) return;
        var at = Current is null ? -1 : _reachable.IndexOf(Current);
        if (at < 0 && step < 0) at = 0;
        Show(at < 0 ? ChooseFirst() : _reachable[(at + step + _reachable.Count) % _reachable.Count]);
        _reachable.Clear();
    }

    void MoveTowards(Vector2 direction)
    {
        FindReachable();
        if (Current is null)
        {
            if (_reachable.Count > 0) Show(ChooseFirst());
            _reachable.Clear();
            return;
        }

        var here = CenterOf(Current);
        IFocusable? nearest = null;
        var least = float.PositiveInfinity;
        foreach (var control in _reachable)
        {
            var way = CenterOf(control) - here;
            var ahead = Vector2.Dot(way, direction);
            var cost = ahead + Aside * (way - direction * ahead).Length();
            if (control == Current || ahead < 1 || cost >= least) continue;
            (nearest, least) = (control, cost);
        }
        _reachable.Clear();
        if (nearest is not null) Show(nearest);
    }

    /// <summary>Takes the keys to a control, and lets the player see it.</summary>
    public void Show(IFocusable control)
    {
        Set(control);
        if (ViewAround(control) is { } view) view.Reveal(control.Object.Get<Area>());
        _ring ??= _host.Options.FocusRing?.Invoke(_host.Scenes.Persistent.Root);
        if (_ring is not null) _ring.Object.IsOn = true;
    }

    /// <summary>
    /// Chooses where a key takes the focus that is nowhere yet. That can be a control that costs something: it is only shown, and another key
    /// presses it.
    /// </summary>
    IFocusable ChooseFirst() => _reachable.Find(static control => control.IsMain) ?? FirstOf(_reachable) ?? _reachable[0];

    void FindReachable()
    {
        _reachable.Clear();
        foreach (var scene in _host.Scenes.Open) scene.Root.CollectBelow(_reachable);
        _host.Scenes.Persistent.Root.CollectBelow(_reachable);
        _reachable.RemoveAll(control => !CanReach(control));
    }

    /// <summary>Whether a finger could touch the control, or scroll to it: it is neither hidden nor covered.</summary>
    public bool CanReach(IFocusable control)
    {
        if (!control.CanFocus) return false;
        var (target, point) = (control.Object, CenterOf(control));
        // What a list hides beyond its ends can be had as long as the list itself can.
        if (ViewAround(control) is { } view && !view.Area.Contains(view.Object.ToLocal(point)))
            (target, point) = (view.Object, view.Object.ToWorld(view.Area.Center));
        // What lies beside the window, such as another page, is out of every finger's reach.
        var beyond = Vector2.Abs(point) - _host.View.Window / 2;
        return beyond is { X: <= 0, Y: <= 0 } && _host.Pointers.HitTest(point) is { } under && IsWithin(under, target);
    }

    /// <summary>The view that the control can be scrolled into sight in.</summary>
    static ScrollView? ViewAround(IFocusable control) =>
        control.Object.FindAbove<ScrollView>() is { ScrollsFreely: true, IsEnabled: true } view ? view : null;

    sealed class Visit : IDisposable
    {
        readonly Focus _focus;
        readonly SceneObject _opened;
        readonly IFocusable? _before;

        public Visit(Focus focus, SceneObject opened)
        {
            (_focus, _opened, _before) = (focus, opened, focus.Current);
            focus._opened.Add(opened);
            if (focus._ring is not { Object.IsOn: true }) return;
            var controls = new List<IFocusable>();
            opened.CollectBelow(controls);
            controls.RemoveAll(static control => !control.CanFocus);
            if (FirstOf(controls) is { } first) focus.Show(first);
        }

        public void Dispose()
        {
            _focus._opened.Remove(_opened);
            if (_focus.Current is not { } current || !IsWithin(current.Object, _opened)) return;
            if (_before is { CanFocus: true }) _focus.Show(_before);
            else _focus.Set(null);
        }
    }

    /// <summary>Returns where the focus begins. Leaving is a last resort, and what costs something is no choice at all.</summary>
    static IFocusable? FirstOf(List<IFocusable> controls) =>
        controls.Find(static control => control is { IsMain: true, IsCostlyOrFinal: false })
        ?? controls.Find(static control => control is { IsCloseButton: false, IsCostlyOrFinal: false })
        ?? controls.Find(static control => !control.IsCostlyOrFinal);

    static Vector2 CenterOf(IFocusable control) => control.Object.ToWorld(control.Object.Get<Area>().Center);

    internal static bool IsWithin(SceneObject it, SceneObject outer)
    {
        for (var at = it; at is not null; at = at.Parent)
            if (at == outer)
                return true;
        return false;
    }
}
