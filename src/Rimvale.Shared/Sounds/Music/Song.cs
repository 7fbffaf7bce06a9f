using System.Globalization;

namespace Rimvale.Shared;

/// <summary>A part of a song: bars of four beats.</summary>
/// <param name="Chords">A bar each, such as "gmaj7"; two in a bar with a comma between them.</param>
/// <param name="Melody">Notes with their beats, such as "d5:1.5"; "-" is a rest.</param>
/// <param name="Lead">Who plays the melody.</param>
sealed record Part(string Chords, string Melody, Lead Lead);

[Flags]
enum Lead { Vibes = 1, Guitar = 2 }

/// <summary>A short piece for a small band that plays on and on: keys, bass, brushes, and vibes or a guitar for the melody.</summary>
/// <param name="Tempo">Beats a minute.</param>
/// <param name="Parts">What is played, one after another.</param>
sealed record Song(float Tempo, params Part[] Parts)
{
    /// <summary>How late the second half of a beat comes: a little lazy, not quite a swing.</summary>
    const float Swing = 0.56f;

    static readonly Dictionary<string, int[]> Kinds = new()
    {
        ["maj7"] = [0, 4, 7, 11, 14], ["6"] = [0, 4, 7, 9, 14], ["m7"] = [0, 3, 7, 10, 14], ["9"] = [0, 4, 7, 10, 14],
    };

    public Clip Play(Random dice)
    {
        var beat = 60 / Tempo;
        var bars = Parts.Sum(static part => Words(part.Chords).Length);
        var reel = new Reel(bars * 4 * beat);
        var band = new Players(reel, dice);
        var bar = 0;
        foreach (var part in Parts)
        {
            PlayMelody(part, bar * 4);
            foreach (var chords in Words(part.Chords)) PlayBar(chords.Split(','), bar++, isTurn: bar % 8 == 0);
        }
        return reel.Room(0.3f, size: 1.5f).Below(9000).ToClip(0.6f);

        void PlayMelody(Part part, float at)
        {
            foreach (var word in Words(part.Melody))
            {
                var colon = word.IndexOf(':', StringComparison.Ordinal);
                var (note, length) = (word[..colon], float.Parse(word[(colon + 1)..], CultureInfo.InvariantCulture));
                if (note != "-" && part.Lead.HasFlag(Lead.Vibes)) band.Vibes(Time(at), Notes.Pitch(note), length * beat);
                if (note != "-" && part.Lead.HasFlag(Lead.Guitar)) band.Guitar(Time(at), Notes.Pitch(note) / 2, 0.8f);
                at += length;
            }
        }

        void PlayBar(string[] chords, int number, bool isTurn)
        {
            var start = number * 4f;
            for (var i = 0; i < chords.Length; i++)
            {
                var (root, chord) = Read(chords[i]);
                var half = chords.Length == 1 ? 0 : 2 * i;
                band.Bass(Time(start + half), root / 4, 1.4f * beat);
                band.Keys(Time(start + half), chord, 1.3f * beat, 1);
                if (chords.Length > 1) continue;
                band.Bass(Time(start + 2), root / 4 * 1.5f, 0.9f * beat);
                band.Keys(Time(start + 1.5f), chord, 0.5f * beat, 0.6f);
                band.Keys(Time(start + (number % 2 == 0 ? 3 : 2.5f)), chord, 0.8f * beat, 0.7f);
                if (number % 2 == 1) band.Bass(Time(start + 3.5f), root / 4, 0.4f * beat);
            }
            for (var i = 0; i < 4; i++)
            {
                band.Brush(Time(start + i), i % 2 == 1 ? 1 : 0.35f, sweep: i % 2 == 1);
                if (i % 2 == 1 || isTurn) band.Brush(Time(start + i + 0.5f), 0.3f, sweep: false);
            }
            band.Heart(Time(start));
            band.Heart(Time(start + 2.5f));
        }

        float Time(float at)
        {
            var whole = MathF.Floor(at);
            var rest = at - whole;
            var swung = rest < 0.5f ? rest * 2 * Swing : Swing + (rest - 0.5f) * 2 * (1 - Swing);
            // Nobody in a band is quite on time.
            return (whole + swung) * beat + dice.Between(0, 0.012f);
        }
    }

    /// <summary>The pitches of a chord, placed in the middle of the keyboard whatever its root is.</summary>
    static (float Root, float[] Pitches) Read(string chord)
    {
        var length = chord.Length > 1 && chord[1] is 'b' or '#' ? 2 : 1;
        var root = Notes.Pitch(chord[..length] + "4");
        var lowest = Notes.Pitch("d3");
        return (root, [.. Kinds[chord[length..]].Skip(1).Select(step =>
        {
            var pitch = root * MathF.Pow(2, step / 12f);
            while (pitch >= lowest * 2) pitch /= 2;
            return pitch;
        })]);
    }

    static string[] Words(string text) => text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
}
