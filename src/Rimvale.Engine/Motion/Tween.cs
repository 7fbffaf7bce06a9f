namespace Rimvale.Engine;

/// <summary>
/// An animation. It belongs to an object, continues while the object is switched off, and ends silently when the object is destroyed.
/// Create one with the methods of <see cref="Motions"/>.
/// </summary>
public abstract class Tween : IPending
{
    readonly long _firstFrame;
    Func<float, float> _ease = Easing.Linear;
    Action? _then;
    float _delay;
    float _rounds = 1;
    float _time;
    float _round;
    bool _isBackAndForth;
    bool _isInRealTime;
    bool _hasBegun;
    bool _hasEnded;

    /// <param name="owner">The object that the tween belongs to.</param>
    /// <param name="seconds">The duration of one round.</param>
    protected Tween(SceneObject owner, float seconds)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(seconds);
        Owner = owner;
        Seconds = seconds;
        _firstFrame = owner.Host.Clock.Frame;
        owner.Host.Tweens.Add(this);
    }

    public SceneObject Owner { get; }

    public bool IsDone { get; private set; }

    /// <summary>The total duration, including the delay and all rounds.</summary>
    public float Length => _delay + Seconds * _rounds;

    /// <summary>Whether the tween is part of a sequence, which then updates it.</summary>
    internal bool IsInSequence { get; set; }

    /// <summary>The name of the punch or shake method that created the tween; null for other tweens.</summary>
    internal string? Swing { get; set; }

    protected float Seconds { get; set; }

    /// <summary>Sets the easing function. Without one, the speed is constant.</summary>
    public Tween Ease(Func<float, float> easing)
    {
        _ease = easing;
        return this;
    }

    public Tween Delay(float seconds)
    {
        _delay = seconds;
        return this;
    }

    /// <summary>Plays the tween this many times, each time from its start. By default, it never ends.</summary>
    public Tween Loop(int rounds = int.MaxValue)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(rounds, 1);
        _rounds = rounds == int.MaxValue ? float.PositiveInfinity : rounds;
        return this;
    }

    /// <summary>Plays every second round backward: there and back are two rounds.</summary>
    public Tween BackAndForth(int rounds = int.MaxValue)
    {
        _isBackAndForth = true;
        return Loop(rounds);
    }

    /// <summary>Makes the tween ignore slow motion and freezes of the game time.</summary>
    public Tween InRealTime()
    {
        _isInRealTime = true;
        return this;
    }

    /// <summary>
    /// Calls back when the tween has reached its end, and at once if <see cref="Finish"/> has already moved it there. A tween that was
    /// stopped before its end doesn't call back.
    /// </summary>
    public Tween Then(Action then)
    {
        _then += then;
        if (_hasEnded) then();
        return this;
    }

    /// <summary>Stops the tween. Its values stay as they are at that moment.</summary>
    public void Stop() => IsDone = true;

    /// <summary>Jumps to the end of the tween. An endless one stops where it is.</summary>
    public void Finish()
    {
        if (IsDone) return;
        if (float.IsInfinity(_rounds)) Stop();
        else Move(Length - _time);
    }

    internal void Frame(Clock clock)
    {
        // In the frame that created it, the tween only shows its start, because that frame's time has already passed.
        if (clock.Frame == _firstFrame) Move(0);
        else Move(_isInRealTime ? clock.RealDelta : clock.Delta);
    }

    /// <summary>Shows the state at this time after the start. The time includes the delay.</summary>
    internal void Seek(float time)
    {
        // A looping sequence starts its tweens again.
        if (IsInSequence) IsDone = false;
        if (!_hasBegun)
        {
            if (time < _delay) return;
            _hasBegun = true;
            Begin();
        }

        var rounds = Seconds > 0 ? Math.Clamp((time - _delay) / Seconds, 0, _rounds) : _rounds;
        var round = MathF.Floor(rounds);
        var part = rounds - round;
        // The last round stops at its end, not at the start of another one.
        if (rounds >= _rounds) (round, part) = (_rounds - 1, 1);
        // Apply the end of the previous round even if the frame skipped it, because a sequence or a timeline may have calls there.
        if (round > _round) Apply(_ease(IsBackward(_round) ? 0 : 1));
        _round = round;
        Apply(_ease(IsBackward(round) ? 1 - part : part));
    }

    internal void End()
    {
        IsDone = _hasEnded = true;
        _then?.Invoke();
    }

    /// <summary>Stores the start value. Called once, when the delay is over.</summary>
    protected virtual void Begin() { }

    /// <summary>Shows the state at a share of the motion: 0 is its start and 1 its end. Easings that overshoot go beyond.</summary>
    protected abstract void Apply(float part);

    bool IsBackward(float round) => _isBackAndForth && round % 2 != 0;

    void Move(float seconds)
    {
        _time += seconds;
        Seek(_time);
        // Keep the time of endless motions small: after some days, a float can't count single frames any more.
        if (float.IsInfinity(_rounds) && _round >= 2) (_time, _round) = (_time - 2 * Seconds, _round - 2);
        // A callback may have stopped the tween.
        if (!IsDone && _time >= Length) End();
    }
}

/// <summary>A tween that changes one value.</summary>
sealed class ValueTween<TTarget, T>(
    SceneObject owner, TTarget target, float seconds, T to, Func<TTarget, T> get, Action<TTarget, T> set, Func<T, T, float, T> mix)
    : Tween(owner, seconds)
{
    T _from = get(target);

    protected override void Begin() => _from = get(target);

    protected override void Apply(float part) => set(target, mix(_from, to, part));
}

/// <summary>All running tweens, updated in the order in which they were created.</summary>
public sealed class Tweens
{
    readonly List<Tween> _running = [];

    /// <summary>Stops all tweens that belong to an object.</summary>
    public void Stop(SceneObject owner)
    {
        foreach (var tween in _running)
            if (tween.Owner == owner)
                tween.Stop();
    }

    /// <summary>Finishes a running punch or shake of the given kind, so that the object is back where it began.</summary>
    internal void FinishSwing(SceneObject owner, string swing) =>
        _running.Find(tween => tween.Owner == owner && tween.Swing == swing && !tween.IsDone)?.Finish();

    internal void Add(Tween tween) => _running.Add(tween);

    internal void Frame(Clock clock)
    {
        // Tweens that are created during this loop wait for the next frame.
        var count = _running.Count;
        for (var i = 0; i < count; i++)
        {
            var tween = _running[i];
            if (tween.Owner.IsDestroyed) tween.Stop();
            if (tween.IsDone || tween.IsInSequence) continue;
            try
            {
                tween.Frame(clock);
            }
            catch (Exception error)
            {
                tween.Stop();
                tween.Owner.Host.Report(error, tween.Owner);
            }
        }
        _running.RemoveAll(static tween => tween.IsDone || tween.IsInSequence);
    }
}
