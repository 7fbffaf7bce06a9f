using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Dynamics;

namespace Rimvale.Engine;

/// <summary>
/// A space in which bodies fall, fly and hit colliders. It contains the bodies and colliders on and below its object, except for those in
/// another world further down. The game calls <see cref="Step"/>, unless <see cref="OwnStep"/> is set.
/// </summary>
/// <remarks>
/// The physics library sets some limits. A body moves at most 2 units in a step (about 120 a second at 0.0167 s). Hits slower than 1 unit a
/// second don't bounce. Polygons are larger by a skin of 0.01 units. A trigger only notices what is inside it at the end of a step, so it
/// should be thicker than the distance that a fast ball moves in a step.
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
    /// The length in seconds of the steps that the world makes by itself, before the components' OnFrame. If it is null, the game calls
    /// <see cref="Step"/>.
    /// </summary>
    public float? OwnStep { get; set; }

    internal World Aether { get; } = new();

    internal List<Body> Bodies { get; } = [];

    internal List<Collider> Colliders { get; } = [];

    /// <summary>
    /// Simulates one step and then raises the contact events. All steps should have the same length. A step of length t first changes the
    /// velocity of a body and then moves the body with the new velocity (v += a·t, p += v·t). So a body that is thrown with the velocity v
    /// doesn't fly along the exact parabola for v, but along the one for v + a·t/2.
    /// </summary>
    public void Step(float seconds)
    {
        // A frame can have several steps. Obstacles and kinematic bodies move evenly during all of them, to catch up with their objects.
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
    /// Shows the bodies between their last two positions, so that they move evenly although frames and steps differ in length. Call this
    /// after a frame's steps, with the fraction of a step that is left over. The next step continues from the real positions.
    /// </summary>
    public void Interpolate(float part)
    {
        foreach (var body in Bodies) body.Interpolate(part);
    }

    /// <summary>Returns whether the colliders of two layers collide with each other. By default, all layers do.</summary>
    public bool Meets(int layer, int other) => (_meetings[layer] >> other & 1) != 0;

    public void SetMeets(int layer, int other, bool meets)
    {
        if (Meets(layer, other) == meets) return;
        _meetings[layer] ^= 1u << other;
        if (layer != other) _meetings[other] ^= 1u << layer;
        foreach (var collider in Colliders) collider.Refilter();
    }

    /// <summary>Returns the frontmost collider at a point, on the given layers or on any.</summary>
    public Collider? HitTest(Vector2 point, Layers? layers = null)
    {
        Collider? nearest = null;
        foreach (var collider in Colliders)
            if (Allows(layers, collider) && collider.Covers(point) && (nearest is null || IsNearer(collider, nearest)))
                nearest = collider;
        return nearest;
    }

    /// <summary>Adds all colliders at a point to a list, the frontmost first.</summary>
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

    /// <summary>Returns the first collider on the straight line between two points. Colliders that contain the start are ignored.</summary>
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

    /// <summary>Returns the layers with which a layer collides, in the form that the physics library needs.</summary>
    internal Category MeetingsOf(int layer) => (Category)_meetings[layer];

    static bool Allows(Layers? layers, Collider collider) => layers?.Has(collider.Object.Layer) ?? true;

    // Of two colliders at the same depth, the later one is usually drawn in front.
    static bool IsNearer(Collider later, Collider other) => later.Object.WorldDepth <= other.Object.WorldDepth;

    void Tell()
    {
        // Listeners can end contacts, which adds events to the list.
        for (var i = 0; i < _notices.Count; i++) _notices[i].Tell();
        _notices.Clear();
    }
}
