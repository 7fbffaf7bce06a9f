namespace Rimvale.Engine;

/// <summary>
/// Everything that is heard: <c>host.Sound.Effects.Play(bounce, volume: 0.5f)</c>. Without an audio device, and in
/// tests, it all runs alike in silence.
/// </summary>
public sealed class Sound
{
    /// <summary>What is heard at the same time at most.</summary>
    public const int MostVoices = 32;

    readonly List<Voice> _voices = [];

    internal Sound()
    {
        Effects = new Channel(this);
        Music = new Channel(this);
    }

    public Channel Effects { get; }

    public Channel Music { get; }

    /// <summary>Whether everything is held where it is.</summary>
    public bool IsPaused { get; set; }

    /// <summary>What is playing.</summary>
    public IReadOnlyList<Voice> Voices => _voices;

    internal Speakers? Speakers { get; set; }

    /// <summary>Ends everything, loops and music too.</summary>
    public void StopAll()
    {
        foreach (var voice in _voices) voice.Stop();
    }

    /// <summary>Has the speakers keep only what is heard now. What comes again later is handed to them anew.</summary>
    internal void Tidy() => Speakers?.Forget(clip => _voices.Exists(voice => voice.Clip == clip));

    internal Voice Start(Voice voice)
    {
        if (_voices.Count >= MostVoices) MakeRoom();
        _voices.Add(voice);
        voice.Start(Speakers);
        return voice;
    }

    internal void Frame(float seconds, bool isPaused = false)
    {
        Effects.Frame(seconds);
        Music.Frame(seconds);
        foreach (var voice in _voices) voice.Frame(seconds, isPaused || IsPaused);
        _voices.RemoveAll(static voice => voice.IsOver);
    }

    /// <summary>Ends the oldest sound that would end soon anyway.</summary>
    void MakeRoom()
    {
        var oldest = Math.Max(0, _voices.FindIndex(static voice => !voice.Loops));
        _voices[oldest].Stop();
        _voices.RemoveAt(oldest);
    }
}
