namespace Rimvale.Engine;

/// <summary>The fingers and the mouse on the interface. Finds the object under each of them, and notifies it of what they do.</summary>
public sealed class Pointers
{
    /// <summary>How many points a finger moves before its press becomes a drag.</summary>
    public const float DragDistance = 13;

    /// <summary>How long a finger must stay in place before its press is a hold.</summary>
    public const float HoldSeconds = 0.5f;

    /// <summary>
    /// The maximum time between the clicks of a double click. A player who presses the same spot again this soon after lifting the finger
    /// can't have seen yet what the first press did.
    /// </summary>
    public const float DoubleClickSeconds = 0.4f;

    /// <summary>
    /// How long further taps at a spot are ignored after a tap that has changed something there: just longer than a triple click takes. If
    /// the player pauses for <see cref="DoubleClickSeconds"/>, the next tap counts in any case.
    /// </summary>
    internal const float PatienceSeconds = 0.75f;

    /// <summary>
    /// How long further taps at a spot are ignored after a tap that has moved a row of <see cref="IPointerStep"/> components. A double
    /// click is usually quicker than this, so it moves the row only once.
    /// </summary>
    const float StepSeconds = 0.27f;

    /// <summary>The maximum distance between two presses that count as the same spot, in points.</summary>
    internal const float SpotSize = 40;

    /// <summary>
    /// The maximum time that a frame adds to <see cref="Now"/>, in seconds. During a longer frame, the game doesn't know what a finger did,
    /// and the player saw nothing new.
    /// </summary>
    const float LongestFrame = 0.1f;

    readonly Host _host;
    readonly List<Pointer> _down = [];
    readonly List<PressedSpot> _spots = [];
    readonly List<Hit> _hits = [];
    double _now;

    internal Pointers(Host host) => _host = host;

    /// <summary>The time in real seconds. A frame adds at most <see cref="LongestFrame"/>.</summary>
    internal double Now => _now;

    /// <summary>The fingers that are down.</summary>
    public Listing<Pointer> Down => new(_down);

    internal void Frame()
    {
        _now += Math.Min(_host.Clock.RealDelta, LongestFrame);
        ForgetSpots();
        var fingers = _host.Input.Fingers;
        for (var i = 0; i < fingers.Count; i++)
        {
            var finger = fingers[i];
            var point = finger.Position - View.Size / 2;
            switch (finger.Phase)
            {
                case FingerPhase.Start:
                    Press(finger.Id, point);
                    break;
                case FingerPhase.Move:
                    Move(finger.Id, point);
                    break;
                case FingerPhase.End:
                    Release(finger.Id, point);
                    break;
                case FingerPhase.Cancel:
                    Cancel(finger.Id);
                    break;
            }
        }
        for (var i = 0; i < _down.Count; i++) Hold(_down[i]);
        if (_host.Input.Wheel != Vector2.Zero) Turn(_host.Input.Wheel, _host.Input.Mouse - View.Size / 2);
    }

    /// <summary>Returns the uppermost object that takes touches at a point.</summary>
    public SceneObject? HitTest(Vector2 point)
    {
        Collect(point);
        var under = _hits.Count > 0 ? _hits[0].Object : null;
        _hits.Clear();
        return under;
    }

    /// <summary>Adds all objects that take touches at a point to a list, the uppermost first.</summary>
    public void HitTest(Vector2 point, List<SceneObject> into)
    {
        Collect(point);
        foreach (var hit in _hits) into.Add(hit.Object);
        _hits.Clear();
    }

    /// <summary>
    /// Makes an object ignore presses that quickly follow its last one. Call this when the object has come to mean something else, such as
    /// a row that shows another entry: a quick press was meant for what was there before.
    /// </summary>
    public void IgnoreQuickPresses(SceneObject it) => Rest(it, PatienceSeconds);

    /// <summary>Makes an object ignore the second click of a double click. The first click already does what the player wants.</summary>
    public void IgnoreDoubleClick(SceneObject it) => Rest(it, DoubleClickSeconds);

    internal void Press(int id, Vector2 point)
    {
        Cancel(id);
        var pointer = new Pointer(id, point) { Since = _now };
        _down.Add(pointer);
        var under = HitTest(point);
        var caught = under is null ? null : CatchRolling(under);
        if (caught is null && !TryAccept(pointer, under))
        {
            // Ignore the press, but let the finger drag the object: a drag is always deliberate.
            pointer.Dragged = Bearer<IDrag>(under!);
            return;
        }
        under = caught ?? under;
        _host.Focus.Touched(under);
        if (under is null) return;

        pointer.Held = Bearer<IPointerHold>(under);
        pointer.Clicked = Bearer<IPointerClick>(under);
        pointer.Pressed = PressedAt(under);
        pointer.Dragged = Bearer<IDrag>(under);
        Tell<IPointerDown>(pointer.Pressed, pointer, static (it, pointer) => it.OnPointerDown(pointer));
        Tell<IPossibleDrag>(pointer.Dragged, pointer, static (it, pointer) => it.OnPossibleDrag(pointer));
    }

    internal void Move(int id, Vector2 point)
    {
        if (Find(id) is not { } pointer) return;
        // An object that was hidden or destroyed during its drag can't be dropped anywhere any more.
        if (pointer.Dragged is { IsActiveInHierarchy: false }) (pointer.Dragged, pointer.IsDragging) = (null, false);
        if (pointer.Point == point) return;
        pointer.Delta = point - pointer.Point;
        pointer.Point = point;
        if (pointer.Dragged is not { } dragged) return;

        if (!pointer.IsDragging)
        {
            if (Vector2.Distance(pointer.Start, point) < DragDistance) return;
            pointer.IsDragging = true;
            EndHaste(pointer);
            if (pointer.Pressed != dragged) EndPress(pointer);
            Tell<IDragBegin>(dragged, pointer, static (it, pointer) => it.OnDragBegin(pointer));
        }
        Tell<IDrag>(dragged, pointer, static (it, pointer) => it.OnDrag(pointer));
    }

    internal void Release(int id, Vector2 point)
    {
        Move(id, point);
        if (Find(id) is not { } pointer) return;
        _down.Remove(pointer);
        pointer.Delta = Vector2.Zero;

        var under = HitTest(point);
        var clicked = pointer.Clicked;
        EndPress(pointer);
        if (clicked is not null && under is not null && clicked == Bearer<IPointerClick>(under))
            Tell<IPointerClick>(clicked, pointer, static (it, pointer) => it.OnPointerClick(pointer));
        if (!pointer.IsDragging) return;

        if (under is not null)
            Tell<IDrop>(Bearer<IDrop>(under), pointer, static (it, pointer) => it.OnDrop(pointer));
        pointer.IsDragging = false;
        Tell<IDragEnd>(pointer.Dragged, pointer, static (it, pointer) => it.OnDragEnd(pointer));
    }

    /// <summary>Ends the press and the drag of a finger without a click or a drop.</summary>
    internal void Cancel(int id)
    {
        if (Find(id) is not { } pointer) return;
        _down.Remove(pointer);
        EndPress(pointer);
        if (!pointer.IsDragging) return;
        pointer.IsDragging = false;
        Tell<IDragEnd>(pointer.Dragged, pointer, static (it, pointer) => it.OnDragEnd(pointer));
    }

    void Hold(Pointer pointer)
    {
        if (_now - pointer.Since < HoldSeconds || pointer.Held is not { } holder) return;
        pointer.Held = null;
        if (!holder.IsActiveInHierarchy || pointer.IsDragging || Vector2.Distance(pointer.Start, pointer.Point) >= DragDistance) return;
        pointer.Clicked = null;
        EndHaste(pointer);
        Tell<IPointerHold>(holder, pointer, static (it, pointer) => it.OnPointerHold(pointer));
    }

    /// <summary>
    /// Returns whether a press counts for the object under it, and remembers the spot. A quick second press doesn't count if the first one
    /// has opened, closed or moved something there: it was meant for the object that was there before.
    /// </summary>
    bool TryAccept(Pointer pointer, SceneObject? under)
    {
        var owner = under is null ? null : PressedAt(under);
        var spot = _spots.FindLast(spot => Vector2.Distance(spot.Point, pointer.Start) < SpotSize);
        if (spot is null)
        {
            if (owner is not null) _spots.Add(pointer.Spot = new() { Point = pointer.Start, Owner = owner, Heard = _now, Touched = _now });
            return true;
        }

        pointer.Spot = spot;
        spot.Touched = _now;
        if (owner is null) return true;
        var rest = owner == spot.Owner ? spot.Rest
            : IsStillThere(spot) ? 0
            : IsStep(owner) && IsStep(spot.Owner) ? StepSeconds
            : PatienceSeconds;
        if (_now - spot.Heard < rest) return false;
        (spot.Point, spot.Owner, spot.Heard, spot.Rest) = (pointer.Start, owner, _now, 0);
        return true;
    }

    /// <summary>
    /// Returns whether the object that was pressed last at this spot is still there. If it is, a press on another object close to it is
    /// deliberate.
    /// </summary>
    bool IsStillThere(PressedSpot spot) => HitTest(spot.Point) is { } under && PressedAt(under) == spot.Owner;

    void Rest(SceneObject it, float seconds)
    {
        foreach (var spot in _spots)
            if (Focus.IsWithin(spot.Owner, it))
                spot.Rest = seconds;
    }

    static bool IsStep(SceneObject it) => it.Find<IPointerStep>() is not null;

    void EndHaste(Pointer pointer)
    {
        if (pointer.Spot is { } spot) _spots.Remove(spot);
        pointer.Spot = null;
    }

    void ForgetSpots()
    {
        foreach (var pointer in _down) pointer.Spot?.Touched = _now;
        for (var i = _spots.Count - 1; i >= 0; i--)
            if (_now - _spots[i].Touched >= DoubleClickSeconds)
                _spots.RemoveAt(i);
    }

    void Turn(Vector2 notches, Vector2 point)
    {
        _host.Focus.HideRing();
        for (var at = HitTest(point); at is not null; at = at.Parent)
            for (var i = 0; i < at.Components.Count; i++)
                if (at.Components[i] is IPointerWheel listener && at.Components[i].IsActiveInHierarchy && listener.OnPointerWheel(notches))
                    return;
    }

    /// <summary>
    /// Stops a scroll view that is rolling under a finger. If the view was rolling fast, returns its object, which then gets the press: the
    /// player only wanted to stop the view, not to press anything inside.
    /// </summary>
    static SceneObject? CatchRolling(SceneObject under)
    {
        for (var at = under; at is not null; at = at.Parent)
            if (at.Find<ScrollView>() is { } view && view.Catch())
                return at;
        return null;
    }

    static void EndPress(Pointer pointer)
    {
        var pressed = pointer.Pressed;
        (pointer.Pressed, pointer.Clicked, pointer.Held) = (null, null, null);
        Tell<IPointerUp>(pressed, pointer, static (it, pointer) => it.OnPointerUp(pointer));
    }

    Pointer? Find(int id)
    {
        foreach (var pointer in _down)
            if (pointer.Id == id)
                return pointer;
        return null;
    }

    /// <summary>Returns the nearest object that handles an event, from the given one up the tree.</summary>
    static SceneObject? Bearer<T>(SceneObject from) where T : class
    {
        for (var at = from; at is not null; at = at.Parent)
            foreach (var component in at.Components)
                if (component is T && component.IsActiveInHierarchy)
                    return at;
        return null;
    }

    /// <summary>
    /// Returns the object that a press belongs to: the nearest one that handles presses or, if there is none, the nearest one that handles
    /// clicks.
    /// </summary>
    static SceneObject? PressedAt(SceneObject under) => Bearer<IPointerDown>(under) ?? Bearer<IPointerClick>(under);

    static void Tell<T>(SceneObject? who, Pointer pointer, Action<T, Pointer> tell) where T : class
    {
        if (!who.IsAlive()) return;
        for (var i = 0; i < who.Components.Count; i++)
        {
            var component = who.Components[i];
            if (component is not T listener || !component.IsActiveInHierarchy) continue;
            try { tell(listener, pointer); }
            catch (Exception error) { who.Host.Report(error, component); }
        }
    }

    void Collect(Vector2 point)
    {
        _hits.Clear();
        foreach (var scene in _host.Scenes.Open) Visit(scene.Root, point, 0, hears: false);
        Visit(_host.Scenes.Persistent.Root, point, 0, hears: false);
        // Objects are found in the order in which they are drawn, so at the same canvas order, the later one is on top.
        _hits.Sort(static (a, b) => a.Order != b.Order ? b.Order.CompareTo(a.Order) : b.Place.CompareTo(a.Place));
    }

    void Visit(SceneObject it, Vector2 point, int order, bool hears)
    {
        if (!it.IsActiveInHierarchy) return;
        var receiver = it.Find<TouchReceiver>();
        if (receiver is { IsOn: false }) return;
        if (it.Find<Canvas>() is { IsOn: true } canvas)
        {
            order = canvas.Order;
            hears = receiver is not null;
        }

        if (it.Find<Area>() is { } area)
        {
            if (area.SubtreeIgnoresTouches) return;
            var isInside = Matrix3x2.Invert(it.WorldMatrix, out var toLocal) && area.Contains(Vector2.Transform(point, toLocal));
            if (area.ClipsContent && !isInside) return;
            if (hears && area.TakesTouches && isInside && it.Find<ITouchShape>()?.Takes(Vector2.Transform(point, toLocal)) != false)
                _hits.Add(new Hit(it, order, _hits.Count));
        }
        foreach (var child in it.Children) Visit(child, point, order, hears);
    }

    readonly record struct Hit(SceneObject Object, int Order, int Place);
}
