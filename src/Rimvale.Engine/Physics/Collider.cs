using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Collision.Shapes;
using nkast.Aether.Physics2D.Dynamics;

namespace Rimvale.Engine;

/// <summary>
/// A shape that bodies collide with. It follows its object, even if that is moved, rotated, scaled or mirrored, and pushes bodies out of
/// its way. On or below an object with a <see cref="Body"/>, it is a part of that body; otherwise it is an obstacle. Obstacles don't
/// collide with each other.
/// </summary>
public abstract class Collider : Component
{
    /// <summary>The minimum area of a shape. A smaller one, such as on an object that is scaled to 0, collides with nothing.</summary>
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

    /// <summary>Raised on both colliders when a contact has begun, after the physics step.</summary>
    public event Action<Contact>? ContactBegan;

    /// <summary>
    /// Raised on both colliders when their contact has ended, after the physics step. The other collider may have been switched off or even
    /// destroyed.
    /// </summary>
    public event Action<Collider>? ContactEnded;

    /// <summary>A word that tells other objects what they have hit, such as "Ground".</summary>
    public string Tag { get; set; } = "";

    /// <summary>Whether bodies pass through the collider, so that it only raises the contact events.</summary>
    public bool IsTrigger
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>The roughness of the surface. A contact uses the geometric mean of both colliders' values.</summary>
    public float Friction
    {
        get;
        set => Change(ref field, value);
    } = 0.4f;

    /// <summary>The part of the speed that is left after a hit. A contact uses the larger one of both colliders' values.</summary>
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

    /// <summary>The colliders that are in contact with this one, according to the events raised so far.</summary>
    public IReadOnlyList<Collider> Touching => _touching;

    /// <summary>Makes this collider and another one pass through each other without events, or collide again.</summary>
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

    /// <summary>Creates the shape for the physics library. <see cref="Fit"/> gives it its size.</summary>
    private protected abstract Shape CreateShape();

    /// <summary>Sets the size and position of the shape. Returns false if it is too small to collide with anything.</summary>
    private protected abstract bool Fit(Shape shape, in Matrix3x2 place);

    private protected void Change<T>(ref T property, T value)
    {
        if (EqualityComparer<T>.Default.Equals(property, value)) return;
        property = value;
        _isChanged = true;
    }

    /// <summary>
    /// The link to the rigid body that has the shape: that of <see cref="Body"/> or, for an obstacle, the collider's own.
    /// </summary>
    internal Follower? Carrier { get; private set; }

    internal bool Ignores(Collider other) => _ignored.Contains(other);

    /// <summary>Makes the physics library check again what the collider collides with.</summary>
    internal void Refilter() => _isChanged = true;

    internal void Prepare(float step, float secondsToCatchUp)
    {
        Refresh();
        if (_body is null) Carrier!.Follow(step, secondsToCatchUp);
    }

    /// <summary>Removes the shape from its rigid body. <see cref="Refresh"/> finds the new rigid body and adds the shape to it.</summary>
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
        // If the beginning of a contact wasn't reported, its end isn't either.
        if (!_touching.Remove(other) || IsDestroyed) return;
        try { ContactEnded?.Invoke(other); }
        catch (Exception error) { Host.Report(error, this); }
    }

    /// <summary>Updates the shape if the object or a property has changed.</summary>
    void Refresh()
    {
        if (Carrier is null) FindCarrier();
        if (!_isChanged && Object.SpaceVersion == _seen && Object.Layer == _layer) return;

        // The shape moves along with its body, so rebuild it only if something besides the body's position and rotation has changed.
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
        // Any change of the categories makes the physics library check again what collides with what.
        _fixture.CollisionCategories = Category.None;
        _fixture.CollisionCategories = (Category)(1 << _layer);
        _fixture.CollidesWith = _world!.MeetingsOf(_layer);
        for (var edge = rigid.ContactList; edge is not null; edge = edge.Next)
        {
            edge.Contact.ResetFriction();
            edge.Contact.ResetRestitution();
        }
        _body?.Weigh();
        // Setting the same position again makes the physics library notice the new outline.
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
