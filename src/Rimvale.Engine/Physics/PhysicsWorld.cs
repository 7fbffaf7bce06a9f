using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Dynamics;

namespace Rimvale.Engine;

/// <summary>
/// A space in which bodies fall, fly and meet colliders. It holds everything that hangs below its object, down to the
/// next world. Whoever owns it steps it, or it steps itself each frame when <see cref="OwnStep"/> says so.
/// </summary>
/// <remarks>
/// The physics library sets some limits: a body goes at most 2 units in a step (119 a second at 0.0167 s), hits slower
/// than 1 unit a second don't bounce, polygons stand out by a skin of 0.01 units, and triggers notice only what is in
/// them when a step ends, so they had better not be thinner than a fast ball's step.
/// </remarks>
public sealed class PhysicsWorld : Component
{
    readonly List<ContactEvent> _notices = [];
    readonly uint[] _meetings = new uint[32];
    float _unstepped;
    double _now;
    float _secondsToCatchUp;

    public PhysicsWorld()
    {
        Array.Fill(_meetings, uint.MaxValue);
        Gravity = new(0, -9.81f);
        Aether.ContactManager.ContactFilter = static (a, b) => !((Collider)a.Tag).Ignores((Collider)b.Tag);
        Aether.ContactManager.BeginContact = contact =>
        {
            _notices.Add(ContactEvent.OfBegin(contact));
            return true;
        };
        Aether.ContactManager.EndContact = contact => _notices.Add(ContactEvent.OfEnd(contact));
    }

    public Vector2 Gravity
    {
        get => Aether.Gravity.ToNumerics();
        set => Aether.Gravity = value.ToAether();
    }

    /// <summary>
    /// The length in seconds of the steps that the world takes by itself, before the objects' frame. Without one its
    /// owner calls <see cref="Step"/>.
    /// </summary>
    public float? OwnStep { get; set; }

    internal World Aether { get; } = new();

    internal List<Body> Bodies { get; } = [];

    internal List<Collider> Colliders { get; } = [];

    /// <summary>
    /// Moves everything on by a moment, which should always be equally long, and then tells the colliders what met.
    /// Velocities change first and places after them (v += a·t, p += v·t). So after n steps of t a free flight is at
    /// p + v·nt + a·(nt)²/2 + a·nt·t/2: it runs below the parabola by the last term, and exactly on the parabola of
    /// a throw with v + a·t/2.
    /// </summary>
    public void Step(float seconds)
    {
        // What the game moved since the last steps moves now in the time that passed meanwhile.
        if (Clock.Now > _now)
        {
            _secondsToCatchUp = MathF.Min((float)(Clock.Now - _now), Clock.LongestFrame);
            _now = Clock.Now;
        }
        foreach (var body in Bodies) body.Prepare(seconds, _secondsToCatchUp);
        foreach (var collider in Colliders) collider.Prepare(seconds, _secondsToCatchUp);
        _secondsToCatchUp -= seconds;

        Aether.Step(seconds);
        foreach (var body in Bodies) body.Finish();
        Tell();
    }

    /// <summary>
    /// Shows the bodies between their last two places, so that they move evenly when frames and steps don't meet.
    /// Call it after a frame's steps with the part of a step that is left over. The next step goes on from the true places.
    /// </summary>
    public void Interpolate(float part)
    {
        foreach (var body in Bodies) body.Interpolate(part);
    }

    /// <summary>Whether the colliders of two layers meet. At first all do.</summary>
    public bool Meets(int layer, int other) => (_meetings[layer] >> other & 1) != 0;

    public void SetMeets(int layer, int other, bool meets)
    {
        if (Meets(layer, other) == meets) return;
        _meetings[layer] ^= 1u << other;
        if (layer != other) _meetings[other] ^= 1u << layer;
        foreach (var collider in Colliders) collider.Refilter();
    }

    /// <summary>The nearest collider under a point, on some layers or on any.</summary>
    public Collider? HitTest(Vector2 point, Layers? layers = null)
    {
        Collider? nearest = null;
        foreach (var collider in Colliders)
            if (Allows(layers, collider) && collider.Covers(point) && (nearest is null || IsNearer(collider, nearest)))
                nearest = collider;
        return nearest;
    }

    /// <summary>Adds all colliders under a point to a list, the nearest first.</summary>
    public void HitTest(Vector2 point, List<Collider> into, Layers? layers = null)
    {
        var first = into.Count;
        foreach (var collider in Colliders)
        {
            if (!Allows(layers, collider) || !collider.Covers(point)) continue;
            var at = into.Count;
            while (at > first && IsNearer(collider, into[at - 1])) at--;
            into.Insert(at, collider);
        }
    }

    /// <summary>The first collider on the straight way between two points. One that covers the start isn't met.</summary>
    public Contact? FirstAlong(Vector2 from, Vector2 to, Layers? layers = null)
    {
        Contact? first = null;
        var ray = new RayCastInput { Point1 = from.ToAether(), Point2 = to.ToAether(), MaxFraction = 1 };
        foreach (var collider in Colliders)
        {
            if (!Allows(layers, collider) || !collider.RayCast(ref ray, out var hit)) continue;
            ray.MaxFraction = hit.Fraction;
            first = new(collider, Vector2.Lerp(from, to, hit.Fraction), hit.Normal.ToNumerics(), 0);
        }
        return first;
    }

    protected override void OnSwitchedOn() => Host.Worlds.Add(this);

    protected override void OnSwitchedOff() => Host.Worlds.Remove(this);

    internal static PhysicsWorld Above(SceneObject it) =>
        it.FindAbove<PhysicsWorld>() ?? throw new InvalidOperationException($"There is no {nameof(PhysicsWorld)} above \"{it}\".");

    internal void RunFrame()
    {
        if (OwnStep is not { } step) return;
        _unstepped += Clock.Delta;
        for (; _unstepped >= step; _unstepped -= step) Step(step);
        Interpolate(_unstepped / step);
    }

    /// <summary>The layers that one layer meets, as the physics library wants them.</summary>
    internal Category MeetingsOf(int layer) => (Category)_meetings[layer];

    static bool Allows(Layers? layers, Collider collider) => layers?.Has(collider.Object.Layer) ?? true;

    // Of two at the same depth the later one is drawn above.
    static bool IsNearer(Collider later, Collider other) => later.Object.WorldDepth <= other.Object.WorldDepth;

    void Tell()
    {
        // Listeners may end contacts, which adds to the list.
        for (var i = 0; i < _notices.Count; i++) _notices[i].Tell();
        _notices.Clear();
    }
}
