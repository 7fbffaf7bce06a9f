using Rimvale.Engine;

namespace Rimvale;

/// <summary>A tree of turning objects.</summary>
static class ObjectsPage
{
    public static void Build(Scene scene) => scene.Root.Add("Wheel").Add(new Spinner { DegreesPerSecond = 90 });

    sealed class Spinner : Component
    {
        public required float DegreesPerSecond { get; init; }

        protected override void OnFrame() => Object.Rotation += DegreesPerSecond * Clock.Delta;
    }
}
