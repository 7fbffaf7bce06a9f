namespace Rimvale.Game;

/// <summary>
/// What the player can't do for a while, and what waits for them. Each is so for as long as anybody holds it, and a component's hold ends
/// with the component: <c>Keep(game.holds.touches.Take())</c>.
/// </summary>
public sealed class Holds : Component
{
    SceneObject _blockTouchImg = null!;
    IDisposable? _freeze;

    public Holds()
    {
        TouchLock = new(isHeld => _blockTouchImg.IsOn = isHeld);
        match = new(isHeld =>
        {
            _freeze?.Dispose();
            _freeze = isHeld ? Clock.Scale.Freeze() : null;
        });
    }

    /// <summary>Nothing but an alert can be tapped.</summary>
    public Hold TouchLock { get; }

    /// <summary>The back key does nothing.</summary>
    public Hold lockBackBtnAction { get; } = new();

    /// <summary>The back button that menus show does nothing. The back key still works.</summary>
    public Hold lockInView { get; } = new();

    /// <summary>The match stands still, and so does all that goes by its time.</summary>
    public Hold match { get; }

    protected override void OnCreated()
    {
        _blockTouchImg = Object.Add("BlockTouchImg");
        _blockTouchImg.IsOn = false;
        _blockTouchImg.Add(new Canvas { Order = CanvasOrder.HeldTouches });
        _blockTouchImg.Add(new TouchReceiver());
        _blockTouchImg.Add(new Area { TakesTouches = true }).SetSize(View.Cover);
    }

    protected override void OnDestroyed() => _freeze?.Dispose();
}

/// <summary>Something that is so for as long as anybody wants it.</summary>
/// <param name="changed">Told when it begins and when it ends.</param>
public sealed class Hold(Action<bool>? changed = null)
{
    int _takers;

    public bool IsTaken => _takers > 0;

    /// <summary>Wants it until what this gives back is disposed.</summary>
    public IDisposable Take()
    {
        if (++_takers == 1) changed?.Invoke(true);
        return new Taker(this);
    }

    void End()
    {
        if (--_takers == 0) changed?.Invoke(false);
    }

    sealed class Taker(Hold hold) : IDisposable
    {
        bool _isOver;

        public void Dispose()
        {
            if (_isOver) return;
            _isOver = true;
            hold.End();
        }
    }
}
