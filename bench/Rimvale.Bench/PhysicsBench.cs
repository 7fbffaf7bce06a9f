/*
 * Measures how fast the physics world steps, and how many bytes a step allocates, with a ball, a
 * floor and two hoops that face each other. Steps builds the scene with AddHoop, then throws the
 * ball through its local Run, first unmeasured and then measured.
 */
using System.Diagnostics;
using System.Numerics;

namespace Rimvale.Bench;

static class PhysicsBench
{
    const float Step = 0.0167f;

    /// <summary>Measures the physics steps per second while one ball is thrown at one of two hoops again and again.</summary>
    public static void Steps(int count)
    {
        using var host = new Host(HostOptions.Headless);
        var root = host.Scenes.Persistent.Root;
        var world = root.Add(new PhysicsWorld { Gravity = new(0, -15) });
        AddHoop(root, new(-7.2f, 1.75f), new(1, 1));
        AddHoop(root, new(7.2f, 1.75f), new(-1, 1));
        root.Add("Floor").Add(new BoxCollider { Size = new(40, 1), Offset = new(0, -6) });
        var ball = root.Add("Ball");
        ball.Add(new CircleCollider { Radius = 0.35f, Friction = 0.5f });
        var body = ball.Add(new Body());

        // A tenth of the steps warms up the code, so that JIT compilation weighs less in the
        // result.
        Run(count / 10);
        // This counts the current thread only, so the steps must run on it.
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        var watch = Stopwatch.StartNew();
        Run(count);
        var seconds = watch.Elapsed.TotalSeconds;
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Console.WriteLine(
            $"A ball between two hoops: {count / seconds:N0} physics steps a second, {(double)allocated / count:F0} bytes each.");

        void Run(int steps)
        {
            const int StepsOfFlight = 240;
            for (var i = 0; i < steps; i++)
            {
                // A new throw starts every 240 steps, about 4 seconds of simulated time. Nine
                // speeds to the left take turns, from -6.3 to -3.9: step 480 is throw 2 and gets
                // -6.3 + 0.6 = -5.7, and throw 9 is like throw 0.
                if (i % StepsOfFlight == 0)
                    (ball.Position, body.Velocity) = (new(0, -1), new(-6.3f + 0.3f * (i / StepsOfFlight % 9), 11.6f));
                world.Step(Step);
            }
        }
    }

    /// <summary>
    /// A scale of -1 in x mirrors the hoop, so the same offsets serve both sides: the front edges
    /// are at x = -5.67 and 5.67.
    /// </summary>
    static void AddHoop(SceneObject parent, Vector2 position, Vector2 scale)
    {
        var hoop = parent.Add("Hoop");
        (hoop.Position, hoop.Scale) = (position, scale);
        var back = hoop.Add("Back edge");
        back.Rotation = 13.63f;
        back.Add(new BoxCollider { Size = new(0.14f, 0.13f), Bounce = 0.5f });
        hoop.Add("Front edge").Add(new CircleCollider { Radius = 0.05f, Offset = new(1.53f, 0), Bounce = 0.5f });
        hoop.Add("Board").Add(new BoxCollider { Size = new(0.1f, 2), Offset = new(-0.3f, 0.8f), Bounce = 0.5f });
        hoop.Add("Net").Add(new BoxCollider { Size = new(1, 0.5f), Offset = new(0.75f, -0.5f), IsTrigger = true });
    }
}
