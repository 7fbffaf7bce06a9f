namespace Rimvale.Engine;

/// <summary>A sound that is made while it is heard. It can go on for ever and follow what happens. One voice plays it at a time.</summary>
/// <param name="rate">Samples a second.</param>
public abstract class GeneratedClip(int rate) : Clip(rate)
{
    /// <summary>Makes the next stretch, left and right in turn, on another core and a little ahead of what is heard.</summary>
    public abstract void Play(Span<float> samples);
}
