using System.Globalization;

namespace Rimvale.Shared;

/// <summary>The format of amounts in the game.</summary>
public static class Utilities
{
    /// <summary>Returns the short form of an amount of coins or gems, such as "12.34K".</summary>
    public static string GetCoinsAndCashWithUSFormat(long amount)
    {
        return amount switch
        {
            < 10_000 => amount.ToString("N0", CultureInfo.CurrentCulture),
            < 1_000_000 => Shorten(1_000, 'K'),
            < 1_000_000_000 => Shorten(1_000_000, 'M'),
            _ => Shorten(1_000_000_000, 'B'),
        };

        string Shorten(double unit, char sign) => Math.Round(amount / unit, 2).ToString(CultureInfo.CurrentCulture) + sign;
    }
}
