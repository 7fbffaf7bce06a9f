namespace Rimvale.Engine;

/// <summary>
/// Many small pictures that fly away from the object: sparks, smoke, confetti. They come steadily or in bursts, and play from
/// the beginning whenever the object is switched on.
/// </summary>
public sealed class Particles : Visual
{
    /// <summary>The longest step in which they move, so that a slow frame doesn't show.</summary>
    const float LongestStep = 1 / 30f;

    // They must not touch the game's own dice, or a match would play differently with them.
    static readonly Random Dice = Random.Shared;

    Particle[] _particles = new Particle[16];
    float _time;
    float _due;
    int _nextBurst;

    /// <summary>What they look like, drawn by lot. Without any they are plain squares of one point.</summary>
    public IReadOnlyList<Picture> Pictures { get; init; } = [];

    /// <summary>How many come in a second.</summary>
    public float Rate { get; set; }

    /// <summary>How many come at once, and how many seconds after the start.</summary>
    public IReadOnlyList<(float At, int Count)> Bursts { get; init; } = [];

    /// <summary>How many seconds they come for.</summary>
    public float Duration { get; set; } = 1;

    /// <summary>Whether it begins again after its duration.</summary>
    public bool Loops { get; set; }

    /// <summary>Whether they play by themselves when the object is switched on.</summary>
    public bool PlaysAtOnce { get; set; } = true;

    /// <summary>Whether it looks at the start as if it had been playing for a while.</summary>
    public bool IsWarm { get; set; }

    /// <summary>Whether time goes on for them while the game stands still.</summary>
    public bool IsInRealTime { get; set; }

    /// <summary>Whether they move along with the object instead of staying where they are in the world.</summary>
    public bool IsAttached { get; set; }

    /// <summary>The size of the rectangle around the object that they come from.</summary>
    public Vector2 EmitterSize { get; set; }

    /// <summary>The radius of the circle that they come from.</summary>
    public float Radius { get; set; }

    /// <summary>The angle at which they fly off.</summary>
    public RandomRange Direction { get; set; } = (0, 360);

    /// <summary>How fast they fly off, in units a second.</summary>
    public RandomRange Speed { get; set; }

    /// <summary>What pulls at them, in units a second, each second.</summary>
    public Vector2 Gravity { get; set; }

    /// <summary>How much of their speed the air takes away in a second, from 0 on.</summary>
    public float Drag { get; set; }

    /// <summary>How many seconds each of them lives.</summary>
    public RandomRange Life { get; set; } = 1;

    /// <summary>Their size, compared with the picture's own.</summary>
    public RandomRange Size { get; set; } = 1;

    /// <summary>What the size is multiplied with, from 0 at the beginning of a life to 1 at its end.</summary>
    public Curve? Sizes { get; set; }

    /// <summary>The colours from 0 at the beginning of a life to 1 at its end.</summary>
    public Gradient? Colors { get; set; }

    /// <summary>The angle at which they begin.</summary>
    public RandomRange Rotation { get; set; }

    /// <summary>How fast they turn, in degrees a second.</summary>
    public RandomRange Spin { get; set; }

    /// <summary>How many there are now.</summary>
    public int Count { get; private set; }

    /// <summary>Whether more of them are to come.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Begins anew. Those that are there live on.</summary>
    public void Play()
    {
        IsPlaying = true;
        _time = _due = _nextBurst = 0;
        if (!IsWarm) return;
        for (var passed = 0f; passed < Life.Most; passed += LongestStep) Step(LongestStep);
    }

    /// <summary>Lets no more come. Those that are there live on.</summary>
    public void Stop() => IsPlaying = false;

    /// <summary>Takes all away that are there.</summary>
    public void Clear() => Count = 0;

    /// <summary>Sends some off at once.</summary>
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
            // One density for a whole life, or each would need pictures in many sizes.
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
                // The order is kept, or those that overlap would flicker.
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
