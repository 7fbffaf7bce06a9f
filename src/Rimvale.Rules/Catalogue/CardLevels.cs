using System.Globalization;
using System.Reflection;

namespace Rimvale.Rules.Catalogue;

/// <summary>The values that a card has on each of its levels, in the form in which games download them.</summary>
static class CardLevels
{
    static readonly (PropertyInfo Property, LevelAttribute? Level)[] Climbing =
    [
        .. from property in WireForm.InOrder(typeof(Card))
           where property.PropertyType == typeof(Curve)
           select (property, property.GetCustomAttribute<LevelAttribute>()),
    ];

    /// <summary>
    /// Returns the card's values that can change with its level, with their keys in the file. Lists of such values are left out.
    /// </summary>
    public static IEnumerable<(string Key, Curve Curve, bool Whole)> CurvesOf(Card card) =>
        from climbing in Climbing
        let curve = (Curve?)climbing.Property.GetValue(card)
        where curve is not null
        select (CatalogueReader.Cased(climbing.Property.Name), curve, climbing.Level is { Whole: true });

    public static IEnumerable<IReadOnlyDictionary<string, string>> Of(Card card) =>
        Enumerable.Range(0, card.Levels).Select(level => Level(card, level));

    static Dictionary<string, string> Level(Card card, int level)
    {
        var rarity = card.Rarity.Value;
        var values = new Dictionary<string, string>
        {
            ["cards"] = rarity.Copies[level].ToString(CultureInfo.InvariantCulture),
            ["upgradecost"] = rarity.Coins[level].ToString(CultureInfo.InvariantCulture),
        };
        foreach (var (property, key) in Climbing)
            if (key is not null && property.GetValue(card) is Curve curve)
                values[key.Key] = At(curve);
        if (card.Strength is not null)
            values["effectivenesstext"] = card.Unit;
        if (card.Value is { } value)
            values["effectiveness"] = Joined([value, .. card.More]);
        if (card.OwnZones is { } own)
            values["CasterBallSpnLocMod"] = Joined(own);
        if (card.OpponentZones is { } opponent)
            values["OppBallSpnLocMod"] = Joined(opponent);
        return values;

        string At(Curve curve) => WireForm.Number(curve.At(level, card.Levels));
        string Joined(IEnumerable<Curve> curves) => string.Join(',', curves.Select(At));
    }
}
