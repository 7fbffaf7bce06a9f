namespace Rimvale.Engine;

/// <summary>Sounds that the player switches on and off together, such as the effects or the music.</summary>
public sealed class Channel
{
    readonly Sound _sound;
    /// <summary>How quiet a channel becomes that gives way, and for how many seconds.</summary>
    const float Way = 0.4f;
    const float WayTime = 0.35f;

    readonly Dictionary<Clip, SharedLoop> _loops = [];
    Voice? _track;
    float _way = 1;
    float _wayLeft;

    internal Channel(Sound sound) => _sound = sound;

    /// <summary>The player's switch. What plays goes on in silence while it is off.</summary>
    public bool IsOn { get; set; } = true;

    public float Volume { get; set; } = 1;

    internal float Loudness => IsOn ? Volume * _way : 0;

    public Voice Play(Clip clip, float volume = 1, float pan = 0, float pitch = 1, bool loops = false) =>
        _sound.Start(new Voice(this, clip, loops) { Volume = volume, Pan = pan, Pitch = pitch });

    /// <summary>
    /// Plays a loop that several can want at the same time. It is heard once, as loud as the last of them asked, and ends
    /// when all have disposed what they got.
    /// </summary>
    public IDisposable Loop(Clip clip, float volume = 1)
    {
        if (!_loops.TryGetValue(clip, out var loop)) _loops[clip] = loop = new SharedLoop { Voice = Play(clip, loops: true) };
        // All sounds may have been stopped meanwhile.
        if (loop.Voice.IsDone) loop.Voice = Play(clip, loops: true);
        loop.Voice.Volume = volume;
        loop.Users++;
        return new LoopHold(this, loop);
    }

    /// <summary>Plays a track on and on, in place of the one before. Without a clip it becomes quiet.</summary>
    public Voice? PlayTrack(Clip? clip, float volume = 1, float fade = 0)
    {
        _track?.Stop(fade);
        _track = clip is null ? null : Play(clip, volume, loops: true);
        _track?.FadeIn(fade);
        return _track;
    }

    /// <summary>Steps back for a moment, so that something short on another channel is heard clearly.</summary>
    public void GiveWay() => _wayLeft = WayTime;

    internal void Frame(float seconds)
    {
        _wayLeft -= seconds;
        // Quickly gone, and slowly back.
        _way = _wayLeft > 0 ? Math.Max(Way, _way - seconds * 15) : Math.Min(1, _way + seconds * 1.2f);
    }

    sealed class SharedLoop
    {
        public required Voice Voice { get; set; }

        public int Users { get; set; }
    }

    sealed class LoopHold(Channel channel, SharedLoop loop) : IDisposable
    {
        bool _isDisposed;

        public void Dispose()
        {
            if (_isDisposed) return;
            _isDisposed = true;
            if (--loop.Users > 0) return;
            loop.Voice.Stop();
            channel._loops.Remove(loop.Voice.Clip);
        }
    }
}
