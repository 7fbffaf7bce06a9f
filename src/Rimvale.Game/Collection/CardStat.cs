using System.Globalization;

namespace Rimvale.Game;

/// <summary>One line of a card's details: a value that the card has at a level.</summary>
/// <param name="Key">The value's name in the configuration.</param>
/// <param name="Value">The value as text, with its unit.</param>
/// <param name="Next">The value at the next level, as text.</param>
/// <param name="Gain">What the next level adds. Empty if it adds nothing, or if the player lacks copies for it.</param>
public sealed record CardStat(string Key, STATSICONS Icon, string Value, string Next, string Gain)
{
    /// <summary>
    /// The text keys of the units, by the value's name in the configuration. Values that aren't listed are in points. Values with the icon
    /// for effectiveness don't use this table: their unit is in infoValue.
    /// </summary>
    static readonly Dictionary<string, string> Units = new()
    {
        ["duration"] = "in_seconds", [Cooldown] = "in_seconds", ["CasterScoreMulti"] = "in_times", ["CasterBallSpnSpeedMod"] = "in_times",
    };

    /// <summary>The configuration's name for the time until a card can be played.</summary>
    const string Cooldown = "1stUseCooldown";

    /// <summary>The text key of the line's label.</summary>
    public string Name => $"card_{Key}";

    /// <summary>The text key of the tooltip that a tap on the line opens.</summary>
    public string Info => $"card_{Key}_info";

    /// <summary>Returns the lines for a card's details. Leaves out values that are 0 even at the highest level.</summary>
    /// <param name="isReady">Whether the player has the copies for the next level.</param>
    public static IReadOnlyList<CardStat> Of(CardModel card, int level, bool isReady, RGMasterValues values, LocalizationManager texts)
    {
        // In tug-of-war mode, a match displays several points for each scored one. Use the same scale here.
        var scale = MatchRules.GetDisplayScale(values.IsTugOfWarMode);
        // The first entry is level 1.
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

    /// <summary>
    /// Returns the line with the score at which a card unlocks. If the configuration unlocks cards by score, this line replaces the one
    /// with the waiting time.
    /// </summary>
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

    /// <summary>
    /// Returns the key of the text that adds the unit to a value, or null if the unit is just a sign that follows the value.
    /// </summary>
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
