namespace Rimvale.Shared;

/// <summary>
/// A stereo tape without an end, which runs while it is written: what is put on it is heard when its time has come, and then makes room.
/// </summary>
/// <param name="seconds">How far ahead it can be written.</param>
/// <param name="echo">How loud the echo of the place is.</param>
/// <param name="size">How large the place is.</param>
/// <param name="brightness">The pitch above which nothing is heard.</param>
sealed class StreamingMixer(float seconds, float echo, float size, float brightness)
{
    readonly Side _left = new((int)(seconds * SoundBuilder.Rate), echo, new(size), brightness);
    readonly Side _right = new((int)(seconds * SoundBuilder.Rate), echo, new(size, side: 1), brightness);
    long _heard;

    /// <summary>The seconds that were heard.</summary>
    public double Now => (double)_heard / SoundBuilder.Rate;

    /// <param name="sound">What to add.</param>
    /// <param name="at">When it begins.</param>
    /// <param name="volume">How loud it is.</param>
    /// <param name="pan">From -1, all on the left, to 1, all on the right.</param>
    public void Add(SoundBuilder sound, double at, float volume = 1, float pan = 0)
    {
        var (right, left) = MathF.SinCos((pan + 1) * MathF.PI / 4);
        var start = (long)(at * SoundBuilder.Rate);
        if (start < _heard || start + sound.Samples.Length > _heard + _left.Length)
            throw new ArgumentOutOfRangeException(nameof(at), $"The tape can't be written at {at} s now.");
        _left.Add(sound.Samples, start, left * volume);
        _right.Add(sound.Samples, start, right * volume);
    }

    /// <summary>Runs on, and fills in what is heard, left and right in turn.</summary>
    public void Read(Span<float> samples)
    {
        for (var i = 0; i < samples.Length; i += 2, _heard++)
        {
            samples[i] = _left.Next(_heard);
            samples[i + 1] = _right.Next(_heard);
        }
    }

    sealed class Side
    {
        readonly float[] _samples;
        readonly float _echo;
        readonly ReverbFilter _reverbFilter;
        Filter _tone;

        public Side(int length, float echo, ReverbFilter reverbFilter, float brightness)
        {
            (_samples, _echo, _reverbFilter) = (new float[length], echo, reverbFilter);
            _tone.Tune(brightness, 0.7f, SoundBuilder.Rate);
        }

        public int Length => _samples.Length;

        public void Add(ReadOnlySpan<float> sound, long start, float volume)
        {
            var place = (int)(start % Length);
            foreach (var sample in sound)
            {
                _samples[place] += sample * volume;
                if (++place == Length) place = 0;
            }
        }

        public float Next(long time)
        {
            ref var sample = ref _samples[time % Length];
            _tone.Next(sample + _echo * _reverbFilter.Next(sample));
            sample = 0;
            return _tone.Low;
        }
    }
}
