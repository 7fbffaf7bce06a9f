/*
 * Checks that colliders follow their objects' position, rotation, scale, layer and settings, and
 * that point and ray queries find them. Most tests change something on a collider or its parents,
 * step the world and judge by where a ball of radius 0.5 ends up. `AddFloor` and `AddBall` build
 * the scene, and local functions such as `IsHeld` repeat one experiment under changed settings.
 * Only the test of the moving paddle goes through `Host.Frame`, because there the frame rate
 * matters.
 */
namespace Rimvale.Engine.Tests;

public sealed class ColliderTests : IDisposable
{
    const float Step = 1 / 60f;

    readonly Host _host = new(new HostOptions { ThrowErrors = true });
    readonly PhysicsWorld _world;

    public ColliderTests() => _world = Root.Add(new PhysicsWorld { Gravity = new(0, -10) });

    SceneObject Root => _host.Scenes.Persistent.Root;

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// The position, rotation and scale of a block of 2 × 2 units, and the height at which a ball of radius 0.5 comes to rest.
    /// </summary>
    public static TheoryData<Vector2, float, Vector2, float> Places() => new()
    {
        { new(0, 1), 0, new(1, 1), 2.5f },
        { new(0, 1), 0, new(-1, 1), 2.5f },
        { new(0, 1), 0, new(1, 3), 4.5f },
        { new(0, 1), 180, new(1, -1), 2.5f },
        { new(0, 1), 90, new(2, 1), 3.5f },
        // A block with a height of 0 lets the ball fall to the floor.
        { new(0, 1), 0, new(1, 0), -4.5f },
    };

    /// <summary>
    /// The expected height is the block's top plus the radius. With a scale of (1, 3) the top is at
    /// 1 + 3 = 4 and the ball rests at 4.5. Turned by 90 degrees with a scale of (2, 1), the wide
    /// side stands upright and gives 1 + 2 + 0.5 = 3.5.
    /// </summary>
    [Theory]
    [MemberData(nameof(Places))]
    public void A_collider_follows_its_parents(Vector2 position, float rotation, Vector2 scale, float height)
    {
        AddFloor(-5);
        var parent = Root.Add("Parent");
        parent.Add("Block").Add(new PolygonCollider { Points = [new(-1, -1), new(1, -1), new(1, 1), new(-1, 1)] });
        // These steps let the physics world take in the block at its first place, so the change
        // that follows must update a collider that already exists.
        for (var i = 0; i < 2; i++) _world.Step(Step);
        (parent.Position, parent.Rotation, parent.Scale) = (position, rotation, scale);

        var ball = AddBall(new(0, 5));
        // Five seconds are enough for the ball to fall to the floor and come to rest.
        for (var i = 0; i < 300; i++) _world.Step(Step);
        Assert.Equal(height, ball.Object.Position.Y, 0.02f);
    }

    [Fact]
    public void A_sheared_box_is_where_it_appears_and_an_unevenly_scaled_circle_stays_round()
    {
        var parent = Root.Add("Parent");
        parent.Scale = new(-4, 1);
        var child = parent.Add("Child");
        child.Rotation = 45;
        var box = child.Add(new BoxCollider { Size = new(2, 0.2f) });
        // The box points along (1, 1), which the parent's scale turns into (-4, 1).
        Assert.Same(box, _world.HitTest(new(-2.6f, 0.65f)));
        Assert.Null(_world.HitTest(new(2.6f, 0.65f)));

        // The box would otherwise cover the circle in the hit tests.
        box.IsOn = false;
        var circle = child.Add(new CircleCollider { Radius = 1 });
        // The radius in the world is 2, the square root of 4 × 1. A circle stretched like the box
        // would reach as far as 4.
        Assert.Same(circle, _world.HitTest(new(1.9f, 0)));
        Assert.Null(_world.HitTest(new(2.1f, 0)));
    }

    [Theory]
    [InlineData(1 / 30f)]
    [InlineData(1 / 60f)]
    [InlineData(1 / 144f)]
    public void A_moved_obstacle_pushes_at_its_own_speed_at_every_frame_rate(float frame)
    {
        // The frame rates lie on both sides of this step, so a step may see the paddle move by
        // several frames' worth or not at all. The speed passed to the ball must still be about 6.
        _world.OwnStep = 0.0167f;
        _world.Gravity = default;
        var paddle = Root.Add("Paddle");
        paddle.Add(new BoxCollider { Size = new(0.02f, 2) });
        var ball = AddBall(new(2, 0));
        var fastest = 0f;
        for (var time = 0f; time < 1; time += frame)
        {
            _host.Frame(frame);
            paddle.Position += new Vector2(6 * frame, 0);
            fastest = MathF.Max(fastest, ball.Velocity.X);
            // At 30 frames per second the paddle jumps 0.2 units, ten times its thickness, and
            // must still not skip past the ball.
            Assert.True(ball.Object.Position.X > paddle.Position.X);
        }
        Assert.InRange(fastest, 5.5f, 7);
    }

    [Fact]
    public void An_obstacle_placed_on_a_ball_pushes_it_out_gently()
    {
        _world.Gravity = default;
        var wall = Root.Add("Wall");
        wall.Add(new BoxCollider { Size = new(1, 4) });
        var ball = AddBall(new(5, 0));
        _world.Step(Step);
        // The wall's right side is now at 5.1 and the ball has to move from 5 to about 5.6. Taken
        // as a movement within one step, the jump of 4.6 would mean 276 units per second and would
        // shoot the ball away.
        wall.Position = new(4.6f, 0);
        for (var i = 0; i < 60; i++) _world.Step(Step);
        Assert.InRange(ball.Object.Position.X, 5.58f, 6f);
        Assert.True(ball.Velocity.Length() < 1);
    }

    [Fact]
    public void Changes_of_friction_and_bounce_apply_at_once()
    {
        var floor = AddFloor(-0.5f);
        var ball = AddBall(new(0, 3));
        Assert.Equal(0, HeightAfterHit(), 0.05f);

        // The ball bounces with its own or the floor's bounce, whichever is larger.
        floor.Bounce = 0.8f;
        ball.Object.Position = new(0, 3);
        // The ball keeps 0.8 of its speed. Height grows with the square of the speed, so it rises
        // to 0.8² = 0.64 of the 3 units it fell.
        Assert.Equal(3 * 0.64f, HeightAfterHit(), 0.2f);

        floor.Bounce = 0;
        // Lets the ball finish bouncing, so that it lies on the floor when friction is tested.
        for (var i = 0; i < 200; i++) _world.Step(Step);
        floor.Friction = 0;
        // A ball that can turn would start to roll and keep moving despite friction. With a fixed
        // rotation it has to slide.
        ball.HasFixedRotation = true;
        ball.Velocity = new(2, 0);
        for (var i = 0; i < 30; i++) _world.Step(Step);
        Assert.Equal(2, ball.Velocity.X, 0.01f);
        floor.Friction = 1;
        for (var i = 0; i < 60; i++) _world.Step(Step);
        Assert.Equal(0, ball.Velocity.X, 0.01f);

        // Returns the height to which the ball rises after a hit. A ball that lies on the floor has the height 0.
        float HeightAfterHit()
        {
            ball.Velocity = default;
            while (ball.Object.Position.Y > 0.1f) _world.Step(Step);
            // The loop ends just above the floor. These steps take the ball through the hit, so
            // the rest of the fall isn't counted as height.
            for (var i = 0; i < 2; i++) _world.Step(Step);
            var highest = 0f;
            for (var i = 0; i < 60; i++)
            {
                _world.Step(Step);
                highest = MathF.Max(highest, ball.Object.Position.Y);
            }
            return highest;
        }
    }

    [Fact]
    public void Collider_changes_such_as_layers_and_triggers_apply_at_once()
    {
        var floor = AddFloor(-0.5f);
        var ball = AddBall(new(0, 0.1f));
        Assert.True(IsHeld());

        floor.IsTrigger = true;
        Assert.False(IsHeld());
        floor.IsTrigger = false;
        Assert.True(IsHeld());

        ball.Object.Layer = 31;
        _world.SetMeets(31, 0, false);
        Assert.False(IsHeld());
        // The rule was set for 31 and 0 and is asked for in the opposite order: it holds both
        // ways.
        Assert.False(_world.Meets(0, 31));
        floor.Object.Layer = 7;
        Assert.True(IsHeld());

        var shape = ball.Object.Get<Collider>();
        shape.Ignore(floor);
        Assert.False(IsHeld());
        // Undone from the other collider's side, which shows that ignoring belongs to the pair.
        floor.Ignore(shape, false);
        Assert.True(IsHeld());

        floor.IsOn = false;
        Assert.False(IsHeld());

        bool IsHeld()
        {
            // Starts just above the resting height of 0. Without support the ball would fall about
            // 5 units in this second, so the limit of -0.1 tells the cases clearly apart.
            ball.Object.Position = new(0, 0.1f);
            ball.Velocity = default;
            for (var i = 0; i < 60; i++) _world.Step(Step);
            return ball.Object.Position.Y > -0.1f;
        }
    }

    [Fact]
    public void Hit_tests_and_ray_casts_find_the_nearest_collider_on_a_layer()
    {
        var far = AddBox(new(0, 0), depth: 2, layer: 8);
        var near = AddBox(new(0.5f, 0), depth: 1, layer: 8);
        var other = AddBox(new(0, 0), depth: 0, layer: 9);
        other.IsTrigger = true;

        // The three boxes overlap at this point. The smallest depth counts as nearest, and
        // triggers are found as well.
        Assert.Same(other, _world.HitTest(new(0.2f, 0)));
        Assert.Same(near, _world.HitTest(new(0.2f, 0), Layers.Only(8)));
        var found = new List<Collider>();
        _world.HitTest(new(0.2f, 0), found);
        Assert.Equal([other, near, far], found);

        near.Object.Position = new(5, 0);
        // No step runs after the move, so queries must take up the new position themselves.
        Assert.Same(far, _world.HitTest(new(0.2f, 0), Layers.Only(8)));
        // The ray runs from right to left and first meets the right side of the moved box, at 5 +
        // 0.5. The normal points back to where the ray came from.
        var hit = _world.FirstAlong(new(10, 0), new(-10, 0), Layers.Only(8));
        Assert.Same(near, hit?.Other);
        Assert.Equal(new(5.5f, 0), hit!.Value.Point);
        Assert.Equal(Vector2.UnitX, hit.Value.Normal);
        Assert.Null(_world.FirstAlong(new(10, 3), new(-10, 3)));

        BoxCollider AddBox(Vector2 position, float depth, int layer)
        {
            var it = Root.Add("Box");
            (it.Position, it.Depth, it.Layer) = (position, depth, layer);
            return it.Add(new BoxCollider());
        }
    }

    BoxCollider AddFloor(float top)
    {
        var floor = Root.Add("Floor");
        // The floor is 1 unit thick, so its centre lies half a unit below the wanted top.
        floor.Position = new(0, top - 0.5f);
        return floor.Add(new BoxCollider { Size = new(100, 1) });
    }

    Body AddBall(Vector2 position)
    {
        var ball = Root.Add("Ball");
        ball.Position = position;
        ball.Add(new CircleCollider { Radius = 0.5f });
        return ball.Add(new Body());
    }
}
