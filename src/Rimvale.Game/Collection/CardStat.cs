using System.Globalization;

namespace Rimvale.Game;

/// <summary>What a card can do at a level, in one line of its details.</summary>
/// <param name="Key">The configuration's name for it.</param>
/// <param name="Value">With its unit.</param>
/// <param name="Next">The same at the next level.</param>
/// <param name="Gain">What the next level adds; empty when it adds nothing, or the player can't go there yet.</param>
public sealed record CardStat(string Key, STATSICONS Icon, string Value, string Next, string Gain)
{
    /// <summary>The units in which values are told, by the configuration's names. All else is in points.</summary>
    static readonly Dictionary<string, string> Units = new()
    {
        ["duration"] = "in_seconds", ["1stUseCooldown"] = "in_seconds", ["CasterScoreMulti"] = "in_times", ["CasterBallSpnSpeedMod"] = "in_times",
    };

    /// <summary>What the line is called.</summary>
    public string Name => $"card_{Key}";

    /// <summary>What a tap on the line tells.</summary>
    public string Info => $"card_{Key}_info";

    /// <summary>All that can be told of a card. What only begins at a later level is there from the start.</summary>
    /// <param name="isReady">Whether the player has the copies for the next level.</param>
    public static IReadOnlyList<CardStat> Of(CardModel card, int level, bool isReady, LocalizationManager texts)
    {
        // Level 1 stands first.
        if (card.cardUpgradeModels.ElementAtOrDefault(level - 1) is not { } here) return [];
        var (next, top) = (card.GetNextUpgrade(level), card.cardUpgradeModels[^1]);
        return
        [
            .. from stat in here.propertyData
               where stat.statsIcons != STATSICONS.NONE && Find(top, stat.key) is not (null or { value: "0" })
               let then = next is null ? null : Find(next, stat.key)
               select new CardStat(stat.key, stat.statsIcons, Write(stat, texts), Write(then ?? stat, texts), isReady && then is not null ? GainOf(stat, then) : ""),
        ];
    }

    static Properties? Find(CardUpgradeModel level, string key) => level.propertyData.Find(stat => stat.key == key);

    static string GainOf(Properties now, Properties then)
    {
        if (then.value is "0" || Number(then) - Number(now) is not (not 0 and var gain)) return "";
        return gain.ToString("+0.##;−0.##", CultureInfo.CurrentCulture);
    }

    static decimal Number(Properties stat) => decimal.Parse(stat.value, CultureInfo.InvariantCulture);

    static string Write(Properties stat, LocalizationManager texts)
    {
        var number = Number(stat);
        var value = number.ToString("0.##", CultureInfo.CurrentCulture);
        if (stat.statsIcons != STATSICONS.EFFECTIVENESS) return texts.GetTextWithOneParameter(Units.GetValueOrDefault(stat.key, "in_points"), value);
        // A unit that is a word has a text, for one and for more.
        var unit = stat.infoValue.Trim();
        if (!unit.All(char.IsAsciiLetter) || unit.Length < 2) return value + stat.infoValue;
        return texts.GetTextWithOneParameter(number == 1 ? $"in_{unit}_one" : $"in_{unit}", value);
    }
}
