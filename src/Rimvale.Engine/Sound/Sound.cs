namespace Rimvale.Engine;

/// <summary>
/// The sounds of the game: <c>host.Sound.Effects.Play(bounce, volume: 0.5f)</c>. Without an audio device, and in tests, everything works in
/// the same way, but silently.
/// </summary>
public sealed class Sound
{
    /// <summary>The maximum number of sounds at the same time.</summary>
    public const int MaxVoices = 32;

    readonly List<Voice> _voices = [];

    internal Sound()
    {
        Effects = new Channel(this);
        Music = new Channel(this);
    }

    public Channel Effects { get; }

    public Channel Music { get; }

    /// <summary>Whether all sounds are paused.</summary>
    public bool IsPaused { get; set; }

    /// <summary>The sounds that are playing.</summary>
    public IReadOnlyList<Voice> Voices => _voices;

    internal Speakers? Speakers { get; set; }

    /// <summary>Stops all sounds, including loops and music.</summary>
    public void StopAll()
    {
        foreach (var voice in _voices) voice.Stop();
    }

    /// <summary>Frees the audio device's copies of all clips that aren't playing. A clip that is played again is copied again.</summary>
    internal void Tidy() => Speakers?.Forget(clip => _voices.Exists(voice => voice.Clip == clip));

    internal Voice Start(Voice voice)
    {
        if (_voices.Count >= MaxVoices) MakeRoom();
        _voices.Add(voice);
        voice.Start(Speakers);
        return voice;
    }

    internal void Frame(float seconds, bool isPaused = false)
    {
        Effects.Frame(seconds);
        Music.Frame(seconds);
        foreach (var voice in _voices) voice.Frame(seconds, isPaused || IsPaused, Speakers);
        _voices.RemoveAll(static voice => voice.IsOver);
    }

    /// <summary>Stops the oldest sound that isn't a loop or, if there are only loops, the oldest of them.</summary>
    void MakeRoom()
    {
        var oldest = Math.Max(0, _voices.FindIndex(static voice => !voice.Loops));
        _voices[oldest].Stop();
        _voices.RemoveAt(oldest);
    }
}
