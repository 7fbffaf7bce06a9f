using nkast.Aether.Physics2D.Dynamics;
using Place = (System.Numerics.Vector2 Position, float Rotation);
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

    // The object's places in its parent: before and after the last step, and the one between them that it is shown at.
    Place _before;
    Place _after;
    Place _shown;

    public Body() => Follower = new(this, _rigid);

    /// <summary>Whether the body stays where its object is put, like an obstacle. What it is given meanwhile it starts with when it is let go.</summary>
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
        // Nobody put the object where it was only shown between two steps.
        if (Place == _shown) Place = _after;
        if (isMoved) Follower.Jump();
        else Follower.Agree();
        _before = Place;

        var force = Force + _world!.Gravity * (Mass * (GravityShare - 1));
        if (force != Vector2.Zero) _rigid.ApplyForce(force.ToAether(), _rigid.WorldCenter);
        if (Torque != 0) _rigid.ApplyTorque(Torque);
    }

    /// <summary>Moves the object to where the step brought the body.</summary>
    internal void Finish()
    {
        if (IsKinematic) return;
        Object.WorldPosition = _rigid.Position.ToNumerics();
        Object.WorldRotation = float.RadiansToDegrees(_rigid.Rotation);
        Follower.Agree();
        _after = _shown = Place;
    }

    /// <summary>Shows the object on its way from the last place but one to the last.</summary>
    internal void Interpolate(float part)
    {
        if (IsKinematic || Place != _shown) return;
        var isMoved = Follower.IsBehind;
        var turn = MathF.IEEERemainder(_after.Rotation - _before.Rotation, 360);
        Place = (Vector2.Lerp(_before.Position, _after.Position, part), _before.Rotation + turn * part);
        _shown = Place;
        if (!isMoved) Follower.Agree();
    }

    /// <summary>Spreads the mass over the shape. The library would derive it from the shape's size.</summary>
    internal void Weigh()
    {
        if (IsKinematic) return;
        _rigid.ResetMassData();
        var inertia = _rigid.Inertia / _rigid.Mass;
        _rigid.Mass = Mass;
        _rigid.Inertia = inertia * Mass;
    }
}
