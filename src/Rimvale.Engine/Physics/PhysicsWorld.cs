using System.Numerics;
using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Dynamics;

namespace Rimvale.Engine;

/// <summary>
/// A space in which bodies fall, fly and meet colliders. It holds everything that hangs below its object, down to the
/// next world. Whoever owns it steps it, or it steps itself each frame when <see cref="OwnStep"/> says so.
/// </summary>
/// <remarks>
/// The physics library fixes three limits: a body goes at most 2 units in a step (119 a second at 0.0167 s), hits
/// slower than 1 unit a second don't bounce, and polygons stand out by a skin of 0.01 units.
/// </remarks>
public sealed class PhysicsWorld : Component
{
    readonly World _aether = new();
    readonly List<Body> _bodies = [];
    readonly List<Collider> _colliders = [];
    readonly List<Notice> _notices = [];
    readonly uint[] _meetings = new uint[32];
    float _unstepped;
    double _now;
    float _secondsToCatchUp;

    public PhysicsWorld()
    {
        Array.Fill(_meetings, uint.MaxValue);
        Gravity = new(0, -9.81f);
        _aether.ContactManager.ContactFilter = static (a, b) => !((Collider)a.Tag).Ignores((Collider)b.Tag);
        _aether.ContactManager.BeginContact = contact =>
        {
            _notices.Add(Notice.OfBegin(contact));
            return true;
        };
        _aether.ContactManager.EndContact = contact => _notices.Add(Notice.OfEnd(contact));
    }

    public Vector2 Gravity
    {
        get => _aether.Gravity.ToNumerics();
        set => _aether.Gravity = value.ToAether();
    }

    /// <summary>The length in seconds of the steps that the world takes by itself, before the objects' frame. Without one, its owner calls <see cref="Step"/>.</summary>
    public float? OwnStep { get; set; }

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
        foreach (var body in _bodies) body.Prepare(seconds, _secondsToCatchUp);
        foreach (var collider in _colliders) collider.Prepare(seconds, _secondsToCatchUp);
        _secondsToCatchUp -= seconds;

        _aether.Step(seconds);
        foreach (var body in _bodies) body.Show();
        Tell();
    }

    /// <summary>
    /// Shows the bodies between their last two places, so that they move evenly when frames and steps don't meet.
    /// Call it after a frame's steps with the part of a step that is left over.
    /// </summary>
    public void Interpolate(float part)
    {
        foreach (var body in _bodies) body.Show(part);
    }

    /// <summary>Whether the colliders of two layers meet. At first all do.</summary>
    public bool Meets(int layer, int other) => (_meetings[layer] >> other & 1) != 0;

    public void SetMeets(int layer, int other, bool meets)
    {
        if (Meets(layer, other) == meets) return;
        _meetings[layer] ^= 1u << other;
        if (layer != other) _meetings[other] ^= 1u << layer;
        foreach (var collider in _colliders) collider.Changed();
    }

    /// <summary>The nearest collider under a point, on one layer or on any.</summary>
    public Collider? FindAt(Vector2 point, int? layer = null)
    {
        Collider? nearest = null;
        foreach (var collider in _colliders)
            if (IsOnLayer(collider, layer) && collider.Covers(point) && (nearest is null || IsNearer(collider, nearest)))
                nearest = collider;
        return nearest;
    }

    /// <summary>Adds all colliders under a point to a list, the nearest first.</summary>
    public void CollectAt(Vector2 point, List<Collider> into, int? layer = null)
    {
        var first = into.Count;
        foreach (var collider in _colliders)
        {
            if (!IsOnLayer(collider, layer) || !collider.Covers(point)) continue;
            var at = into.Count;
            while (at > first && IsNearer(collider, into[at - 1])) at--;
            into.Insert(at, collider);
        }
    }

    /// <summary>The first collider on the straight way between two points. One that covers the start isn't met.</summary>
    public Contact? FindAlong(Vector2 from, Vector2 to, int? layer = null)
    {
        Contact? first = null;
        var ray = new RayCastInput { Point1 = from.ToAether(), Point2 = to.ToAether(), MaxFraction = 1 };
        foreach (var collider in _colliders)
        {
            if (!IsOnLayer(collider, layer) || !collider.Cross(ref ray, out var hit)) continue;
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

    internal void Join(Body body, Follower follower)
    {
        _bodies.Add(body);
        Join(follower);
    }

    internal void Leave(Body body, Follower follower)
    {
        _bodies.Remove(body);
        // The colliders find another carrier, or are about to leave too.
        foreach (var collider in _colliders) collider.LetGo(follower);
        Leave(follower);
    }

    internal void Join(Follower follower) => _aether.Add(follower.Rigid);

    internal void Leave(Follower follower) => _aether.Remove(follower.Rigid);

    internal void Join(Collider collider) => _colliders.Add(collider);

    internal void Leave(Collider collider) => _colliders.Remove(collider);

    internal Category MeetingsOf(int layer) => (Category)_meetings[layer];

    static bool IsOnLayer(Collider collider, int? layer) => layer is null || collider.Object.Layer == layer;

    static bool IsNearer(Collider collider, Collider other) => collider.Object.WorldDepth < other.Object.WorldDepth;

    void Tell()
    {
        // Listeners may end contacts, which adds to the list.
        for (var i = 0; i < _notices.Count; i++) _notices[i].Tell();
        _notices.Clear();
    }
}
