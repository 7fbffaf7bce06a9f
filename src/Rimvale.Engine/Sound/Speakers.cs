using System.Runtime.InteropServices;
using Microsoft.Xna.Framework.Audio;

namespace Rimvale.Engine;

/// <summary>The computer's audio device. If there is none, all sounds are played silently.</summary>
sealed class Speakers : IDisposable
{
    readonly Dictionary<Clip, SoundEffect> _loaded = [];
    byte[] _bytes = [];
    DeviceWatch? _watch;
    bool _isMissing;

    public SoundEffectInstance? Open(Clip clip, bool loops)
    {
        if (_isMissing) return null;
        try
        {
            SoundEffect.Initialize();
            _watch ??= new DeviceWatch();
            if (clip is GeneratedClip) return new DynamicSoundEffectInstance(clip.Rate, (AudioChannels)clip.Channels);
            if (!_loaded.TryGetValue(clip, out var effect)) _loaded[clip] = effect = Load(clip);
            var sounding = effect.CreateInstance();
            sounding.IsLooped = loops;
            return sounding;
        }
        catch (NoAudioHardwareException error)
        {
            _isMissing = true;
            Log.Info($"There is no audio device, so all sounds are silent: {error.Message}");
            return null;
        }
    }

    /// <summary>
    /// Frees the copies of clips that aren't playing. Otherwise, all sounds of a long session would stay in memory twice.
    /// </summary>
    public void Forget(Predicate<Clip> isHeard)
    {
        foreach (var (clip, effect) in _loaded)
        {
            if (isHeard(clip)) continue;
            effect.Dispose();
            _loaded.Remove(clip);
        }
    }

    public void Dispose()
    {
        _watch?.Dispose();
        foreach (var effect in _loaded.Values) effect.Dispose();
        _loaded.Clear();
    }

    SoundEffect Load(Clip clip)
    {
        var samples = MemoryMarshal.AsBytes(clip.Samples);
        if (_bytes.Length < samples.Length) _bytes = new byte[samples.Length];
        samples.CopyTo(_bytes);
        return new(_bytes, 0, samples.Length, clip.Rate, (AudioChannels)clip.Channels, loopStart: 0, loopLength: 0);
    }
}
