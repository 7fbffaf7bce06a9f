using System.Globalization;

namespace Rimvale.Rules;

/// <summary>The prices for opening boxes.</summary>
public static class RewardBoxHelper
{
    /// <summary>
    /// The price in gems for skipping the rest of a countdown, by the seconds that are left. Between two entries, it rises evenly.
    /// </summary>
    static readonly (float Seconds, float Gems)[] Prices = [(1, 1), (1800, 10), (14400, 30), (28800, 50), (43200, 65), (86400, 110)];

    /// <summary>Returns the price in gems for skipping the seconds that are left.</summary>
    public static int GetRequiredGems(long secondsLeft)
    {
        if (secondsLeft <= Prices[0].Seconds) return (int)Prices[0].Gems;
        var next = Array.FindIndex(Prices, price => secondsLeft <= price.Seconds);
        if (next < 0) return (int)Prices[^1].Gems;
        var ((fromSeconds, fromGems), (toSeconds, toGems)) = (Prices[next - 1], Prices[next]);
        var slope = (toGems - fromGems) / (toSeconds - fromSeconds);
        return (int)MathF.Round(fromGems + ((secondsLeft - fromSeconds) * slope));
    }

    /// <summary>Returns the price in gems for opening a box now. In a slot, a box whose countdown has ended is free.</summary>
    public static int GetPrice(IEnumerable<RewardBoxType> types, BoxesSessionInfo box, long now)
    {
        var type = types.FirstOrDefault(type => type.code == box.box_type);
        var left = box.GetSecondsLeft(now);
        return box.slot_number is BoxesSessionInfo.NoSlot ? Read(type?.slotFullInstantUnlockCost)
            : left == 0 ? 0
            // A new player's first boxes have shorter countdowns than others of their type, and cost less accordingly.
            : box.start_time is "" && left >= type?.unlockDuration ? Read(type.instantUnlockCost)
            : GetRequiredGems(left);

        int Read(string? price) => int.TryParse(price, CultureInfo.InvariantCulture, out var gems) ? gems : GetRequiredGems(left);
    }

    /// <summary>Rounds to the nearest whole number. Halves are rounded away from zero.</summary>
    public static int MyRound(double value) => (int)Math.Round(value, MidpointRounding.AwayFromZero);
}
