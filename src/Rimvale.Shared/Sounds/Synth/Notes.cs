using System.Globalization;

namespace Rimvale.Shared;

static class Notes
{
    /// <summary>Returns the pitch in Hz of a note such as "a4", "eb3" or "f#5".</summary>
    public static float Pitch(ReadOnlySpan<char> name)
    {
        var step = "c d ef g a b".IndexOf(name[0], StringComparison.Ordinal);
        if (step < 0) throw new FormatException($"\"{name}\" isn't a note.");
        for (name = name[1..]; name is ['b' or '#', ..]; name = name[1..]) step += name[0] == '#' ? 1 : -1;
        var octave = int.Parse(name, CultureInfo.InvariantCulture);
        return 440 * MathF.Pow(2, (step - 9) / 12f + octave - 4);
    }
}
