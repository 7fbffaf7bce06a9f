using System.Globalization;

namespace Rimvale.Rules.Catalogue;

/// <summary>A range of whole numbers that includes both ends. It is written as "20-40", or as a single number if both are equal.</summary>
public readonly record struct Between(int Low, int High)
{
    public static Between Parse(string text)
    {
        var parts = text.Split('-');
        return parts.Length <= 2
            && int.TryParse(parts[0], NumberStyles.None, CultureInfo.InvariantCulture, out var low)
            && int.TryParse(parts[^1], NumberStyles.None, CultureInfo.InvariantCulture, out var high)
            && low <= high
                ? new(low, high)
                : throw new FormatException("must be a number or a range such as \"20-40\"");
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Low},{High}");
}

/// <summary>
/// An item with its count, such as a price or a reward. It is written as "100 coins", "3 magnet" or, for a single one, just "crate".
/// </summary>
public sealed record ItemCount(int Count, Ref<Item> Item)
{
    public static ItemCount Parse(string text)
    {
        var space = text.IndexOf(' ');
        if (space < 0)
            return new(1, new(text));
        return int.TryParse(text.AsSpan(0, space), NumberStyles.None, CultureInfo.InvariantCulture, out var count) && count > 0
            ? new(count, new(text[(space + 1)..]))
            : throw new FormatException("must be an item with its number, such as \"100 coins\"");
    }

    public string Code => Item.Value.QualifiedCode;

    internal bool IsMoney => Item.Value is Currency;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Code}-{Count}");
}

/// <summary>
/// A value that changes from step to step. It is written as one number for all steps, as two numbers for the first and the last step with
/// an even change between them, or as one number for each step. Values in between are rounded to as many decimal places as the written
/// numbers have.
/// </summary>
public sealed record Curve(IReadOnlyList<decimal> Points)
{
    public bool Fits(int steps) => Points.Count is 1 or 2 || Points.Count == steps;

    public decimal At(int step, int steps) => Points.Count switch
    {
        1 => Points[0],
        2 when steps > 2 => decimal.Round(
            Points[0] + (Points[1] - Points[0]) * step / (steps - 1), Points.Max(point => point.Scale), MidpointRounding.AwayFromZero),
        _ => Points[step],
    };

    public IEnumerable<decimal> Over(int steps) => Enumerable.Range(0, steps).Select(step => At(step, steps));
}
