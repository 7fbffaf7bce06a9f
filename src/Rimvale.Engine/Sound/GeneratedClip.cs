namespace Rimvale.Engine;

/// <summary>
/// A sound that is generated while it plays, so that it can go on forever and react to the game. Only one voice can play it at a time.
/// </summary>
/// <param name="rate">Samples a second in each of the two channels.</param>
public abstract class GeneratedClip(int rate) : Clip(rate)
{
    /// <summary>
    /// Generates the next samples, in which left and right alternate. Called on another thread, up to a second before they are heard.
    /// </summary>
    public abstract void Play(Span<float> samples);
}
