namespace Rimvale.Engine;

/// <summary>An animation of several objects. It sets their values and makes calls at given times.</summary>
public sealed class Timeline(float seconds)
{
    readonly List<Action<float>> _tracks = [];
    readonly List<(float At, Action Call)> _calls = [];

    public float Seconds => seconds;

    /// <summary>Whether the timeline starts again at its end.</summary>
    public bool IsLoop { get; init; }

    public Timeline Position(SceneObject it, params (float At, Vector2 Value)[] poses) =>
        Track(it, static (it, value) => it.Position = value, Vector2.Lerp, poses);

    public Timeline Rotation(SceneObject it, params (float At, float Value)[] poses) =>
        Track(it, static (it, value) => it.Rotation = value, float.Lerp, poses);

    public Timeline Scale(SceneObject it, params (float At, Vector2 Value)[] poses) =>
        Track(it, static (it, value) => it.Scale = value, Vector2.Lerp, poses);

    public Timeline Alpha(Visual it, params (float At, float Value)[] poses) =>
        Track(it, static (it, value) => it.Alpha = value, float.Lerp, poses);

    public Timeline Color(Visual it, params (float At, Color Value)[] poses) =>
        Track(it, static (it, value) => it.Color = value, Engine.Color.Mix, poses);

    /// <summary>Animates any number, by calling its setter.</summary>
    public Timeline Number(Action<float> set, params (float At, float Value)[] poses) =>
        Track(set, static (set, value) => set(value), float.Lerp, poses);

    /// <summary>Adds a call at the given time. It is made even if a long frame skips that time.</summary>
    public Timeline Call(float at, Action call)
    {
        var place = _calls.FindIndex(other => other.At > at);
        _calls.Insert(place < 0 ? _calls.Count : place, (at, call));
        return this;
    }

    /// <summary>Shows the state at the given time, without making calls.</summary>
    public void Show(float time)
    {
        foreach (var track in _tracks) track(time);
    }

    /// <summary>
    /// Makes the calls whose times are later than <paramref name="after"/>, up to and including <paramref name="upTo"/>. If a call stops
    /// the tween <paramref name="player"/>, the remaining calls aren't made.
    /// </summary>
    internal void CallBetween(float after, float upTo, Tween player)
    {
        for (var i = 0; i < _calls.Count && !player.IsDone; i++)
            if (_calls[i].At > after && _calls[i].At <= upTo)
                _calls[i].Call();
    }

    Timeline Track<TTarget, T>(TTarget target, Action<TTarget, T> set, Func<T, T, float, T> mix, (float At, T Value)[] poses)
    {
        if (poses.Length == 0) throw new ArgumentException("A track needs a pose.", nameof(poses));
        _tracks.Add(time =>
        {
            var next = 0;
            while (next < poses.Length && poses[next].At <= time) next++;
            if (next == 0) set(target, poses[0].Value);
            else if (next == poses.Length) set(target, poses[^1].Value);
            else
            {
                var (from, to) = (poses[next - 1], poses[next]);
                set(target, mix(from.Value, to.Value, Easing.InOutQuad((time - from.At) / (to.At - from.At))));
            }
        });
        return this;
    }
}

/// <summary>
/// The timelines of an object, by name. One of them plays at a time. It continues while the object is switched off, so that none of its
/// calls is lost.
/// </summary>
public sealed class Timelines : Component
{
    readonly Dictionary<string, Timeline> _timelines = [];
    Player? _player;

    /// <summary>The name of the timeline that is playing, or null.</summary>
    public string? Playing => _player is { IsDone: false } ? _player.Name : null;

    public Timelines Add(string name, Timeline timeline)
    {
        _timelines.Add(name, timeline);
        return this;
    }

    /// <summary>Plays a timeline from its start. It replaces the one that is playing.</summary>
    public Tween Play(string name)
    {
        var timeline = Find(name);
        Stop();
        _player = new Player(Object, name, timeline);
        if (timeline.IsLoop) _player.Loop();
        return _player;
    }

    /// <summary>Stops the timeline that is playing, and shows the state of the named one at the given time.</summary>
    public void Show(string name, float time)
    {
        Stop();
        Find(name).Show(time);
    }

    /// <summary>Stops the timeline that is playing. The object stays as it is at that moment.</summary>
    public void Stop() => _player?.Stop();

    Timeline Find(string name) =>
        _timelines.TryGetValue(name, out var timeline)
            ? timeline
            : throw new KeyNotFoundException($"\"{Object}\" has no timeline \"{name}\".");

    sealed class Player(SceneObject owner, string name, Timeline timeline) : Tween(owner, timeline.Seconds)
    {
        // Before the start, so that a call at 0 is made too.
        float _time = -1;

        public string Name => name;

        protected override void Apply(float part)
        {
            var time = part * Seconds;
            var before = time < _time ? -1 : _time;
            _time = time;
            timeline.Show(time);
            timeline.CallBetween(before, time, this);
        }
    }
}
