using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using RigidBody = nkast.Aether.Physics2D.Dynamics.Body;

namespace Rimvale.Engine;

/// <summary>
/// Makes its object fly, fall and be pushed. The colliders on and below the object are its shape. When code moves the
/// object, the body goes on from there with its velocity.
/// </summary>
public sealed class Body : Component
{
    readonly RigidBody _rigid = new()
    {
        BodyType = BodyType.Dynamic,
        // So that fast bodies don't pass through each other; with obstacles it is a matter of course.
        IsBullet = true,
        // A sleeping one would have to be woken by whatever changes around it.
        SleepingAllowed = false,
    };
    PhysicsWorld? _world;
    Vector2 _velocity;
    float _spin;
    Vector2 _lastPosition;
    float _lastRotation;

    public Body() => Follower = new(this, _rigid);

    /// <summary>Whether the body stays where its object is put, like an obstacle. What it is given meanwhile it starts with when it is let go.</summary>
    public bool IsStill
    {
        get => _rigid.BodyType != BodyType.Dynamic;
        set
        {
            if (value == IsStill) return;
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
        }
    }

    /// <summary>Units a second.</summary>
    public Vector2 Velocity
    {
        get => IsStill ? _velocity : _rigid.LinearVelocity.ToNumerics();
        set
        {
            if (IsStill) _velocity = value;
            else _rigid.LinearVelocity = value.ToAether();
        }
    }

    /// <summary>Degrees a second, counter-clockwise.</summary>
    public float Spin
    {
        get => IsStill ? _spin : float.RadiansToDegrees(_rigid.AngularVelocity);
        set
        {
            if (IsStill) _spin = value;
            else _rigid.AngularVelocity = float.DegreesToRadians(value);
        }
    }

    /// <summary>What pushes the body on and on, such as wind.</summary>
    public Vector2 Force { get; set; }

    /// <summary>What turns the body on and on.</summary>
    public float Torque { get; set; }

    /// <summary>How much of the world's gravity acts on the body.</summary>
    public float GravityShare { get; set; } = 1;

    /// <summary>The part of the velocity that is lost in a second.</summary>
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

    /// <summary>Whether hits don't turn the body.</summary>
    public bool HasFixedRotation
    {
        get => _rigid.FixedRotation;
        set
        {
            _rigid.FixedRotation = value;
            Weigh();
        }
    }

    /// <summary>Gives the body a single push.</summary>
    public void Push(Vector2 impulse) => Velocity += impulse / Mass;

    protected override void OnSwitchedOn()
    {
        _world = PhysicsWorld.Above(Object);
        _world.Bodies.Add(this);
        _world.Aether.Add(_rigid);
        Follower.Jump();
        // Colliders that were here before have stood as obstacles so far.
        foreach (var collider in _world.Colliders)
            if (collider.Body == this)
                collider.LetGo();
    }

    protected override void OnSwitchedOff()
    {
        if (_world is null) return;
        // The colliders find another carrier, or are about to leave too.
        foreach (var collider in _world.Colliders)
            if (collider.Carrier == Follower)
                collider.LetGo();
        _world.Bodies.Remove(this);
        _world.Aether.Remove(_rigid);
        _world = null;
    }

    internal Follower Follower { get; }

    internal void Prepare(float step, float secondsToCatchUp)
    {
        if (IsStill)
        {
            Follower.Follow(step, secondsToCatchUp);
            return;
        }
        if (Follower.IsBehind) Follower.Jump();
        _lastPosition = _rigid.Position.ToNumerics();
        _lastRotation = _rigid.Rotation;

        var force = Force + _world!.Gravity * (Mass * (GravityShare - 1));
        if (force != Vector2.Zero) _rigid.ApplyForce(force.ToAether(), _rigid.WorldCenter);
        if (Torque != 0) _rigid.ApplyTorque(Torque);
    }

    /// <summary>Moves the object to the body, or a part of the way from where it was a step before.</summary>
    internal void Show(float part = 1)
    {
        if (IsStill || Follower.IsBehind) return;
        Object.WorldPosition = Vector2.Lerp(_lastPosition, _rigid.Position.ToNumerics(), part);
        Object.WorldRotation = float.RadiansToDegrees(float.Lerp(_lastRotation, _rigid.Rotation, part));
        Follower.Agree();
    }

    /// <summary>Spreads the mass over the shape. The library would derive it from the shape's size.</summary>
    internal void Weigh()
    {
        if (IsStill) return;
        _rigid.ResetMassData();
        var inertia = _rigid.Inertia / _rigid.Mass;
        _rigid.Mass = Mass;
        _rigid.Inertia = inertia * Mass;
    }
}
