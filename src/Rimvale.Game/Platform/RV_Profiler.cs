namespace Rimvale.Game;

/// <summary>Counts the frames, for whoever reports how smoothly the game runs.</summary>
public sealed class RV_Profiler : Component
{
    const float fpsMeasurePeriod = 1;

    int _frames;
    float _seconds;

    /// <summary>The frames a second, measured over the last one; 0 before there was one.</summary>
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
