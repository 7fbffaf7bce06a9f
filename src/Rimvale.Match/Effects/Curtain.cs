namespace Rimvale.Match;

/// <summary>Hides a scene that has just opened until all of it is set up and drawn. The game stands still until then.</summary>
sealed class Curtain : Component
{
    // Real seconds.
    const float LongestWait = 5;
    const float FadeTime = 0.2f;

    public static void Build(SceneObject scene)
    {
        var it = scene.Add("Curtain");
        it.Add(new Canvas { Order = 100 });
        it.Add<Curtain>();
    }

    protected override void OnCreated()
    {
        var cloth = Object.Add(new Box { Size = View.Cover, Color = ScoreBoard.Ink });
        var freeze = Keep(Clock.Scale.Freeze());
        Run(Open());

        IEnumerator<Wait> Open()
        {
            yield return Wait.NextFrame;
            var last = Clock.RealNow + LongestWait;
            yield return Wait.Until(() => !Host.Art.IsDrawing || Clock.RealNow >= last);
            Release(freeze);
            yield return Wait.For(cloth.TweenAlpha(0, FadeTime).InRealTime());
            Object.Destroy();
        }
    }
}
