namespace Rimvale.Engine;

/// <summary>
/// How fast game time runs: a base value, factors on it, and freezes. Whoever slows or freezes holds what it got
/// and disposes it to let go; nobody can lift what another one holds.
/// </summary>
public sealed class TimeScale
{
    readonly List<Hold> _holds = [];
    float _base = 1;

    public float Value { get; private set; } = 1;

    public float Base
    {
        get => _base;
        set
        {
            _base = value;
            Refresh();
        }
    }

    public IDisposable Multiply(float factor)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(factor);
        var hold = new Hold(this, factor);
        _holds.Add(hold);
        Refresh();
        return hold;
    }

    public IDisposable Freeze() => Multiply(0);

    void Refresh()
    {
        Value = _base;
        foreach (var hold in _holds) Value *= hold.Factor;
    }

    sealed class Hold(TimeScale owner, float factor) : IDisposable
    {
        public float Factor => factor;

        public void Dispose()
        {
            if (owner._holds.Remove(this)) owner.Refresh();
        }
    }
}
