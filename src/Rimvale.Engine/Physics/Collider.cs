using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Collision.Shapes;
using nkast.Aether.Physics2D.Dynamics;

namespace Rimvale.Engine;

/// <summary>
/// A shape that bodies meet. It follows its object however that is moved, turned, scaled or mirrored, and pushes bodies
/// out of its way. On or below an object with a <see cref="Body"/> it is a part of that body. Two obstacles don't meet.
/// </summary>
public abstract class Collider : Component
{
    /// <summary>A shape with less area is squeezed to nothing and meets nobody.</summary>
    private protected const float SmallestArea = 1e-6f;

    readonly List<Collider> _touching = [];
    readonly List<Collider> _ignored = [];
    PhysicsWorld? _world;
    Body? _body;
    Fixture? _fixture;
    Matrix3x2 _place;
    int _layer;
    int _seen;
    bool _isChanged;

    private protected Collider() { }

    /// <summary>The collider met another one. Told after the step, to both.</summary>
    public event Action<Contact>? ContactBegan;

    /// <summary>The other collider is gone: it moved away, was switched off or even destroyed. Told after the step, to both.</summary>
    public event Action<Collider>? ContactEnded;

    /// <summary>What the collider is to those that meet it, such as "Ground".</summary>
    public string Tag { get; set; } = "";

    /// <summary>Whether others pass through, and only the notices tell of it.</summary>
    public bool IsTrigger
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>How rough the surface is. Two that meet have the geometric mean.</summary>
    public float Friction
    {
        get;
        set => Change(ref field, value);
    } = 0.4f;

    /// <summary>The part of the speed that is left after a hit. Two that meet have the larger one.</summary>
    public float Bounce
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>The body that the collider is a part of, if any.</summary>
    public Body? Body
    {
        get
        {
            for (var at = Object; at is not null; at = at.Parent)
                if (at.Find<Body>() is { IsActiveInHierarchy: true } body)
                    return body;
            return null;
        }
    }

    /// <summary>Those that the collider is in contact with, as far as it was told.</summary>
    public IReadOnlyList<Collider> Touching => _touching;

    /// <summary>Lets two colliders pass through each other without notice.</summary>
    public void Ignore(Collider other, bool ignore = true)
    {
        if (ignore == Ignores(other)) return;
        if (ignore)
        {
            _ignored.Add(other);
            other._ignored.Add(this);
        }
        else
        {
            _ignored.Remove(other);
            other._ignored.Remove(this);
        }
        Refilter();
    }

    protected override void OnSwitchedOn()
    {
        _world = PhysicsWorld.Above(Object);
        _world.Colliders.Add(this);
    }

    protected override void OnSwitchedOff()
    {
        LetGo();
        _world?.Colliders.Remove(this);
        _world = null;
    }

    protected override void OnDestroyed()
    {
        foreach (var other in _ignored) other._ignored.Remove(this);
        _ignored.Clear();
    }

    /// <summary>The shape in the physics library, still without a size.</summary>
    private protected abstract Shape CreateShape();

    /// <summary>Gives the shape its size. Answers no when nothing is left of it.</summary>
    private protected abstract bool Fit(Shape shape, in Matrix3x2 place);

    private protected void Change<T>(ref T property, T value)
    {
        if (EqualityComparer<T>.Default.Equals(property, value)) return;
        property = value;
        _isChanged = true;
    }

    /// <summary>What carries the shape through the physics library: the body's follower or the collider's own.</summary>
    internal Follower? Carrier { get; private set; }

    internal bool Ignores(Collider other) => _ignored.Contains(other);

    /// <summary>Has the library ask anew who meets whom.</summary>
    internal void Refilter() => _isChanged = true;

    internal void Prepare(float step, float secondsToCatchUp)
    {
        Refresh();
        if (_body is null) Carrier!.Follow(step, secondsToCatchUp);
    }

    /// <summary>Leaves the rigid body that carries the shape. The next step finds the right one.</summary>
    internal void LetGo()
    {
        if (Carrier is null) return;
        RemoveFixture();
        if (_body is null) _world!.Aether.Remove(Carrier.Rigid);
        _body = null;
        Carrier = null;
    }

    internal bool Covers(Vector2 point)
    {
        Refresh();
        if (_fixture is null) return false;
        var (place, at) = (Carrier!.Place, point.ToAether());
        return _fixture.Shape.TestPoint(ref place, ref at);
    }

    internal bool RayCast(ref RayCastInput ray, out RayCastOutput hit)
    {
        Refresh();
        hit = default;
        if (_fixture is null) return false;
        var place = Carrier!.Place;
        return _fixture.Shape.RayCast(out hit, ref ray, ref place, 0);
    }

    internal void TellBegin(in Contact contact)
    {
        if (IsDestroyed) return;
        _touching.Add(contact.Other);
        try { ContactBegan?.Invoke(contact); }
        catch (Exception error) { Host.Report(error, this); }
    }

    internal void TellEnd(Collider other)
    {
        // Who never heard of the beginning doesn't hear of the end.
        if (!_touching.Remove(other) || IsDestroyed) return;
        try { ContactEnded?.Invoke(other); }
        catch (Exception error) { Host.Report(error, this); }
    }

    /// <summary>Brings the shape up to date with the object and the properties.</summary>
    void Refresh()
    {
        if (Carrier is null) FindCarrier();
        if (!_isChanged && Object.SpaceVersion == _seen && Object.Layer == _layer) return;

        // A body that flies takes its shape along; only what changed between the two has to be done again.
        var place = Object.WorldMatrix * Carrier!.FromWorld;
        _seen = Object.SpaceVersion;
        if (!_isChanged && Object.Layer == _layer && IsAlike(place, _place)) return;
        _place = place;
        _layer = Object.Layer;
        _isChanged = false;
        Rebuild();
    }

    void FindCarrier()
    {
        _isChanged = true;
        _body = Body;
        if (_body is not null)
        {
            Carrier = _body.Follower;
            return;
        }
        Carrier = new(this, new() { BodyType = BodyType.Kinematic });
        _world!.Aether.Add(Carrier.Rigid);
        Carrier.Jump();
    }

    void Rebuild()
    {
        var rigid = Carrier!.Rigid;
        var shape = _fixture?.Shape ?? CreateShape();
        if (!Fit(shape, _place))
        {
            RemoveFixture();
            return;
        }
        if (_fixture is null)
        {
            _fixture = new(shape) { Tag = this };
            rigid.Add(_fixture);
        }
        _fixture.IsSensor = IsTrigger;
        _fixture.Shape.Density = IsTrigger ? 0 : 1;
        _fixture.Friction = Friction;
        _fixture.Restitution = Bounce;
        // Every change of the categories makes the library ask anew who meets whom.
        _fixture.CollisionCategories = Category.None;
        _fixture.CollisionCategories = (Category)(1 << _layer);
        _fixture.CollidesWith = _world!.MeetingsOf(_layer);
        for (var edge = rigid.ContactList; edge is not null; edge = edge.Next)
        {
            edge.Contact.ResetFriction();
            edge.Contact.ResetRestitution();
        }
        _body?.Weigh();
        // Staying where it is tells the library of the new outline.
        var position = rigid.Position;
        rigid.SetTransformIgnoreContacts(ref position, rigid.Rotation);
    }

    void RemoveFixture()
    {
        if (_fixture is null) return;
        Carrier!.Rigid.Remove(_fixture);
        _fixture = null;
        _body?.Weigh();
    }

    static bool IsAlike(in Matrix3x2 a, in Matrix3x2 b)
    {
        const float Tolerance = 1e-4f;
        var difference = a - b;
        return MathF.Abs(difference.M11) < Tolerance && MathF.Abs(difference.M12) < Tolerance
            && MathF.Abs(difference.M21) < Tolerance && MathF.Abs(difference.M22) < Tolerance
            && MathF.Abs(difference.M31) < Tolerance && MathF.Abs(difference.M32) < Tolerance;
    }
}
