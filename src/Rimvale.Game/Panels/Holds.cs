namespace Rimvale.Game;

/// <summary>
/// Locks that block the player's input or pause the match. Each lasts as long as at least one caller holds it. To release a lock at the
/// latest when a component is destroyed, write <c>DisposeAtEnd(game.Holds.TouchLock.Take())</c>.
/// </summary>
public sealed class Holds : Component
{
    SceneObject _blockTouchImg = null!;
    IDisposable? _freeze;

    public Holds()
    {
        TouchLock = new(isHeld => Host.Focus.IsOnHold = _blockTouchImg.IsOn = isHeld);
        match = new(isHeld =>
        {
            _freeze?.Dispose();
            _freeze = isHeld ? Clock.Scale.Freeze() : null;
        });
    }

    /// <summary>Blocks all touches, except on alerts.</summary>
    public Hold TouchLock { get; }

    /// <summary>Disables the back key.</summary>
    public Hold lockBackBtnAction { get; } = new();

    /// <summary>Disables the back button on the screens between Play and the match. The back key still works.</summary>
    public Hold lockInView { get; } = new();

    /// <summary>Pauses the match, and everything else that uses its time.</summary>
    public Hold match { get; }

    protected override void OnCreated()
    {
        _blockTouchImg = Object.Add("BlockTouchImg");
        _blockTouchImg.IsOn = false;
        _blockTouchImg.Add(new Canvas { Order = CanvasOrder.HeldTouches });
        _blockTouchImg.Add(new TouchReceiver());
        _blockTouchImg.Add(new Area { TakesTouches = true }).SetSize(View.Cover);
    }

    protected override void OnDestroyed()
    {
        _freeze?.Dispose();
        Host.Focus.IsOnHold = false;
    }
}

/// <summary>A lock that lasts as long as at least one caller holds it.</summary>
/// <param name="changed">Called with true when the lock begins, and with false when it ends.</param>
public sealed class Hold(Action<bool>? changed = null)
{
    int _takers;

    public bool IsTaken => _takers > 0;

    /// <summary>Takes the lock. Dispose the returned object to release it.</summary>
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
