namespace Rimvale.Match;

/// <summary>
/// The source of all touch events of the match. For each finger, it remembers the object that was under it when it touched the screen.
/// </summary>
public sealed class RGTouchInput : Component
{
    static readonly Layers Touchable = Layers.Only(RimvaleGameConstants.UIInputLayer);

    readonly Stack<TouchGesture> _touchGesturePool = [];
    readonly List<TouchGesture> _touchGestures = [];
    PhysicsWorld _world = null!;

    public required Camera mainCamera { get; init; }

    public Signal<Action<TouchGesture>> OnTouchStarted { get; } = new();

    /// <summary>Raised in every frame while a finger touches the screen, even if it doesn't move.</summary>
    public Signal<Action<TouchGesture>> OnTouchMoved { get; } = new();
    public Signal<Action<TouchGesture>> OnTouchEnd { get; } = new();
    public Signal<Action<TouchGesture>> OnTouchCancel { get; } = new();

    /// <summary>Returns the number of current touches. While <see cref="OnTouchEnd"/> is raised, the ending touch still counts.</summary>
    public int CurrentNumTouches() => _touchGestures.Count;

    /// <summary>Cancels all gestures, as if another program had interrupted them.</summary>
    public void CancelCurrentTouches()
    {
        while (_touchGestures.Count > 0) Cancel(_touchGestures[^1]);
    }

    protected override void OnCreated() => _world = Object.Get<PhysicsWorld>();

    protected override void OnFrame()
    {
        var fingers = Host.Input.Fingers;
        if (fingers.Count == 0) CancelCurrentTouches();
        for (var i = 0; i < fingers.Count; i++) Hear(fingers[i]);
    }

    void Hear(Finger finger)
    {
        var world = mainCamera.ToWorld(finger.Position);
        if (finger.Phase == FingerPhase.Start)
        {
            // Ignore touches on anything above the match, such as an alert.
            if (Host.Pointers.HitTest(finger.Position - View.Size / 2) is null) Start(finger, world);
            return;
        }
        if (Find(finger.Id) is not { } gesture) return;
        if (finger.Phase == FingerPhase.Cancel)
        {
            Cancel(gesture);
            return;
        }
        (gesture.currentPosition, gesture.currentScreenPosition) = (world, finger.Position);
        if (finger.Phase != FingerPhase.End)
        {
            OnTouchMoved.Listeners?.Invoke(gesture);
            return;
        }
        OnTouchEnd.Listeners?.Invoke(gesture);
        Release(gesture);
    }

    TouchGesture? Find(int finger)
    {
        foreach (var gesture in _touchGestures)
            if (gesture.fingerId == finger)
                return gesture;
        return null;
    }

    void Start(Finger finger, Vector2 world)
    {
        if (!_touchGesturePool.TryPop(out var gesture)) gesture = new();
        gesture.ResetBeforeUse(finger.Id, _world.HitTest(world, Touchable)?.Object, world, finger.Position);
        OnTouchStarted.Listeners?.Invoke(gesture);
        _touchGestures.Add(gesture);
    }

    void Cancel(TouchGesture gesture)
    {
        OnTouchCancel.Listeners?.Invoke(gesture);
        Release(gesture);
    }

    void Release(TouchGesture gesture)
    {
        if (!_touchGestures.Remove(gesture)) return;
        gesture.ResetAfterUse();
        _touchGesturePool.Push(gesture);
    }

    /// <summary>The gesture of one finger. Instances are reused, so code that keeps one must check <see cref="inUse"/>.</summary>
    public sealed class TouchGesture
    {
        public int fingerId { get; private set; }

        /// <summary>The object that was under the finger when it touched the screen.</summary>
        public SceneObject? pickedObject { get; private set; }

        // Positions in the world, and in points of the view.
        public Vector2 startPosition { get; private set; }
        public Vector2 currentPosition { get; set; }
        public Vector2 startScreenPosition { get; private set; }
        public Vector2 currentScreenPosition { get; set; }

        public bool inUse { get; private set; }

        internal void ResetBeforeUse(int finger, SceneObject? picked, Vector2 world, Vector2 screen)
        {
            (fingerId, pickedObject, inUse) = (finger, picked, true);
            startPosition = currentPosition = world;
            startScreenPosition = currentScreenPosition = screen;
        }

        internal void ResetAfterUse() => (pickedObject, inUse) = (null, false);
    }
}
