namespace Rimvale.Engine;

/// <summary>
/// An effect of many small pictures that fly away from the object, such as sparks, smoke or confetti. They are emitted steadily or in
/// bursts. By default, the effect starts from the beginning whenever the object is switched on.
/// </summary>
public sealed class Particles : Visual
{
    /// <summary>
    /// The maximum step of the simulation, in seconds. Longer frames are divided, so that they don't change the movement.
    /// </summary>
    const float LongestStep = 1 / 30f;

    // Don't use the game's random numbers, or a match would play out differently with particles.
    static readonly Random Dice = Random.Shared;

    Particle[] _particles = new Particle[16];
    float _time;
    float _due;
    int _nextBurst;

    /// <summary>The pictures, of which each particle gets a random one. If empty, the particles are plain squares of one point.</summary>
    public IReadOnlyList<Picture> Pictures { get; init; } = [];

    /// <summary>The number of particles per second.</summary>
    public float Rate { get; set; }

    /// <summary>Groups of particles that are emitted all at once: the seconds after the start, and the number of particles.</summary>
    public IReadOnlyList<(float At, int Count)> Bursts { get; init; } = [];

    /// <summary>How long particles are emitted, in seconds.</summary>
    public float Duration { get; set; } = 1;

    /// <summary>Whether the effect starts again after its duration.</summary>
    public bool Loops { get; set; }

    /// <summary>Whether the effect starts by itself when the object is switched on.</summary>
    public bool PlaysAtOnce { get; set; } = true;

    /// <summary>Whether the effect looks at its start as if it had been playing for a while.</summary>
    public bool IsWarm { get; set; }

    /// <summary>Whether the particles ignore slow motion and freezes of the game time.</summary>
    public bool IsInRealTime { get; set; }

    /// <summary>Whether the particles move along with the object. Otherwise they stay where they are in the world.</summary>
    public bool IsAttached { get; set; }

    /// <summary>The size of the rectangle around the object in which particles start.</summary>
    public Vector2 EmitterSize { get; set; }

    /// <summary>The radius of the circle around the object in which particles start.</summary>
    public float Radius { get; set; }

    /// <summary>The direction in which particles fly off, in degrees.</summary>
    public RandomRange Direction { get; set; } = (0, 360);

    /// <summary>The speed at which particles fly off, in units per second.</summary>
    public RandomRange Speed { get; set; }

    /// <summary>The acceleration of the particles, in units per second squared.</summary>
    public Vector2 Gravity { get; set; }

    /// <summary>The air resistance. After a second, a particle still has the share exp(-Drag) of its speed.</summary>
    public float Drag { get; set; }

    /// <summary>The lifetime of a particle, in seconds.</summary>
    public RandomRange Life { get; set; } = 1;

    /// <summary>The size of a particle, relative to its picture's own size.</summary>
    public RandomRange Size { get; set; } = 1;

    /// <summary>The factor for the size during a particle's life, which starts at position 0 of the curve and ends at 1.</summary>
    public Curve? Sizes { get; set; }

    /// <summary>The colour during a particle's life, which starts at position 0 of the gradient and ends at 1.</summary>
    public Gradient? Colors { get; set; }

    /// <summary>The rotation with which a particle starts, in degrees.</summary>
    public RandomRange Rotation { get; set; }

    /// <summary>The rotation speed of a particle, in degrees per second.</summary>
    public RandomRange Spin { get; set; }

    /// <summary>The number of particles that exist now.</summary>
    public int Count { get; private set; }

    /// <summary>Whether the effect may still emit particles by itself.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Starts from the beginning. Existing particles live on.</summary>
    public void Play()
    {
        IsPlaying = true;
        _time = _due = _nextBurst = 0;
        if (!IsWarm) return;
        for (var passed = 0f; passed < Life.Max; passed += LongestStep) Step(LongestStep);
    }

    /// <summary>Stops emitting particles. Existing ones live on.</summary>
    public void Stop() => IsPlaying = false;

    /// <summary>Removes all particles.</summary>
    public void Clear() => Count = 0;

    /// <summary>Emits a number of particles at once.</summary>
    public void Burst(int count)
    {
        for (var i = 0; i < count; i++) Add();
    }

    protected override void OnSwitchedOn()
    {
        Clear();
        if (PlaysAtOnce) Play();
    }

    protected override void OnFrame()
    {
        if (!IsPlaying && Count == 0) return;
        var left = Math.Min(IsInRealTime ? Clock.RealDelta : Clock.Delta, Clock.LongestFrame);
        for (; left > LongestStep; left -= LongestStep) Step(LongestStep);
        Step(left);
    }

    protected internal override void Paint(Painter painter)
    {
        var place = IsAttached ? Object.WorldMatrix : Matrix3x2.Identity;
        var scale = painter.PixelsPerUnit * painter.UnitsPerPoint * (IsAttached ? new Vector2(place.M21, place.M22).Length() : 1);
        for (var i = 0; i < Count; i++)
        {
            ref readonly var it = ref _particles[i];
            var age = it.Age / it.Life;
            var size = it.Size * (Sizes?.At(age) ?? 1);
            var picture = Pictures.Count > 0 ? Pictures[it.Picture] : null;
            var half = (picture?.Size ?? Vector2.One) * painter.UnitsPerPoint * size / 2;
            // Use one resolution for a particle's whole life, or pictures would be rasterized in many sizes.
            var region = picture?.RegionFor(scale * it.Size) ?? Region.White;
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(it.Rotation));
            var own = new Matrix3x2(cos, sin, -sin, cos, it.Position.X, it.Position.Y);
            painter.Quad(region, -half, half, IsAttached ? own * place : own, Colors is null ? Color : Colors.At(age) * Color);
        }
    }

    void Step(float seconds)
    {
        Move(seconds);
        if (!IsPlaying) return;
        _time += seconds;
        for (; _nextBurst < Bursts.Count && Bursts[_nextBurst].At <= _time; _nextBurst++) Burst(Bursts[_nextBurst].Count);
        for (_due += Rate * seconds; _due >= 1; _due--) Add();
        if (_time < Duration) return;
        _time -= Duration;
        _nextBurst = 0;
        IsPlaying = Loops;
    }

    void Move(float seconds)
    {
        var slowing = MathF.Exp(-Drag * seconds);
        for (var i = Count - 1; i >= 0; i--)
        {
            ref var it = ref _particles[i];
            it.Age += seconds;
            if (it.Age >= it.Life)
            {
                // Keep the order, or overlapping particles would flicker.
                Array.Copy(_particles, i + 1, _particles, i, --Count - i);
                continue;
            }
            it.Velocity = (it.Velocity + Gravity * seconds) * slowing;
            it.Position += it.Velocity * seconds;
            it.Rotation += it.Spin * seconds;
        }
    }

    void Add()
    {
        if (Count == _particles.Length) Array.Resize(ref _particles, Count * 2);
        var from = EmitterSize * (new Vector2(Dice.NextSingle(), Dice.NextSingle()) - new Vector2(0.5f));
        if (Radius > 0) from += Ray(Dice.NextSingle() * 360) * Radius * MathF.Sqrt(Dice.NextSingle());
        var velocity = Ray(Direction.Sample(Dice)) * Speed.Sample(Dice);
        var size = Size.Sample(Dice);
        var rotation = Rotation.Sample(Dice);
        if (!IsAttached)
        {
            var place = Object.WorldMatrix;
            from = Vector2.Transform(from, place);
            velocity = Vector2.TransformNormal(velocity, place);
            size *= new Vector2(place.M21, place.M22).Length();
            rotation += Object.WorldRotation;
        }
        _particles[Count++] = new Particle
        {
            Position = from,
            Velocity = velocity,
            Rotation = rotation,
            Spin = Spin.Sample(Dice),
            Size = size,
            Life = Math.Max(Life.Sample(Dice), 0.001f),
            Picture = Pictures.Count > 0 ? Dice.Next(Pictures.Count) : 0,
        };
    }

    static Vector2 Ray(float angle)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle));
        return new(cos, sin);
    }

    struct Particle
    {
        public Vector2 Position;
        public Vector2 Velocity;
        public float Rotation;
        public float Spin;
        public float Size;
        public float Age;
        public float Life;
        public int Picture;
    }
}
