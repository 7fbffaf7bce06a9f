using System.Runtime.InteropServices;
using Microsoft.Xna.Framework.Audio;

namespace Rimvale.Engine;

/// <summary>The computer's audio device. While there is none, all sounds are played silently.</summary>
sealed class Speakers : IDisposable
{
    readonly CancellationTokenSource _end = new();
    readonly Dictionary<Clip, SoundEffect> _loaded = [];
    byte[] _bytes = [];
    DeviceWatch? _watch;
    Task<bool> _search = Task.Run(DeviceWatch.HasDevice);
    bool _isMissing;
    bool _hasFailed;

    /// <summary>
    /// The time between two searches while there is no audio device. On Linux, each of them writes errors to the console. But sound servers
    /// there always have a device, so that hardly anybody needs a second search.
    /// </summary>
    public TimeSpan SearchInterval { get; init; } = TimeSpan.FromSeconds(OperatingSystem.IsLinux() ? 60 : 2);

    /// <summary>Prepares a clip for playing. Returns null while there is no audio device.</summary>
    public SoundEffectInstance? Open(Clip clip, bool loops)
    {
        if (_hasFailed || _watch is null && !FindDevice()) return null;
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
            _hasFailed = true;
            Log.Info($"The audio device can't be used, so all sounds are silent: {error.Message}");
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
        _end.Cancel();
        // Let a search finish, because the audio library mustn't be unloaded meanwhile.
        _search.ContinueWith(static _ => { }, TaskScheduler.Default).Wait();
        _end.Dispose();
        _watch?.Dispose();
        foreach (var effect in _loaded.Values) effect.Dispose();
        _loaded.Clear();
    }

    /// <summary>
    /// Returns whether there is an audio device. If not, searches again later, in the background. MonoGame must not open a device before
    /// that: after a failure, it never tries again.
    /// </summary>
    bool FindDevice()
    {
        // Only wait for the first search. It began when the window was created, so it is usually complete.
        if (_isMissing && !_search.IsCompleted) return false;
        var isFound = _search.Result;
        if (isFound == _isMissing)
            Log.Info(isFound ? "There is an audio device now." : "There is no audio device, so all sounds are silent until there is one.");
        _isMissing = !isFound;
        if (_isMissing) _search = SearchLater();
        return isFound;
    }

    async Task<bool> SearchLater()
    {
        await Task.Delay(SearchInterval, _end.Token).ConfigureAwait(false);
        return DeviceWatch.HasDevice();
    }

    SoundEffect Load(Clip clip)
    {
        var samples = MemoryMarshal.AsBytes(clip.Samples);
        if (_bytes.Length < samples.Length) _bytes = new byte[samples.Length];
        samples.CopyTo(_bytes);
        return new(_bytes, 0, samples.Length, clip.Rate, (AudioChannels)clip.Channels, loopStart: 0, loopLength: 0);
    }
}
