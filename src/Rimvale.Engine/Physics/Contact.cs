using nkast.Aether.Physics2D.Dynamics;
using AetherContact = nkast.Aether.Physics2D.Dynamics.Contacts.Contact;

namespace Rimvale.Engine;

/// <summary>A contact with another collider.</summary>
/// <param name="Other">The other collider.</param>
/// <param name="Point">The point in the world where the two colliders met. For triggers, it is the centre of the body.</param>
/// <param name="Normal">The direction away from the other collider's surface. It is zero in the contact events of triggers.</param>
/// <param name="Speed">The speed at which the two colliders approached each other, in units a second.</param>
public readonly record struct Contact(Collider Other, Vector2 Point, Vector2 Normal, float Speed);

/// <summary>
/// The beginning or end of a contact during a physics step. It is kept until the step is over, because listeners are only notified then.
/// </summary>
readonly record struct ContactEvent(Collider A, Collider B, bool IsBegin, Vector2 Point, Vector2 Normal, float Speed)
{
    public static ContactEvent OfBegin(AetherContact contact)
    {
        var (a, b) = (contact.FixtureA.Body, contact.FixtureB.Body);
        if (contact.Manifold.PointCount == 0)
        {
            var guest = a.BodyType == BodyType.Dynamic ? a : b;
            var speed = (a.LinearVelocity - b.LinearVelocity).Length();
            return new(ColliderOf(contact.FixtureA), ColliderOf(contact.FixtureB), true, guest.WorldCenter.ToNumerics(), default, speed);
        }
        contact.GetWorldManifold(out var normal, out var points);
        var point = points[0];
        var closing = (a.GetLinearVelocityFromWorldPoint(point) - b.GetLinearVelocityFromWorldPoint(point)).ToNumerics();
        return new(
            ColliderOf(contact.FixtureA), ColliderOf(contact.FixtureB), true,
            point.ToNumerics(), normal.ToNumerics(), MathF.Max(0, Vector2.Dot(closing, normal.ToNumerics())));
    }

    public static ContactEvent OfEnd(AetherContact contact) =>
        new(ColliderOf(contact.FixtureA), ColliderOf(contact.FixtureB), false, default, default, 0);

    public void Tell()
    {
        if (!IsBegin)
        {
            A.TellEnd(B);
            B.TellEnd(A);
        }
        else if (A.IsActiveInHierarchy && B.IsActiveInHierarchy)
        {
            A.TellBegin(new(B, Point, -Normal, Speed));
            B.TellBegin(new(A, Point, Normal, Speed));
        }
    }

    static Collider ColliderOf(Fixture fixture) => (Collider)fixture.Tag;
}
