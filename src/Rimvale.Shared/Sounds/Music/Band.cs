namespace Rimvale.Shared;

/// <summary>
/// A song that is generated bar by bar while it plays, so that even the longest one needs only a few seconds' worth of memory. It repeats
/// without an end, and each round differs from the one before.
/// </summary>
public sealed class Band : GeneratedClip
{
    /// <summary>When the second half of a beat begins, as a fraction of the beat: a little late, but not quite a swing.</summary>
    const float Swing = 0.56f;

    const int BeatsInBar = 4;
    const float Volume = 0.55f;

    /// <summary>The length of a beat while the band hurries, as a fraction of the usual length.</summary>
    const float HurriedBeat = 0.82f;

    readonly Random _random;
    readonly Part[] _parts;
    readonly float _usualBeat;
    readonly StreamingMixer _mixer;
    readonly Instruments _instruments;
    float _beat;
    int _part = -1;
    int _bar;

    /// <summary>When the next bar begins, in seconds.</summary>
    double _start;

    internal Band(Song song, Random random) : base(SoundBuilder.Rate)
    {
        _random = random;
        _parts = [.. song.Parts];
        _usualBeat = _beat = 60 / song.Tempo;
        _mixer = new(BeatsInBar * _beat + Instruments.LongestNote + 1, echo: 0.3f, size: 1.5f, brightness: 9000);
        _instruments = new(_mixer, random);
    }

    /// <summary>Whether the band plays faster, for instance near the end of a match. Changes take effect with the next bar.</summary>
    public bool Hurries { get; set; }

    public override void Play(Span<float> samples)
    {
        // Generate each bar when its first note is due.
        var end = _mixer.Now + (double)samples.Length / Channels / Rate;
        while (_start < end) PlayBar();
        _mixer.Read(samples);
        foreach (ref var sample in samples) sample *= Volume;
    }

    void PlayBar()
    {
        _beat = Hurries ? HurriedBeat * _usualBeat : _usualBeat;
        if (_part < 0 || _bar == _parts[_part].Bars.Length) TurnPage();
        var part = _parts[_part];
        PlayMelody(part);
        PlayChords(part.Bars[_bar]);
        if (!part.IsQuiet || Hurries) PlayDrums();
        _bar++;
        _start += BeatsInBar * _beat;
    }

    void TurnPage()
    {
        _bar = 0;
        _part = (_part + 1) % _parts.Length;
        // Before each round, shuffle all parts except for the first one.
        if (_part == 0) _random.Shuffle(_parts.AsSpan(1));
    }

    void PlayMelody(Part part)
    {
        var first = _bar * BeatsInBar;
        foreach (var note in part.Notes)
        {
            if (note.At < first || note.At >= first + BeatsInBar) continue;
            if (part.Lead.HasFlag(Lead.Vibes)) _instruments.Vibes(Time(note.At - first), note.Pitch, note.Beats * _beat);
            if (part.Lead.HasFlag(Lead.Guitar)) _instruments.Guitar(Time(note.At - first), note.Pitch / 2, 0.8f);
        }
    }

    void PlayChords(Chord[] chords)
    {
        for (var i = 0; i < chords.Length; i++)
        {
            var (root, pitches) = chords[i];
            var beat = chords.Length == 1 ? 0 : 2 * i;
            _instruments.Keys(Time(beat), pitches, 1.3f * _beat, 1);
            if (Hurries) Walk(root / 4, beat, BeatsInBar / chords.Length);
            else _instruments.Bass(Time(beat), root / 4, 1.4f * _beat);
            if (chords.Length > 1) continue;
            _instruments.Keys(Time(1.5f), pitches, 0.5f * _beat, 0.6f);
            _instruments.Keys(Time(_random.Next(2) == 0 ? 3 : 2.5f), pitches, 0.8f * _beat, 0.7f);
            if (Hurries) continue;
            _instruments.Bass(Time(2), root / 4 * 1.5f, 0.9f * _beat);
            if (_random.Next(2) == 0) _instruments.Bass(Time(3.5f), root / 4, 0.4f * _beat);
        }
    }

    /// <summary>Plays two bass notes on each beat, for when the band hurries.</summary>
    void Walk(float root, int from, int beats)
    {
        ReadOnlySpan<float> steps = [1, 1.5f, 2, 1.5f];
        for (var i = 0; i < beats; i++)
        {
            _instruments.Bass(Time(from + i), root * steps[i], 0.5f * _beat);
            _instruments.Bass(Time(from + i + 0.5f), root * steps[i], 0.3f * _beat);
        }
    }

    void PlayDrums()
    {
        var isTurn = _bar % 8 == 7;
        for (var i = 0; i < BeatsInBar; i++)
        {
            var isOff = i % 2 == 1;
            _instruments.Brush(Time(i), isOff ? 1 : 0.35f, sweep: isOff);
            if (isOff || isTurn || Hurries) _instruments.Brush(Time(i + 0.5f), Hurries ? 0.6f : 0.3f, sweep: false);
            if (isOff && Hurries) _instruments.Snap(Time(i));
            if (Hurries) _instruments.Drum(Time(i));
        }
        if (Hurries) return;
        _instruments.Drum(Time(0));
        _instruments.Drum(Time(2.5f));
    }

    /// <summary>Returns the time at which a beat of this bar is played.</summary>
    double Time(float beat)
    {
        var whole = MathF.Floor(beat);
        var rest = beat - whole;
        var swung = rest < 0.5f ? rest * 2 * Swing : Swing + (rest - 0.5f) * 2 * (1 - Swing);
        // Real musicians are never exactly on time.
        return _start + (whole + swung) * _beat + _random.Between(0, 0.012f);
    }
}
