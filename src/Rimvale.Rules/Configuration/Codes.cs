using System.Globalization;

namespace Rimvale.Rules;

public enum SG_REWARD_TYPE { NONE, COINS, CASH, BOX, CARD, BALL, TICKET }

public enum SG_COST_TYPE { NONE, COINS, CASH }

public enum CARD_BALL_TYPE { DEFAULT, COMMON, RARE, EPIC, LEGENDRAY, UNCOMMON }

/// <summary>Conversions of the configuration's codes: "oc3-o85" is item "o85" of category "oc3".</summary>
public static class Codes
{
    /// <summary>Returns the number in a code: 22 for "o22".</summary>
    public static int GetNumber(string code) =>
        int.Parse(GetSecondPartOfCodeSeperatedByDash(code).Replace("o", "", StringComparison.Ordinal), CultureInfo.InvariantCulture);

    /// <summary>Returns the item of a qualified code: "o85" for "oc3-o85". A code without a category is returned unchanged.</summary>
    public static string GetSecondPartOfCodeSeperatedByDash(string code) => code.Split('-') is [_, var item, ..] ? item : code;

    /// <summary>Returns the rewards in a list such as "oc2-o1-100,oc23-o277-1".</summary>
    public static IEnumerable<(SG_REWARD_TYPE Type, string Id, int Count)> SplitRewards(string list) =>
        from entry in list.Split(',', StringSplitOptions.RemoveEmptyEntries)
        let parts = entry.Split('-')
        select parts is [_, var id, var count]
            ? (GetRewardTypeWithCode(entry), id, int.Parse(count, CultureInfo.InvariantCulture))
            : throw new FormatException($"\"{entry}\" isn't a reward of the form category-item-count.");

    /// <summary>Returns the code with its category. A code that already has one is returned unchanged.</summary>
    public static string Qualify(string category, string code) => code.Contains('-') ? code : $"{category}-{code}";

    /// <summary>Returns the items in a list such as "o5-2,o7-1", with their counts.</summary>
    /// <param name="skip">Called with each entry that isn't an item with a count. These entries are left out.</param>
    public static IEnumerable<(string Id, int Count)> SplitItems(string items, Action<string>? skip = null)
    {
        foreach (var item in items.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            if (item.Split('-') is [{ Length: > 0 } id, var copies] && int.TryParse(copies, CultureInfo.InvariantCulture, out var count))
                yield return (id, count);
            else skip?.Invoke(item);
        }
    }

    public static SG_REWARD_TYPE GetRewardTypeWithCode(string? code) => code?.Split('-') switch
    {
        [VDConstants.CARDS_CATEGORY or VDConstants.CARD_UPGRADE_CATEGORY, ..] => SG_REWARD_TYPE.CARD,
        [VDConstants.BALLS_CATEORY or VDConstants.BALLS_UPGRADEINFO_CATEGORY, ..] => SG_REWARD_TYPE.BALL,
        [VDConstants.REWARDBOX_TYPES, ..] => SG_REWARD_TYPE.BOX,
        [VDConstants.CURRENCY_CATEGORY, "o1", ..] => SG_REWARD_TYPE.COINS,
        [VDConstants.CURRENCY_CATEGORY, "o2", ..] => SG_REWARD_TYPE.CASH,
        [VDConstants.TICKETS_CATEGORY, ..] => SG_REWARD_TYPE.TICKET,
        _ => SG_REWARD_TYPE.NONE,
    };

    public static SG_COST_TYPE GetCostTypeWithCode(string? code) => code switch
    {
        VDConstants.GoldCoins => SG_COST_TYPE.COINS,
        VDConstants.purpleCoins => SG_COST_TYPE.CASH,
        _ => SG_COST_TYPE.NONE,
    };

    /// <summary>Returns the rarity of a card or ball. Uncommon balls count as rare.</summary>
    public static CARD_BALL_TYPE GetCardBallType(string? code) => code switch
    {
        VDConstants.BALL_RARE or VDConstants.CARD_RARE or VDConstants.BALL_UNCOMMON => CARD_BALL_TYPE.RARE,
        VDConstants.BALL_EPIC or VDConstants.CARD_EPIC => CARD_BALL_TYPE.EPIC,
        VDConstants.BALL_LEGENDARY or VDConstants.CARD_LEGENDARY => CARD_BALL_TYPE.LEGENDRAY,
        VDConstants.BALL_DEFAULT => CARD_BALL_TYPE.DEFAULT,
        _ => CARD_BALL_TYPE.COMMON,
    };
}
