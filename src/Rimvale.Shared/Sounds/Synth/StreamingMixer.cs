namespace Rimvale.Shared;

/// <summary>
/// An endless stereo sound that is mixed while it plays. Other sounds are added to it shortly before they are heard. Its buffer is reused
/// again and again, so it can be short.
/// </summary>
/// <param name="seconds">The length of the buffer in seconds. An added sound must end within this time from now.</param>
/// <param name="echo">The volume of the reverberation.</param>
/// <param name="size">The size of the room: 1 for a small court, more for a hall.</param>
/// <param name="brightness">The pitch in Hz above which frequencies are removed.</param>
sealed class StreamingMixer(float seconds, float echo, float size, float brightness)
{
    readonly Side _left = new((int)(seconds * SoundBuilder.Rate), echo, new(size), brightness);
    readonly Side _right = new((int)(seconds * SoundBuilder.Rate), echo, new(size, side: 1), brightness);
    long _heard;

    /// <summary>The time that has been played so far, in seconds.</summary>
    public double Now => (double)_heard / SoundBuilder.Rate;

    /// <param name="sound">The sound to add.</param>
    /// <param name="at">The time at which it starts, in seconds on the scale of <see cref="Now"/>.</param>
    /// <param name="pan">From -1, all on the left, to 1, all on the right.</param>
    public void Add(SoundBuilder sound, double at, float volume = 1, float pan = 0)
    {
        var (right, left) = MathF.SinCos((pan + 1) * MathF.PI / 4);
        var start = (long)(at * SoundBuilder.Rate);
        if (start < _heard || start + sound.Samples.Length > _heard + _left.Length)
            throw new ArgumentOutOfRangeException(nameof(at), $"The sound can't be added at {at} s now.");
        _left.Add(sound.Samples, start, left * volume);
        _right.Add(sound.Samples, start, right * volume);
    }

    /// <summary>Fills in the next samples, left and right in turn, and moves on.</summary>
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
