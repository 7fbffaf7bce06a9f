namespace Rimvale.Match;

/// <summary>
/// Lets the game stand still until a scene that has just opened is set up and drawn. Where no other scene was there before, it hides it until then.
/// </summary>
sealed class Curtain(bool hides) : Component
{
    // Real seconds.
    const float LongestWait = 5;
    const float FadeTime = 0.2f;

    public static void Build(SceneObject scene, bool hides)
    {
        var it = scene.Add("Curtain");
        it.Add(new Canvas { Order = 100 });
        it.Add(new Curtain(hides));
    }

    protected override void OnCreated()
    {
        var cloth = Object.Add(new Box { Size = View.Cover, Color = ScoreBoard.Ink.WithAlpha(hides ? 1 : 0) });
        var freeze = Keep(Clock.Scale.Freeze());
        Run(Open());

        IEnumerator<Wait> Open()
        {
            yield return Wait.NextFrame;
            var last = Clock.RealNow + LongestWait;
            yield return Wait.Until(() => !Host.Art.IsDrawing || Clock.RealNow >= last);
            Release(freeze);
            if (hides) yield return Wait.For(cloth.TweenAlpha(0, FadeTime).InRealTime());
            Object.Destroy();
        }
    }
}
