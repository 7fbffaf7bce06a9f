namespace Rimvale.Game;

/// <summary>A counter for the frame rate.</summary>
public sealed class RV_Profiler : Component
{
    const float fpsMeasurePeriod = 1;

    int _frames;
    float _seconds;

    /// <summary>The frames per second, measured over the last second. 0 until the first second is over.</summary>
    public float CurrentFPS { get; private set; }

    protected override void OnFrame()
    {
        _frames++;
        _seconds += Clock.RealDelta;
        if (_seconds < fpsMeasurePeriod) return;
        CurrentFPS = _frames / _seconds;
        (_frames, _seconds) = (0, 0);
    }
}
