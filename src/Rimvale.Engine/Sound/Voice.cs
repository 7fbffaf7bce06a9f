using Microsoft.Xna.Framework.Audio;

namespace Rimvale.Engine;

/// <summary>A clip that is being played.</summary>
public sealed class Voice : IPending
{
    /// <summary>
    /// The maximum delay of the audio device, in seconds. A sound that has reached its end stays open for this long, or its last part would
    /// be cut off.
    /// </summary>
    const float Lag = 0.25f;

    readonly Channel _channel;
    SoundEffectInstance? _sounding;
    LiveFeed? _feed;
    float _pitch = 1;
    bool _isNew = true;
    double _played;
    float _fade = 1;
    float _fadePerSecond;

    internal Voice(Channel channel, Clip clip, bool loops)
    {
        _channel = channel;
        Clip = clip;
        Loops = loops || clip is GeneratedClip;
    }

    public Clip Clip { get; }

    public bool Loops { get; }

    public float Volume { get; set; } = 1;

    /// <summary>The stereo position, from -1 (left) to 1 (right).</summary>
    public float Pan { get; set; }

    /// <summary>The speed and pitch, from 0.5 to 2 times those of the clip.</summary>
    public float Pitch
    {
        get => _pitch;
        set => _pitch = Math.Clamp(value, 0.5f, 2);
    }

    public bool IsPaused { get; set; }

    /// <summary>Whether the sound has reached its end or was stopped. A loop only ends when it is stopped.</summary>
    public bool IsDone { get; private set; }

    /// <summary>Whether the sound is done and nothing of it can be heard any more.</summary>
    internal bool IsOver => IsDone && _sounding is null;

    /// <summary>Stops the sound, at once or by fading it out over some seconds.</summary>
    public void Stop(float fade = 0)
    {
        if (fade > 0) _fadePerSecond = -1 / fade;
        else End();
    }

    internal void FadeIn(float seconds)
    {
        if (seconds <= 0) return;
        _fade = 0;
        _fadePerSecond = 1 / seconds;
    }

    internal void Start(Speakers? speakers)
    {
        _sounding = speakers?.Open(Clip, Loops);
        if (Clip is GeneratedClip live && _sounding is DynamicSoundEffectInstance speaker) _feed = new(live, speaker);
        Tune();
        _sounding?.Play();
    }

    internal void Frame(float seconds, bool isPaused, Speakers? speakers)
    {
        isPaused |= IsPaused;
        if (_sounding is { State: SoundState.Playing } && isPaused) _sounding.Pause();
        if (isPaused) return;
        // A loop that began without an audio device is heard as soon as there is one.
        if (Loops && !IsDone && _sounding is null) Start(speakers);
        if (_sounding is { State: SoundState.Paused }) _sounding.Resume();
        _feed?.Frame();

        // In the frame that started the sound, the time since the last frame had already passed.
        if (_isNew) (_isNew, seconds) = (false, 0);
        _played += seconds * Pitch;
        _fade = Math.Clamp(_fade + _fadePerSecond * seconds, 0, 1);
        if (_fade == 0 && _fadePerSecond < 0) End();
        if (!Loops && _played >= Clip.Seconds) IsDone = true;
        if (!Loops && _played >= Clip.Seconds + Lag) Close();
        Tune();
    }

    void End()
    {
        IsDone = true;
        Close();
    }

    void Close()
    {
        _sounding?.Dispose();
        (_sounding, _feed) = (null, null);
    }

    void Tune()
    {
        if (_sounding is null) return;
        _sounding.Volume = Math.Clamp(Volume * _fade * _channel.Loudness, 0, 1);
        _sounding.Pan = Math.Clamp(Pan, -1, 1);
        _sounding.Pitch = MathF.Log2(Pitch);
    }
}
