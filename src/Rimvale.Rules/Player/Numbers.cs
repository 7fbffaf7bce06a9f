using System.Globalization;

namespace Rimvale.Rules;

/// <summary>Numbers that the player's records keep as texts.</summary>
public static class Numbers
{
    /// <summary>The number in a text, or 0 when there is none.</summary>
    public static long Read(string? text) => long.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : 0;

    public static string Write(long number) => number.ToString(CultureInfo.InvariantCulture);
}
