using System.Runtime.InteropServices;
using Microsoft.Xna.Framework.Audio;

namespace Rimvale.Engine;

/// <summary>The machine's audio device. Where there is none, all sounds are played in silence.</summary>
sealed class Speakers : IDisposable
{
    readonly Dictionary<Clip, SoundEffect> _loaded = [];
    bool _isMissing;

    public SoundEffectInstance? Open(Clip clip, bool loops)
    {
        if (_isMissing) return null;
        try
        {
            if (clip is LiveClip) return new DynamicSoundEffectInstance(clip.Rate, (AudioChannels)clip.Channels);
            if (!_loaded.TryGetValue(clip, out var effect)) _loaded[clip] = effect = Load(clip);
            var sounding = effect.CreateInstance();
            sounding.IsLooped = loops;
            return sounding;
        }
        catch (NoAudioHardwareException error)
        {
            _isMissing = true;
            Log.Info($"There is no sound: {error.Message}");
            return null;
        }
    }

    public void Dispose()
    {
        foreach (var effect in _loaded.Values) effect.Dispose();
        _loaded.Clear();
    }

    static SoundEffect Load(Clip clip) =>
        new(MemoryMarshal.AsBytes(clip.Samples).ToArray(), clip.Rate, (AudioChannels)clip.Channels);
}
