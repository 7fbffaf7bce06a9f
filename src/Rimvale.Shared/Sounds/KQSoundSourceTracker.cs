namespace Rimvale.Shared;

/// <summary>A loop that several users share.</summary>
public sealed class KQSoundSourceTracker(Channel channel)
{
    Voice? _voice;

    /// <summary>How many want to hear it.</summary>
    public int numSources { get; set; }

    public void Play(Clip clip, float volume)
    {
        if (_voice is null or { IsDone: true }) _voice = channel.Play(clip, volume, loops: true);
        _voice.Volume = volume;
    }

    public void CleanClip()
    {
        if (numSources != 0) Log.Error($"A loop ends that {numSources} still want to hear.");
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
