using System.Globalization;

namespace Rimvale.Shared;

/// <summary>A part of a song: bars of four beats.</summary>
/// <param name="Chords">One chord for each bar, such as "gmaj7", or two with a comma between them.</param>
/// <param name="Melody">The notes with their lengths in beats, such as "d5:1.5"; "-" is a rest.</param>
/// <param name="Lead">The instruments that play the melody.</param>
/// <param name="IsQuiet">Whether the drums pause, unless the band hurries.</param>
sealed record Part(string Chords, string Melody, Lead Lead, bool IsQuiet = false)
{
    static readonly Dictionary<string, int[]> Kinds = new()
    {
        ["maj7"] = [0, 4, 7, 11, 14], ["6"] = [0, 4, 7, 9, 14], ["m7"] = [0, 3, 7, 10, 14], ["9"] = [0, 4, 7, 10, 14],
    };

    /// <summary>The chords of each bar.</summary>
    public Chord[][] Bars { get; } = [.. Words(Chords).Select(static bar => bar.Split(',').Select(Read).ToArray())];

    /// <summary>The notes of the melody. Their times are in beats from the beginning of the part.</summary>
    public Note[] Notes { get; } = [.. Read(Words(Melody))];

    internal static IEnumerable<Note> Read(string[] melody)
    {
        var at = 0f;
        foreach (var word in melody)
        {
            var colon = word.IndexOf(':', StringComparison.Ordinal);
            var (note, beats) = (word[..colon], float.Parse(word[(colon + 1)..], CultureInfo.InvariantCulture));
            if (note != "-") yield return new(at, Shared.Notes.Pitch(note), beats);
            at += beats;
        }
    }

    /// <summary>Reads the name of a chord, and moves its notes to the middle of the keyboard, whatever its root is.</summary>
    static Chord Read(string chord)
    {
        var length = chord.Length > 1 && chord[1] is 'b' or '#' ? 2 : 1;
        var root = Shared.Notes.Pitch(chord[..length] + "4");
        var lowest = Shared.Notes.Pitch("d3");
        return new(root, [.. Kinds[chord[length..]].Skip(1).Select(step =>
        {
            var pitch = root * MathF.Pow(2, step / 12f);
            while (pitch >= lowest * 2) pitch /= 2;
            return pitch;
        })]);
    }

    static string[] Words(string text) => text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
}

[Flags]
enum Lead { Vibes = 1, Guitar = 2 }

readonly record struct Chord(float Root, float[] Pitches);

/// <param name="At">The beat on which it begins.</param>
/// <param name="Pitch">In Hz.</param>
/// <param name="Beats">The length in beats.</param>
readonly record struct Note(float At, float Pitch, float Beats);

/// <summary>A piece for a small band: keys, bass, brushes, and vibes or a guitar for the melody.</summary>
/// <param name="Tempo">Beats a minute.</param>
/// <param name="Parts">The parts of the song. Each round begins with the first one; the others follow in random order.</param>
sealed record Song(float Tempo, params Part[] Parts);
