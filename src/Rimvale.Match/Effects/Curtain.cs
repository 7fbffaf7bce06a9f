namespace Rimvale.Match;

/// <summary>
/// The curtain of a newly opened scene. It pauses the game until the scene is set up and drawn, so that its parts don't appear one by one.
/// Until then, the last frame of the previous scene stays visible, or a plain colour if there was none.
/// </summary>
sealed class Curtain(bool hides) : Component
{
    // Real seconds.
    const float LongestWait = 15;
    const float LongestStill = 3;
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
        var freeze = DisposeAtEnd(Clock.Scale.Freeze());
        Host.KeepsPicture = !hides;
        Host.Art.UploadsInOneFrame = true;
        Run(Open());

        IEnumerator<Wait> Open()
        {
            yield return Wait.NextFrame;
            var last = Clock.RealNow + (hides ? LongestWait : LongestStill);
            yield return Wait.Until(() => !Host.Art.IsRasterizing || Clock.RealNow >= last);
            Release(freeze);
            Host.KeepsPicture = Host.Art.UploadsInOneFrame = false;
            if (hides) yield return Wait.For(cloth.TweenAlpha(0, FadeTime).InRealTime());
            Object.Destroy();
        }
    }

    protected override void OnDestroyed() => Host.KeepsPicture = Host.Art.UploadsInOneFrame = false;
}
