using System.Globalization;

namespace Rimvale.Rules;

/// <summary>The levels 0 to 10 that the collection's stat bars show.</summary>
public static class StatBar
{
    /// <summary>
    /// Converts a value to a level from 0 to 10, by its position between the minimum and the maximum. If the minimum is larger than the
    /// maximum, smaller values get higher levels.
    /// </summary>
    public static string CalculateMaxValue(float min, float max, float value) =>
        Math.Clamp(MyRound(PercentDistance(min, max, value) / 10), 0, 10).ToString(CultureInfo.InvariantCulture);

    /// <summary>Rounds to the nearest whole number, but at least to 0. Halves are rounded down.</summary>
    public static int MyRound(float value)
    {
        if (value < 0.5f)
            return 0;
        var whole = (int)value;
        return (double)value - whole > 0.502f ? whole + 1 : whole;
    }

    public static float PercentDistance(float from, float to, float value) => (value - from) * 100 / (to - from);
}
