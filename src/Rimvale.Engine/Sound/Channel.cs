namespace Rimvale.Engine;

/// <summary>A group of sounds with a common volume, such as the effects or the music.</summary>
public sealed class Channel
{
    readonly Sound _sound;

    /// <summary>The factor by which <see cref="GiveWay"/> lowers the volume.</summary>
    const float GiveWayVolume = 0.4f;

    /// <summary>How long <see cref="GiveWay"/> lowers the volume, in seconds, before it rises again.</summary>
    const float GiveWaySeconds = 0.35f;

    readonly Dictionary<Clip, SharedLoop> _loops = [];
    Voice? _track;
    float _way = 1;
    float _wayLeft;

    internal Channel(Sound sound) => _sound = sound;

    /// <summary>Whether the channel can be heard. While it is off, its sounds continue silently.</summary>
    public bool IsOn { get; set; } = true;

    public float Volume { get; set; } = 1;

    internal float Loudness => IsOn ? Volume * _way : 0;

    public Voice Play(Clip clip, float volume = 1, float pan = 0, float pitch = 1, bool loops = false) =>
        _sound.Start(new Voice(this, clip, loops) { Volume = volume, Pan = pan, Pitch = pitch });

    /// <summary>
    /// Plays a loop that several callers can want at the same time. It is only heard once, at the volume that the last caller set, and ends
    /// when all callers have disposed their results.
    /// </summary>
    public IDisposable Loop(Clip clip, float volume = 1)
    {
        if (!_loops.TryGetValue(clip, out var loop)) _loops[clip] = loop = new SharedLoop { Voice = Play(clip, loops: true) };
        // The loop may have been stopped meanwhile, together with all other sounds or to make room for a new one.
        if (loop.Voice.IsDone) loop.Voice = Play(clip, loops: true);
        loop.Voice.Volume = volume;
        loop.Users++;
        return new LoopHold(this, loop);
    }

    /// <summary>Plays a track in a loop, in place of the previous one. Without a clip, only ends the previous one.</summary>
    public Voice? PlayTrack(Clip? clip, float volume = 1, float fade = 0)
    {
        _track?.Stop(fade);
        _track = clip is null ? null : Play(clip, volume, loops: true);
        _track?.FadeIn(fade);
        return _track;
    }

    /// <summary>Lowers the volume for a moment, so that a short sound on another channel is clearly heard.</summary>
    public void GiveWay() => _wayLeft = GiveWaySeconds;

    internal void Frame(float seconds)
    {
        _wayLeft -= seconds;
        // The volume falls quickly and rises slowly.
        _way = _wayLeft > 0 ? Math.Max(GiveWayVolume, _way - seconds * 15) : Math.Min(1, _way + seconds * 1.2f);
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
