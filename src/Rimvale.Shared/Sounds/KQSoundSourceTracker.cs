namespace Rimvale.Shared;

/// <summary>A looped sound that several objects can need at the same time.</summary>
public sealed class KQSoundSourceTracker(Channel channel)
{
    Voice? _voice;

    /// <summary>How many objects need the loop now. The owner of the tracker counts them.</summary>
    public int numSources { get; set; }

    public void Play(Clip clip, float volume)
    {
        if (_voice is null or { IsDone: true }) _voice = channel.Play(clip, volume, loops: true);
        _voice.Volume = volume;
    }

    public void CleanClip()
    {
        if (numSources != 0) Log.Error($"A loop was stopped although {numSources} objects still need it.");
        Stop();
    }

    public void ForceStop()
    {
        Stop();
        numSources = 0;
    }

    public void SetPaused(bool isPaused) => _voice?.IsPaused = isPaused;

    void Stop()
    {
        _voice?.Stop();
        _voice = null;
    }
}
