namespace Rimvale.Shared;

/// <summary>A stereo loop in the making. What sounds beyond its end goes on at its begin, so that nobody hears the seam.</summary>
sealed class Reel
{
    readonly float[] _left;
    readonly float[] _right;

    public Reel(float seconds)
    {
        _left = new float[(int)(seconds * Tape.Rate)];
        _right = new float[_left.Length];
    }

    /// <param name="sound">What to add.</param>
    /// <param name="at">When it begins, in seconds.</param>
    /// <param name="volume">How loud it is.</param>
    /// <param name="pan">From -1, all on the left, to 1, all on the right.</param>
    public Reel Add(Tape sound, float at, float volume = 1, float pan = 0)
    {
        var (right, left) = MathF.SinCos((pan + 1) * MathF.PI / 4);
        (left, right) = (left * volume, right * volume);
        var place = (int)(at * Tape.Rate) % _left.Length;
        foreach (var sample in sound.Samples)
        {
            _left[place] += sample * left;
            _right[place] += sample * right;
            if (++place == _left.Length) place = 0;
        }
        return this;
    }

    /// <summary>Adds the echo of the place.</summary>
    public Reel Room(float volume, float size = 1)
    {
        Echo(_left, volume, new Room(size));
        Echo(_right, volume, new Room(size, side: 1));
        return this;
    }

    /// <summary>Takes away what lies above a pitch.</summary>
    public Reel Below(float pitch)
    {
        foreach (var side in (ReadOnlySpan<float[]>)[_left, _right])
        {
            var filter = new Filter();
            filter.Tune(pitch, 0.7f, Tape.Rate);
            // The filter comes from the end when it begins, like everything else.
            for (var i = side.Length - Tape.Rate / 10; i < side.Length; i++) filter.Next(side[i]);
            for (var i = 0; i < side.Length; i++)
            {
                filter.Next(side[i]);
                side[i] = filter.Low;
            }
        }
        return this;
    }

    /// <summary>The finished loop, with its loudest moment at this level.</summary>
    public Clip ToClip(float peak)
    {
        var loudest = 1e-6f;
        for (var i = 0; i < _left.Length; i++) loudest = Math.Max(loudest, Math.Max(Math.Abs(_left[i]), Math.Abs(_right[i])));
        var samples = new float[_left.Length * 2];
        for (var i = 0; i < _left.Length; i++)
        {
            samples[i * 2] = _left[i] * peak / loudest;
            samples[i * 2 + 1] = _right[i] * peak / loudest;
        }
        return new Clip(samples, Tape.Rate, channels: 2);
    }

    static void Echo(float[] side, float volume, Room room)
    {
        // The echo of the end is still there when the loop begins again.
        for (var i = Math.Max(0, side.Length - Tape.Rate * 3); i < side.Length; i++) room.Next(side[i]);
        for (var i = 0; i < side.Length; i++) side[i] += volume * room.Next(side[i]);
    }
}
