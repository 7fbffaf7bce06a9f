namespace Rimvale.Engine;

/// <summary>A series of tweens, pauses and calls that acts as one tween: it can be eased, looped and delayed as a whole.</summary>
public sealed class Sequence(SceneObject owner) : Tween(owner, 0)
{
    readonly List<Step> _steps = [];
    float _lastStart;
    float _time;

    /// <summary>Adds a tween that starts when everything before it has ended.</summary>
    public Sequence Add(Tween tween) => Place(Seconds, tween);

    /// <summary>Adds a tween that starts together with the last one.</summary>
    public Sequence With(Tween tween) => Place(_lastStart, tween);

    public Sequence Pause(float seconds)
    {
        Seconds += seconds;
        return this;
    }

    /// <summary>Adds a call that is made when everything before it has ended.</summary>
    public Sequence Call(Action call)
    {
        _steps.Add(new Step(Seconds, null, call));
        return this;
    }

    protected override void Apply(float part)
    {
        var time = part * Seconds;
        // When going backward, apply the steps in reverse order: if two of them change the same value, the earlier one must win.
        var isBackward = time < _time;
        _time = time;
        // A call may stop the sequence or destroy its owner.
        for (var i = 0; i < _steps.Count && !IsDone && !Owner.IsDestroyed; i++) _steps[isBackward ? _steps.Count - 1 - i : i].Pass(time);
    }

    Sequence Place(float start, Tween tween)
    {
        if (float.IsInfinity(tween.Length))
            throw new ArgumentException("A sequence can't contain an endless tween.", nameof(tween));
        tween.IsInSequence = true;
        _steps.Add(new Step(start, tween, null));
        _lastStart = start;
        Seconds = Math.Max(Seconds, start + tween.Length);
        return this;
    }

    sealed class Step(float start, Tween? tween, Action? call)
    {
        readonly float _length = tween?.Length ?? 0;
        bool _hasBegun;
        bool _isOver;

        public void Pass(float time)
        {
            var local = time - start;
            if (local < 0 && !_hasBegun || local >= _length && _isOver || tween is { Owner.IsDestroyed: true }) return;
            tween?.Seek(Math.Clamp(local, 0, _length));
            _hasBegun = local >= 0;
            _isOver = local >= _length;
            if (!_isOver) return;
            tween?.End();
            call?.Invoke();
        }
    }
}
