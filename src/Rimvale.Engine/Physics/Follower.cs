using nkast.Aether.Physics2D.Common;
using nkast.Aether.Physics2D.Dynamics;
using AetherVector2 = nkast.Aether.Physics2D.Common.Vector2;
using Complex = nkast.Aether.Physics2D.Common.Complex;
using RigidBody = nkast.Aether.Physics2D.Dynamics.Body;
using Vector2 = System.Numerics.Vector2;

namespace Rimvale.Engine;

/// <summary>Keeps a rigid body of the physics library where a component's object is.</summary>
sealed class Follower(Component leader, RigidBody rigid)
{
    /// <summary>In units and radians a second. What the game moves faster was put elsewhere, and pushes nobody on its way.</summary>
    const float FastestPush = 25;

    int _seen = -1;
    bool _isMoving;
    float _secondsToGo;

    public RigidBody Rigid => rigid;

    /// <summary>Whether the object was moved since the two last agreed.</summary>
    public bool IsBehind => leader.Object.SpaceVersion != _seen;

    /// <summary>The object's place without its size.</summary>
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

    /// <summary>Turns points of the world into points of the rigid body, were it at the object's place.</summary>
    public Matrix3x2 FromWorld
    {
        get
        {
            var place = Place;
            var (cos, sin, x, y) = (place.q.R, place.q.i, place.p.X, place.p.Y);
            return new(cos, -sin, sin, cos, -x * cos - y * sin, x * sin - y * cos);
        }
    }

    /// <summary>Takes the object's present place as the body's own.</summary>
    public void Agree()
    {
        _ = leader.Object.WorldMatrix;
        _seen = leader.Object.SpaceVersion;
    }

    /// <summary>Puts the body where the object is. A flying one keeps its velocity.</summary>
    public void Jump()
    {
        var place = Place;
        rigid.SetTransformIgnoreContacts(ref place.p, place.q.Phase);
        if (rigid.BodyType == BodyType.Kinematic) rigid.ResetDynamics();
        _isMoving = false;
        Agree();
    }

    /// <summary>Sends the body after the object with the speed that gets it there in time, so that it pushes what it meets.</summary>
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
