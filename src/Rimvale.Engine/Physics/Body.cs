using nkast.Aether.Physics2D.Dynamics;
using Place = (System.Numerics.Vector2 Position, float Rotation);
using RigidBody = nkast.Aether.Physics2D.Dynamics.Body;

namespace Rimvale.Engine;

/// <summary>
/// A rigid body, which makes its object fall, fly and be pushed. The colliders on and below the object are its shape. When code moves the
/// object, the body continues from there with the same velocity.
/// </summary>
public sealed class Body : Component
{
    readonly RigidBody _rigid = new()
    {
        BodyType = BodyType.Dynamic,
        // Without this, fast bodies would pass through each other. Obstacles stop them in any case.
        IsBullet = true,
        // A sleeping body would have to be woken whenever something changes around it.
        SleepingAllowed = false,
    };
    PhysicsWorld? _world;
    Vector2 _velocity;
    float _spin;

    // The object's position and rotation in its parent: before the last step, after it, and as currently shown between the two.
    Place _before;
    Place _after;
    Place _shown;

    public Body() => Follower = new(this, _rigid);

    /// <summary>
    /// Whether the body stays where code puts its object, like an obstacle. Velocity and spin that are set meanwhile take effect when this
    /// becomes false.
    /// </summary>
    public bool IsKinematic
    {
        get => _rigid.BodyType != BodyType.Dynamic;
        set
        {
            if (value == IsKinematic) return;
            if (_world is not null) Follower.Jump();
            _rigid.ResetDynamics();
            _rigid.BodyType = value ? BodyType.Kinematic : BodyType.Dynamic;
            if (!value)
            {
                Weigh();
                Velocity = _velocity;
                Spin = _spin;
            }
            _velocity = default;
            _spin = 0;
            _before = _after = _shown = default;
        }
    }

    /// <summary>Units a second.</summary>
    public Vector2 Velocity
    {
        get => IsKinematic ? _velocity : _rigid.LinearVelocity.ToNumerics();
        set
        {
            if (IsKinematic) _velocity = value;
            else _rigid.LinearVelocity = value.ToAether();
        }
    }

    /// <summary>Degrees a second, counter-clockwise.</summary>
    public float Spin
    {
        get => IsKinematic ? _spin : float.RadiansToDegrees(_rigid.AngularVelocity);
        set
        {
            if (IsKinematic) _spin = value;
            else _rigid.AngularVelocity = float.DegreesToRadians(value);
        }
    }

    /// <summary>A force that acts on the body all the time, such as wind.</summary>
    public Vector2 Force { get; set; }

    /// <summary>A torque that acts on the body all the time.</summary>
    public float Torque { get; set; }

    /// <summary>The factor by which the world's gravity acts on the body.</summary>
    public float GravityShare { get; set; } = 1;

    /// <summary>How quickly the body loses velocity: at 0.1, about a tenth of it in a second.</summary>
    public float Damping
    {
        get => _rigid.LinearDamping;
        set => _rigid.LinearDamping = value;
    }

    public float SpinDamping
    {
        get => _rigid.AngularDamping;
        set => _rigid.AngularDamping = value;
    }

    public float Mass
    {
        get;
        set
        {
            ArgumentOutOfRangeException.ThrowIfNegativeOrZero(value);
            field = value;
            Weigh();
        }
    } = 1;

    /// <summary>Whether hits can't rotate the body.</summary>
    public bool HasFixedRotation
    {
        get => _rigid.FixedRotation;
        set
        {
            _rigid.FixedRotation = value;
            Weigh();
        }
    }

    /// <summary>Pushes the body once.</summary>
    public void Push(Vector2 impulse) => Velocity += impulse / Mass;

    protected override void OnSwitchedOn()
    {
        _world = PhysicsWorld.Above(Object);
        _world.Bodies.Add(this);
        _world.Aether.Add(_rigid);
        Follower.Jump();
        // Colliders that were active before this body still belong to other rigid bodies. Release them, so that they join this one.
        foreach (var collider in _world.Colliders)
            if (collider.Body == this)
                collider.LetGo();
    }

    protected override void OnSwitchedOff()
    {
        if (_world is null) return;
        // Release the body's colliders. Those that stay switched on become obstacles or join another body.
        foreach (var collider in _world.Colliders)
            if (collider.Carrier == Follower)
                collider.LetGo();
        _world.Bodies.Remove(this);
        _world.Aether.Remove(_rigid);
        _world = null;
    }

    internal Follower Follower { get; }

    Place Place
    {
        get => (Object.Position, Object.Rotation);
        set => (Object.Position, Object.Rotation) = value;
    }

    internal void Prepare(float step, float secondsToCatchUp)
    {
        if (IsKinematic)
        {
            Follower.Follow(step, secondsToCatchUp);
            return;
        }
        var isMoved = Follower.IsBehind;
        // Interpolate shows the object between two steps. If the game hasn't moved the object since, continue from its real position.
        if (Place == _shown) Place = _after;
        if (isMoved) Follower.Jump();
        else Follower.Agree();
        _before = Place;

        var force = Force + _world!.Gravity * (Mass * (GravityShare - 1));
        if (force != Vector2.Zero) _rigid.ApplyForce(force.ToAether(), _rigid.WorldCenter);
        if (Torque != 0) _rigid.ApplyTorque(Torque);
    }

    /// <summary>Moves the object to the body's position after a step.</summary>
    internal void Finish()
    {
        if (IsKinematic) return;
        Object.WorldPosition = _rigid.Position.ToNumerics();
        Object.WorldRotation = float.RadiansToDegrees(_rigid.Rotation);
        Follower.Agree();
        _after = _shown = Place;
    }

    /// <summary>Shows the object between its last two positions, at this fraction of the way.</summary>
    internal void Interpolate(float part)
    {
        if (IsKinematic || Place != _shown) return;
        var isMoved = Follower.IsBehind;
        var turn = MathF.IEEERemainder(_after.Rotation - _before.Rotation, 360);
        Place = (Vector2.Lerp(_before.Position, _after.Position, part), _before.Rotation + turn * part);
        _shown = Place;
        if (!isMoved) Follower.Agree();
    }

    /// <summary>
    /// Applies the mass and the moment of inertia that results from the shape. The library alone would derive the mass from the shape's
    /// size.
    /// </summary>
    internal void Weigh()
    {
        if (IsKinematic) return;
        _rigid.ResetMassData();
        var inertia = _rigid.Inertia / _rigid.Mass;
        _rigid.Mass = Mass;
        _rigid.Inertia = inertia * Mass;
    }
}
