namespace Rimvale.Match;

/// <summary>The match's camera, which shakes during an earthquake.</summary>
public sealed class CameraController : Component
{
    // In game seconds. After StrongDuration, a shake has fallen to half its strength. After it is stopped, it still goes on for
    // StopDuration.
    const float StrongDuration = 2;
    const float StopDuration = 1;

    Routine? _shake;
    bool _stopShaking;

    public required Camera camera { get; init; }

    /// <summary>The distance from the middle of the court to the window's left and right edges, in world units.</summary>
    public float DistanceToEdge => camera.Reach.X / 2;

    public static CameraController Build(SceneObject scene)
    {
        var it = scene.Add("MainCamera");
        return it.Add(new CameraController { camera = it.Add(new Camera { Width = GameHost.ScreenWidth, Layers = Ghosts.AllOthers }) });
    }

    public void ShakeCamera(float magnitude)
    {
        // The previous shake may still be fading.
        _shake?.Stop();
        _stopShaking = false;
        _shake = Run(Shake());

        IEnumerator<Wait> Shake()
        {
            var (elapsed, stopElapsed) = (0f, 0f);
            while (stopElapsed < StopDuration)
            {
                elapsed += Clock.Delta;
                if (_stopShaking) stopElapsed += Clock.Delta;
                var strength = magnitude * (1 - 0.5f * Math.Clamp(elapsed / StrongDuration * 4 - 3, 0, 1));
                Object.Position = new Vector2(Swing(), Swing()) * strength;
                yield return Wait.NextFrame;
            }
            Object.Position = Vector2.Zero;
        }

        static float Swing() => 2 * Random.Shared.NextSingle() - 1;
    }

    /// <summary>
    /// Moves the camera closer to the crowd and down towards the floor, for the screens that are shown over the court after a match.
    /// </summary>
    public void MoveIn(float seconds)
    {
        const float CloserView = 0.93f;
        const float SinkOnSheet = 167;
        _shake?.Stop();
        Object.TweenPosition(new(0, -SinkOnSheet * DesignSheet.UnitsPerPoint), seconds).Ease(Easing.OutCubic).InRealTime();
        Object.TweenNumber(camera.Width, camera.Width * CloserView, seconds, width => camera.Width = width)
            .Ease(Easing.OutCubic).InRealTime();
    }

    /// <summary>Ends the shake after a short delay.</summary>
    public void StopShake() => _stopShaking = true;
}
