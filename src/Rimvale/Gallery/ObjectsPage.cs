/*
 * Builds a large wheel with six smaller ones around it, each of which carries one more. AddWheel
 * nests every wheel under its parent, so positions, sizes and turns add up down the tree.
 */
namespace Rimvale;

/// <summary>A tree of turning objects. Each one turns with its parent, and also by itself.</summary>
static class ObjectsPage
{
    static readonly string[] Balls = ["street", "galaxy", "golden", "ice", "lava", "watermelon"];

    public static void Build(Scene scene)
    {
        scene.Root.Add("Camera").Add(new Camera { Background = Color.FromHex("#24215E") });
        var wheel = AddWheel(scene.Root, "classic", Vector2.Zero, 4);
        for (var i = 0; i < Balls.Length; i++)
        {
            // SinCos returns the sine first, hence y before x. The first ball sits at angle 0, the
            // others 60 degrees apart.
            var (y, x) = MathF.SinCos(i * MathF.Tau / Balls.Length);
            var spoke = AddWheel(wheel, Balls[i], new Vector2(x, y) * 85, 0.4f);
            AddWheel(spoke, "classic", new(75, 0), 0.5f);
        }
    }

    static SceneObject AddWheel(SceneObject parent, string ball, Vector2 position, float size)
    {
        var it = parent.Add(ball);
        it.Position = position;
        it.Scale = new(size);
        it.Add(new Sprite { Picture = parent.Host.Art[$"balls/{ball}"] });
        // Smaller wheels spin faster: size 4 gives 7.5 degrees a second, and 0.4 gives 75.
        it.Add(new Spinner { DegreesPerSecond = 30 / size });
        return it;
    }

    sealed class Spinner : Component
    {
        public required float DegreesPerSecond { get; init; }

        protected override void OnFrame() => Object.Rotation += DegreesPerSecond * Clock.Delta;
    }
}
