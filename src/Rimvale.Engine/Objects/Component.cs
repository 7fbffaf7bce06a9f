namespace Rimvale.Engine;

/// <summary>
/// A part of a <see cref="SceneObject"/> that makes it do something. Override the callbacks that you need; the others cost nothing. Their
/// order: <see cref="OnCreated"/> and <see cref="OnSwitchedOn"/> while the component is added, <see cref="OnStarted"/> before its first
/// frame, then <see cref="OnFrame"/> and <see cref="OnLateFrame"/> in each frame, and finally <see cref="OnSwitchedOff"/> and
/// <see cref="OnDestroyed"/>. <see cref="OnPaused"/>, <see cref="OnResumed"/> and <see cref="OnQuitting"/> are called when the player
/// leaves the game, returns or ends it.
/// </summary>
public abstract partial class Component : IDestroyable
{
    readonly Callbacks _callbacks;
    SceneObject? _object;
    bool _isOn = true;
    bool _isStarted;

    protected Component() => _callbacks = CallbackTable.Of(GetType());

    /// <summary>The object that this component was added to.</summary>
    public SceneObject Object => _object ?? throw new InvalidOperationException($"This {GetType().Name} isn't on an object yet.");

    /// <summary>Whether the component has been added to an object. It hasn't yet while an object initializer sets its properties.</summary>
    protected bool IsOnObject => _object is not null;

    public Host Host => Object.Host;

    public Clock Clock => Object.Host.Clock;

    /// <summary>
    /// Whether the component itself is switched on. It is only active if its object and everything above that is switched on too.
    /// </summary>
    public bool IsOn
    {
        get => _isOn;
        set
        {
            _isOn = value;
            if (IsOnObject) RefreshLive();
        }
    }

    /// <summary>Whether the component, its object and everything above it is switched on.</summary>
    public bool IsActiveInHierarchy { get; private set; }

    public bool IsDestroyed { get; private set; }

    /// <summary>Destroys the component and removes it from its object.</summary>
    public void Destroy()
    {
        if (IsDestroyed) return;
        Leave();
        Object.Forget(this);
    }

    /// <summary>
    /// Starts a routine on this component's object. The routine ends silently when the object is switched off or destroyed.
    /// </summary>
    public Routine Run(IEnumerator<Wait> steps) => Host.Routines.Start(Object, steps);

    /// <summary>Calls back after some seconds of game time, unless the object is switched off or destroyed first.</summary>
    public Routine After(float seconds, Action then)
    {
        return Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.Seconds(seconds);
            then();
        }
    }

    protected virtual void OnCreated() { }

    protected virtual void OnSwitchedOn() { }

    protected virtual void OnStarted() { }

    protected virtual void OnFrame() { }

    protected virtual void OnLateFrame() { }

    /// <summary>Called when the object has been moved to another parent.</summary>
    protected virtual void OnParentChanged() { }

    /// <summary>
    /// Called when the window is minimised, or when the program stood still, for example because the computer slept. It isn't called when
    /// another window is in front.
    /// </summary>
    protected virtual void OnPaused() { }

    /// <summary>Called when the game goes on after <see cref="OnPaused"/>.</summary>
    protected virtual void OnResumed(TimeSpan away) { }

    /// <summary>Called when the game is about to end. Save here what must not be lost.</summary>
    protected virtual void OnQuitting() { }

    protected virtual void OnSwitchedOff() { }

    protected virtual void OnDestroyed() { }

    /// <summary>
    /// Call this when a property changes that affects the drawing order. It does nothing until the component is on an object.
    /// </summary>
    internal void OrderChanged() => _object?.Host.TreeChanged();

    internal void Join(SceneObject owner)
    {
        if (_object is not null) throw new InvalidOperationException($"This {GetType().Name} is already on \"{_object}\".");
        _object = owner;
        Guard(static it => it.OnCreated());
        RefreshLive();
    }

    internal void Moved() => Guard(static it => it.OnParentChanged());

    internal void Pause() => Guard(static it => it.OnPaused());

    internal void Resume(TimeSpan away) => Guard(it => it.OnResumed(away));

    internal void Quit() => Guard(static it => it.OnQuitting());

    internal void Leave()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        RefreshLive();
        Guard(static it => it.OnDestroyed());
        End(ref _kept);
    }

    internal void RefreshLive()
    {
        var live = _isOn && !IsDestroyed && Object.IsActiveInHierarchy;
        if (live == IsActiveInHierarchy) return;
        IsActiveInHierarchy = live;
        Host.TreeChanged();
        if (live)
        {
            Host.Frames.Join(this, _callbacks, needsStart: !_isStarted);
            _isSwitchingOn = true;
            try { Guard(static it => it.OnSwitchedOn()); }
            finally { _isSwitchingOn = false; }
        }
        else
        {
            Host.Frames.Leave(this, _callbacks);
            Guard(static it => it.OnSwitchedOff());
            End(ref _keptWhileOn);
        }
    }

    internal void Start()
    {
        if (_isStarted || !IsActiveInHierarchy) return;
        _isStarted = true;
        Guard(static it => it.OnStarted());
    }

    internal void Frame()
    {
        try { OnFrame(); }
        catch (Exception error) { Host.Report(error, this); }
    }

    internal void LateFrame()
    {
        // The component was switched on after this frame's OnStarted calls, so it starts in the next frame.
        if (!_isStarted && (_callbacks & Callbacks.Started) != 0) return;
        try { OnLateFrame(); }
        catch (Exception error) { Host.Report(error, this); }
    }

    void Guard(Action<Component> callback)
    {
        try { callback(this); }
        catch (Exception error) { Host.Report(error, this); }
    }
}
