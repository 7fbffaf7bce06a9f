namespace Rimvale.Engine;

/// <summary>
/// The speed of game time: a base value, multiplied by factors. A freeze is a factor of 0. A factor applies until its caller disposes the
/// object that was returned for it. Other callers can't end it.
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
