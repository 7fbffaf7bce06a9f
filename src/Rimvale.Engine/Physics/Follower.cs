using nkast.Aether.Physics2D.Common;
using nkast.Aether.Physics2D.Dynamics;
using AetherVector2 = nkast.Aether.Physics2D.Common.Vector2;
using Complex = nkast.Aether.Physics2D.Common.Complex;
using RigidBody = nkast.Aether.Physics2D.Dynamics.Body;
using Vector2 = System.Numerics.Vector2;

namespace Rimvale.Engine;

/// <summary>
/// The link between a component's object and a rigid body of the physics library. It keeps the rigid body where the object is.
/// </summary>
sealed class Follower(Component leader, RigidBody rigid)
{
    /// <summary>
    /// The maximum speed at which a moved object pushes others, in units or radians a second. An object that the game moves faster jumps to
    /// its new position, and pushes nothing on its way.
    /// </summary>
    const float FastestPush = 25;

    int _seen = -1;
    bool _isMoving;
    float _secondsToGo;

    public RigidBody Rigid => rigid;

    /// <summary>Whether the object has moved since <see cref="Agree"/> was last called.</summary>
    public bool IsBehind => leader.Object.SpaceVersion != _seen;

    /// <summary>The object's position and rotation in the world, without its scale.</summary>
    public Transform Place
    {
        get
        {
            var world = leader.Object.WorldMatrix;
            var width = new Vector2(world.M11, world.M12).Length();
            var direction = width > 0 ? new Complex(world.M11 / width, world.M12 / width) : Complex.One;
            return new(world.Translation.ToAether(), direction);
        }
    }

    /// <summary>
    /// The matrix that converts world positions to the rigid body's space. It assumes that the rigid body is where the object is now.
    /// </summary>
    public Matrix3x2 FromWorld
    {
        get
        {
            var place = Place;
            var (cos, sin, x, y) = (place.q.R, place.q.i, place.p.X, place.p.Y);
            return new(cos, -sin, sin, cos, -x * cos - y * sin, x * sin - y * cos);
        }
    }

    /// <summary>
    /// Records that the rigid body is where the object is now. <see cref="IsBehind"/> is false until the object moves again.
    /// </summary>
    public void Agree()
    {
        // SpaceVersion only counts the next movement after the matrix has been read.
        _ = leader.Object.WorldMatrix;
        _seen = leader.Object.SpaceVersion;
    }

    /// <summary>Moves the rigid body to the object at once. A dynamic one keeps its velocity.</summary>
    public void Jump()
    {
        var place = Place;
        rigid.SetTransformIgnoreContacts(ref place.p, place.q.Phase);
        if (rigid.BodyType == BodyType.Kinematic) rigid.ResetDynamics();
        _isMoving = false;
        Agree();
    }

    /// <summary>
    /// Moves the rigid body towards the object, at the speed that gets it there in time, so that it pushes what is in its way.
    /// </summary>
    public void Follow(float step, float secondsToCatchUp)
    {
        if (IsBehind)
        {
            Agree();
            _isMoving = true;
            _secondsToGo = secondsToCatchUp;
        }
        else if (!_isMoving)
        {
            return;
        }
        else if (_secondsToGo <= 0)
        {
            Jump();
            return;
        }

        var place = Place;
        var part = 1 / MathF.Max(step, _secondsToGo);
        var velocity = (place.p - rigid.Position) * part;
        var spin = MathF.IEEERemainder(place.q.Phase - rigid.Rotation, MathF.Tau) * part;
        if (velocity.Length() > FastestPush || MathF.Abs(spin) > FastestPush)
        {
            Jump();
            return;
        }
        rigid.LinearVelocity = velocity;
        rigid.AngularVelocity = spin;
        _secondsToGo -= step;
    }
}

static class AetherVectors
{
    public static AetherVector2 ToAether(this Vector2 vector) => new(vector.X, vector.Y);

    public static Vector2 ToNumerics(this AetherVector2 vector) => new(vector.X, vector.Y);
}
