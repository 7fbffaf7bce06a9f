/*
 * Checks how bodies move, follow their objects and report contacts. Most tests call `Steps`, which
 * advances the physics world directly by fixed steps of 0.01 s, so 100 steps are one second and
 * results can be calculated. The tests about display between steps use `Host.Frame` instead, where
 * the world divides frame time into steps of `OwnStep`. `AddBall` and `AddWall` build the actors,
 * and `Listen` writes contact events into `_told`.
 */
namespace Rimvale.Engine.Tests;

public sealed class BodyTests : IDisposable
{
    const float Step = 0.01f;

    readonly Host _host = new(new HostOptions { ThrowErrors = true });
    readonly PhysicsWorld _world;
    readonly List<string> _told = [];

    public BodyTests() => _world = Root.Add(new PhysicsWorld { Gravity = new(0, -10) });

    SceneObject Root => _host.Scenes.Persistent.Root;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_kinematic_body_waits_and_then_starts_with_the_velocity_that_was_set()
    {
        var ball = AddBall("Ball", default);
        ball.IsKinematic = true;
        ball.Velocity = new(3, 0);
        Steps(10);
        Assert.Equal(Vector2.Zero, ball.Object.Position);

        // Neither a body that is kinematic nor one whose object is off moves. The velocity that
        // was set earlier must survive both and take effect when the object is switched on.
        ball.Object.IsOn = false;
        ball.Object.Position = new(0, 2);
        ball.IsKinematic = false;
        Steps(10);
        ball.Object.IsOn = true;
        Steps(100);
        Assert.Equal(3, ball.Object.Position.X, 0.01f);
        // Each step changes the velocity before the position, so the fall is 10 × 0.01² × (1 + 2 +
        // ... + 100) = 5.05 rather than the exact 5.
        Assert.Equal(2 - 5.05f, ball.Object.Position.Y, 0.01f);
    }

    [Fact]
    public void The_velocity_of_a_body_depends_on_forces_pushes_gravity_and_damping()
    {
        _world.Gravity = new(0, -10);
        var ball = AddBall("Ball", default);
        (ball.Mass, ball.GravityShare, ball.Force) = (2, 1.5f, new(4, 0));
        ball.Push(new(0, 6));
        Steps(100);
        // The force gives 4 / 2 = 2 per second along x. The push adds 6 / 2 = 3 at once along y,
        // and gravity takes away 10 × 1.5 = 15, whatever the mass.
        Assert.Equal(new Vector2(2, 3 - 15), ball.Velocity, new Near());

        (ball.GravityShare, ball.Force, ball.Velocity, ball.Damping) = (0, default, new(8, 0), 0.5f);
        Steps(100);
        // Damping multiplies the velocity by 1 - 0.5 × 0.01 = 0.995 in each step, which leaves
        // about 4.85 of 8 after 100 steps.
        Assert.Equal(8 * MathF.Pow(1 - 0.5f * Step, 100), ball.Velocity.X, 0.01f);
    }

    [Fact]
    public void An_object_and_its_physics_body_follow_each_other()
    {
        _world.Gravity = default;
        var parent = Root.Add("Parent");
        (parent.Position, parent.Scale, parent.Rotation) = (new(1, 0), new(-2, 2), 30);
        var ball = AddBall("Ball", default, parent);
        (ball.Velocity, ball.Spin) = (new(1, 0), 90);
        Steps(100);
        // Velocity is measured in the world: the ball starts at the parent's place (1, 0) and
        // moves by 1 to the right, although the parent is mirrored and turned.
        Assert.Equal(new Vector2(2, 0), ball.Object.WorldPosition, new Near());
        // The mirrored parent makes the x axis point to the left. The spin keeps its direction in the world.
        Assert.Equal(-150 + 90, ball.Object.WorldRotation, 0.1f);

        // Moving the object carries the body along without stopping it. Velocity and spin continue
        // from the new place.
        ball.Object.WorldPosition = new(0, 7);
        Steps(100);
        Assert.Equal(new Vector2(1, 7), ball.Object.WorldPosition, new Near());
        Assert.Equal(30, ball.Object.WorldRotation, 0.1f);
    }

    [Fact]
    public void Between_physics_steps_a_body_is_shown_between_its_last_two_positions()
    {
        _world.Gravity = default;
        _world.OwnStep = 0.1f;
        var ball = AddBall("Ball", default);
        ball.Velocity = new(10, 0);
        var places = new List<float>();
        for (var i = 0; i < 8; i++)
        {
            _host.Frame(0.05f);
            places.Add(ball.Object.Position.X);
        }
        // The ball covers 1 unit per physics step, and two frames make up a step. What is shown
        // lags one step behind: after 8 frames, at 0.4 s, it is 10 × (0.4 - 0.1) = 3.
        Assert.Equal([0, 0, 0.5f, 1, 1.5f, 2, 2.5f, 3], places.Select(place => MathF.Round(place, 3)));
    }

    [Fact]
    public void A_shaking_parent_does_not_slow_down_a_flying_body()
    {
        _world.Gravity = default;
        _world.OwnStep = 0.0167f;
        var parent = Root.Add("Parent");
        var ball = AddBall("Ball", default, parent);
        ball.Velocity = new(10, 0);
        for (var i = 0; i < 144; i++)
        {
            _host.Frame(1 / 144f);
            // The parent moves between physics steps, while the ball is shown behind its real
            // position. If this were taken for a move of the ball itself, the body would be set
            // back to the shown place again and again.
            parent.Position = new(0, i % 2 * 0.1f);
        }
        // The tolerance covers the lag of one step, 10 × 0.0167 = 0.167.
        Assert.Equal(10, ball.Object.Position.X, 0.2f);
    }

    [Fact]
    public void Contact_events_report_the_position_and_speed_of_the_hit()
    {
        _world.Gravity = default;
        var wall = AddWall("Wall", new(2, 0));
        wall.Bounce = 1;
        var ball = AddBall("Ball", default);
        ball.Velocity = new(5, 0);
        var hits = new List<Contact>();
        ball.Object.Get<Collider>().ContactBegan += hits.Add;
        Listen(wall);
        Steps(100);
        Assert.Equal(["Wall began Ball", "Wall ended Ball"], _told);
        // The speed is that before the bounce. The wall's left side lies at 2 - 0.5 = 1.5, and the
        // normal that the ball receives points from the wall towards the ball.
        Assert.Equal(5, Assert.Single(hits).Speed, 0.01f);
        Assert.Equal(new Vector2(1.5f, 0), hits[0].Point, new Near());
        Assert.Equal(new Vector2(-1, 0), hits[0].Normal, new Near());
    }

    [Theory]
    [InlineData("off")]
    [InlineData("destroy")]
    [InlineData("part")]
    public void A_contact_ends_when_a_touching_collider_is_removed(string how)
    {
        var area = AddWall("Area", default);
        area.IsTrigger = true;
        var ball = AddBall("Ball", default);
        ball.IsKinematic = false;
        // Without gravity the ball stays inside the area, so only the removal can end the contact.
        ball.GravityShare = 0;
        Listen(area);
        Steps(1);
        Assert.Equal([ball.Object.Get<Collider>()], area.Touching);

        if (how == "off") ball.Object.IsOn = false;
        if (how == "destroy") ball.Object.DestroyNow();
        if (how == "part") ball.Object.Get<Collider>().Destroy();
        Steps(2);
        // `Listen` reads the other object's name when the contact ends, so the name must still be
        // readable after the object is destroyed.
        Assert.Equal(["Area began Ball", "Area ended Ball"], _told);
        Assert.Empty(area.Touching);
    }

    [Fact]
    public void Contact_listeners_can_destroy_move_and_stop_bodies()
    {
        var area = AddWall("Area", default);
        area.IsTrigger = true;
        var balls = new[] { AddBall("A", default), AddBall("B", default), AddBall("C", default) };
        // The balls lie on top of each other. Their layer must not meet itself, or they would
        // report contacts among themselves.
        _world.SetMeets(1, 1, false);
        foreach (var ball in balls) ball.Object.Layer = 1;
        foreach (var ball in balls) Listen(ball.Object.Get<Collider>());
        area.ContactBegan += contact =>
        {
            _told.Add($"Area began {contact.Other.Object.Name}");
            // Whichever ball is reported first survives and destroys the others in the middle of
            // event delivery. Their pending contacts with the area must then not be reported.
            foreach (var ball in balls)
                if (ball.IsAlive() && ball != contact.Other.Body)
                    ball.Object.DestroyNow();
            contact.Other.Object.Position = new(50, 0);
            contact.Other.Body!.IsKinematic = true;
        };
        Steps(3);
        var left = balls.Single(ball => ball.IsAlive()).Object;
        Assert.Equal(50, left.Position.X);
        // The test leaves open which ball survives and whether the area or the ball is told first.
        // Sorting by text and then, with a stable sort, putting the area's line first makes the
        // order fixed.
        Assert.Equal([$"Area began {left.Name}", $"{left.Name} began Area", $"{left.Name} ended Area"],
            _told.Order().OrderBy(text => !text.StartsWith("Area", StringComparison.Ordinal)));
    }

    void Steps(int count)
    {
        for (var i = 0; i < count; i++) _world.Step(Step);
    }

    void Listen(Collider collider)
    {
        collider.ContactBegan += contact => _told.Add($"{collider.Object.Name} began {contact.Other.Object.Name}");
        collider.ContactEnded += other => _told.Add($"{collider.Object.Name} ended {other.Object.Name}");
    }

    /// <summary>
    /// A wall has no `Body`, so it stays where it is put.
    /// </summary>
    BoxCollider AddWall(string name, Vector2 position)
    {
        var wall = Root.Add(name);
        wall.Position = position;
        return wall.Add(new BoxCollider { Size = new(1, 5) });
    }

    Body AddBall(string name, Vector2 position, SceneObject? parent = null)
    {
        var ball = (parent ?? Root).Add(name);
        ball.Position = position;
        ball.Add(new CircleCollider { Radius = 0.5f });
        return ball.Add(new Body());
    }

    sealed class Near : IEqualityComparer<Vector2>
    {
        public bool Equals(Vector2 a, Vector2 b) => Vector2.Distance(a, b) < 0.05f;

        /// <summary>
        /// Nearness can't be turned into a matching hash, so the constant makes sure that vectors
        /// which count as equal never differ in theirs.
        /// </summary>
        public int GetHashCode(Vector2 vector) => 0;
    }
}
