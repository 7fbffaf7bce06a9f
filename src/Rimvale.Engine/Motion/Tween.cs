namespace Rimvale.Engine;

/// <summary>
/// A motion over time. It belongs to an object, goes on while that is switched off, and ends silently when it is
/// destroyed. Make one with <see cref="Motions"/>.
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

    /// <param name="owner">The object that the tween belongs to.</param>
    /// <param name="seconds">How long one round takes.</param>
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

    /// <summary>How long all of it takes, delay and rounds included.</summary>
    public float Length => _delay + Seconds * _rounds;

    /// <summary>Whether a sequence moves it.</summary>
    internal bool IsInSequence { get; set; }

    /// <summary>How it swings around a value of its owner, if it does.</summary>
    internal string? Swing { get; set; }

    protected float Seconds { get; set; }

    /// <summary>Sets how the motion spends its time; without an easing it is even.</summary>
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

    /// <summary>Repeats the motion from its begin, for ever or some times.</summary>
    public Tween Loop(int rounds = int.MaxValue)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(rounds, 1);
        _rounds = rounds == int.MaxValue ? float.PositiveInfinity : rounds;
        return this;
    }

    /// <summary>Makes every second round go backward: there and back are two rounds.</summary>
    public Tween BackAndForth(int rounds = int.MaxValue)
    {
        _isBackAndForth = true;
        return Loop(rounds);
    }

    /// <summary>Makes the motion go on in slow motion and freezes as if nothing were.</summary>
    public Tween InRealTime()
    {
        _isInRealTime = true;
        return this;
    }

    /// <summary>Calls back when the motion has reached its end; not when it was stopped.</summary>
    public Tween Then(Action then)
    {
        _then += then;
        return this;
    }

    /// <summary>Ends the motion where it stands.</summary>
    public void Stop() => IsDone = true;

    /// <summary>Jumps to the end of the motion. An endless one stops where it stands.</summary>
    public void Finish()
    {
        if (IsDone) return;
        if (float.IsInfinity(_rounds)) Stop();
        else Move(Length - _time);
    }

    internal void Frame(Clock clock)
    {
        // The frame that made the tween is over already; it only shows its begin.
        if (clock.Frame == _firstFrame) Move(0);
        else Move(_isInRealTime ? clock.RealDelta : clock.Delta);
    }

    /// <summary>Puts everything where it is after some time, the delay included.</summary>
    internal void Seek(float time)
    {
        // A sequence that goes round begins its motions again.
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
        // The last round ends at its own end, not at the next one's begin.
        if (rounds >= _rounds) (round, part) = (_rounds - 1, 1);
        // Whatever a round has at its end happens, also when the frame goes beyond it.
        if (round > _round) Apply(_ease(IsBackward(_round) ? 0 : 1));
        _round = round;
        Apply(_ease(IsBackward(round) ? 1 - part : part));
    }

    internal void End()
    {
        IsDone = true;
        _then?.Invoke();
    }

    /// <summary>Remembers where the motion begins. Called once, when the delay is over.</summary>
    protected virtual void Begin() { }

    /// <summary>Shows a part of the way, 0 at its begin and 1 at its end; swinging easings go beyond.</summary>
    protected abstract void Apply(float part);

    bool IsBackward(float round) => _isBackAndForth && round % 2 != 0;

    void Move(float seconds)
    {
        _time += seconds;
        Seek(_time);
        // Keep the time of endless motions small: after some days, a float can't count single frames any more.
        if (float.IsInfinity(_rounds) && _round >= 2) (_time, _round) = (_time - 2 * Seconds, _round - 2);
        // What the motion called may have stopped it.
        if (!IsDone && _time >= Length) End();
    }
}

/// <summary>The motion of one value.</summary>
sealed class ValueTween<TTarget, T>(
    SceneObject owner, TTarget target, float seconds, T to, Func<TTarget, T> get, Action<TTarget, T> set, Func<T, T, float, T> mix)
    : Tween(owner, seconds)
{
    T _from = get(target);

    protected override void Begin() => _from = get(target);

    protected override void Apply(float part) => set(target, mix(_from, to, part));
}

/// <summary>All running tweens, moved in the order in which they were made.</summary>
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

    /// <summary>Brings an object that swings to rest.</summary>
    internal void FinishSwing(SceneObject owner, string swing) =>
        _running.Find(tween => tween.Owner == owner && tween.Swing == swing && !tween.IsDone)?.Finish();

    internal void Add(Tween tween) => _running.Add(tween);

    internal void Frame(Clock clock)
    {
        // Tweens that are made while others move wait for the next frame.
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
