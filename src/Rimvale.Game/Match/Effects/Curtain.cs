using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Hides a scene that has just opened until all of it is set up and drawn.</summary>
sealed class Curtain : Component
{
    // Real seconds.
    const float LongestWait = 1;
    const float FadeTime = 0.25f;

    public static void Build(SceneObject scene)
    {
        var it = scene.Add("Curtain");
        it.Add(new Canvas { Order = 100 });
        it.Add<Curtain>();
    }

    protected override void OnCreated()
    {
        var cloth = Object.Add(new Box { Size = View.Size * 2, Color = ScoreBoard.Ink });
        Run(Open());

        IEnumerator<Wait> Open()
        {
            yield return Wait.NextFrame;
            var last = Clock.RealNow + LongestWait;
            yield return Wait.Until(() => !Host.Art.IsDrawing || Clock.RealNow >= last);
            yield return Wait.For(cloth.TweenAlpha(0, FadeTime).InRealTime());
            Object.Destroy();
        }
    }
}
