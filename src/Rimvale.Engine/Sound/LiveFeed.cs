using System.Runtime.InteropServices;
using Microsoft.Xna.Framework.Audio;

namespace Rimvale.Engine;

/// <summary>The connection from a generated clip to the audio device. It generates the sound some buffers ahead of what is heard.</summary>
sealed class LiveFeed
{
    const float StretchSeconds = 0.2f;

    /// <summary>The number of buffers that are filled in advance, so that slow frames don't interrupt the sound.</summary>
    const int StretchesAhead = 4;

    static readonly Task _never = new TaskCompletionSource().Task;

    readonly GeneratedClip _clip;
    readonly DynamicSoundEffectInstance _speaker;
    readonly float[] _samples;
    readonly byte[] _bytes;
    readonly Action _make;
    Task? _making;

    public LiveFeed(GeneratedClip clip, DynamicSoundEffectInstance speaker)
    {
        (_clip, _speaker, _make) = (clip, speaker, Make);
        _samples = new float[(int)(clip.Rate * StretchSeconds) * clip.Channels];
        _bytes = new byte[_samples.Length * sizeof(short)];
    }

    public void Frame()
    {
        if (_making is { IsCompleted: false }) return;
        if (_making is { Exception: { } error })
        {
            Log.Error($"A generated sound has failed and stays silent: {error}");
            _making = _never;
            return;
        }
        if (_making is not null) _speaker.SubmitBuffer(_bytes);
        _making = null;
        if (_speaker.PendingBufferCount < StretchesAhead) _making = Task.Run(_make);
    }

    void Make()
    {
        _clip.Play(_samples);
        Clip.Convert(_samples, MemoryMarshal.Cast<byte, short>(_bytes.AsSpan()));
    }
}
