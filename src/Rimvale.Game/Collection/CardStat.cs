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
        ["duration"] = "in_seconds", [Cooldown] = "in_seconds", ["CasterScoreMulti"] = "in_times", ["CasterBallSpnSpeedMod"] = "in_times",
    };

    /// <summary>The configuration's name for how long a card waits in the hand.</summary>
    const string Cooldown = "1stUseCooldown";

    /// <summary>What the line is called.</summary>
    public string Name => $"card_{Key}";

    /// <summary>What a tap on the line tells.</summary>
    public string Info => $"card_{Key}_info";

    /// <summary>All that can be told of a card. What only begins at a later level is there from the start.</summary>
    /// <param name="isReady">Whether the player has the copies for the next level.</param>
    public static IReadOnlyList<CardStat> Of(CardModel card, int level, bool isReady, RGMasterValues values, LocalizationManager texts)
    {
        // Points are told as a match shows them.
        var scale = MatchRules.GetDisplayScale(values.IsTugOfWarMode);
        // Level 1 stands first.
        if (card.cardUpgradeModels.ElementAtOrDefault(level - 1) is not { } here) return [];
        var (next, top) = (card.GetNextUpgrade(level), card.cardUpgradeModels[^1]);
        return
        [
            .. from stat in here.propertyData
               where stat.statsIcons != STATSICONS.NONE && Find(top, stat.key) is not (null or { value: "0" })
               let then = next is null ? null : Find(next, stat.key)
               select stat.key == Cooldown && values.isSkillUnlockCardsMode
                   ? TellScore(card, stat.statsIcons, texts)
                   : new CardStat(
                       stat.key, stat.statsIcons, Write(stat, scale, texts), Write(then ?? stat, scale, texts),
                       isReady && then is not null ? GainOf(stat, then, scale) : ""),
        ];
    }

    /// <summary>Where cards unlock by score, the points that takes stand in place of the time.</summary>
    static CardStat TellScore(CardModel card, STATSICONS icon, LocalizationManager texts)
    {
        var score = CardDataUtils.GetScoreNeededToUnlock(CardDataUtils.GetMultiplayerCardData(card, 0, uniqueCardID: 0));
        var value = texts.GetTextWithOneParameter("in_points", score.ToString("N0", CultureInfo.CurrentCulture));
        return new("unlockpoints", icon, value, value, "");
    }

    static Properties? Find(CardUpgradeModel level, string key) => level.propertyData.Find(stat => stat.key == key);

    static string GainOf(Properties now, Properties then, int scale)
    {
        if (then.value is "0" || Number(then, scale) - Number(now, scale) is not (not 0 and var gain)) return "";
        return gain.ToString("+0.##;−0.##", CultureInfo.CurrentCulture);
    }

    static decimal Number(Properties stat, int scale) =>
        decimal.Parse(stat.value, CultureInfo.InvariantCulture) * (UnitOf(stat) is "in_points" ? scale : 1);

    /// <summary>The text that a value stands in; none for one whose unit is only a sign.</summary>
    static string? UnitOf(Properties stat)
    {
        if (stat.statsIcons != STATSICONS.EFFECTIVENESS) return Units.GetValueOrDefault(stat.key, "in_points");
        var unit = stat.infoValue.Trim();
        return unit.Length >= 2 && unit.All(char.IsAsciiLetter) ? $"in_{unit}" : null;
    }

    static string Write(Properties stat, int scale, LocalizationManager texts)
    {
        var value = Number(stat, scale).ToString("0.##", CultureInfo.CurrentCulture);
        return UnitOf(stat) is { } unit ? texts.GetTextWithOneParameter(unit, value) : value + stat.infoValue;
    }
}
