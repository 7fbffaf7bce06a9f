using System.Globalization;

namespace Rimvale.Shared;

/// <summary>How the game writes things.</summary>
public static class Utilities
{
    /// <summary>The short form of an amount of coins or gems, such as "12.34K".</summary>
    public static string GetCoinsAndCashWithUSFormat(long amount)
    {
        return amount switch
        {
            < 10_000 => amount.ToString(CultureInfo.InvariantCulture),
            < 1_000_000 => Shorten(1_000, 'K'),
            < 1_000_000_000 => Shorten(1_000_000, 'M'),
            _ => Shorten(1_000_000_000, 'B'),
        };

        string Shorten(double unit, char sign) => Math.Round(amount / unit, 2).ToString(CultureInfo.InvariantCulture) + sign;
    }

    /// <summary>A time such as "2h 14m", "8h" or "48m". Seconds count only in the last minutes.</summary>
    public static string GetShortTime(long seconds) => TimeSpan.FromSeconds(Math.Max(0, seconds)) switch
    {
        { Days: > 0 } time => Join(time.Days, 'd', time.Hours, 'h'),
        { Hours: > 0 } time => Join(time.Hours, 'h', time.Minutes, 'm'),
        { Minutes: >= 10 } time => $"{time.Minutes}m",
        { Minutes: > 0 } time => Join(time.Minutes, 'm', time.Seconds, 's'),
        var time => $"{time.Seconds}s",
    };

    static string Join(int large, char largeUnit, int small, char smallUnit) =>
        small == 0 ? $"{large}{largeUnit}" : $"{large}{largeUnit} {small}{smallUnit}";
}
