using System.Globalization;

namespace Rimvale.Rules;

/// <summary>Conversions for numbers that the player's records store as text.</summary>
public static class Numbers
{
    /// <summary>Returns the number in a text, or 0 if there is none.</summary>
    public static long Read(string? text) => long.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : 0;

    public static string Write(long number) => number.ToString(CultureInfo.InvariantCulture);
}
