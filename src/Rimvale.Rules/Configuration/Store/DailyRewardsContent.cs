namespace Rimvale.Rules;

public enum DailyRewardsTableType { CATEGORY_DETAILS, SCHEDULED_FREE_REWARDS, RANDOMIZED_REWARD }

/// <summary>A possible deal of the day: one that is sold, the free gift of a certain day, or a gift that is picked at random.</summary>
public sealed record DailyRewardsContent
{
    public string? rewardIndexID { get; set; }

    /// <summary>The day of a free gift, from 0 for the day of the installation. -1 for other deals.</summary>
    public int day { get; set; } = -1;

    /// <summary>The room that unlocks the deal.</summary>
    public string? courtID { get; set; }

    public SG_REWARD_TYPE rewardType { get; set; }

    /// <summary>The code of the reward, or of its rarity.</summary>
    public string cardBallType { get; set; } = "";

    public int maxQuantityPerPurchase { get; set; }
    public int quantity { get; set; }
    public int cost { get; set; }
    public int weight { get; set; }
    public SG_COST_TYPE costType { get; set; }
    public int incrementCost { get; set; }
    public bool isNew { get; set; }
    public DailyRewardsTableType dailyRewardsTableType { get; set; }

    /// <summary>This gift can be picked if a random number from 1 to 100 is in this range. The start isn't included.</summary>
    public RangeValues? rangeChance { get; set; }

    /// <summary>
    /// Whether this deal is a gift. The store offers each player one gift a day. A gift that is picked at random can still have a price.
    /// </summary>
    public bool IsGift => dailyRewardsTableType != DailyRewardsTableType.CATEGORY_DETAILS;

    bool IsMoney => rewardType is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH;

    /// <summary>How often the deal can be bought in a day. For a gift of a card or ball, the number of copies.</summary>
    public int Limit => IsMoney ? 1 : quantity;

    /// <summary>The number of copies, coins or gems in each purchase.</summary>
    public int Units => IsMoney || IsGift ? quantity : maxQuantityPerPurchase;

    /// <summary>How much of the <see cref="Limit"/> a purchase uses up.</summary>
    public int Counted => IsGift && !IsMoney ? quantity : 1;

    /// <param name="purchases">How often the deal was bought today.</param>
    public int GetCost(int purchases) => cost + incrementCost * purchases;

    internal static IEnumerable<DailyRewardsContent> ReadTables(ConfigEntry entity) =>
    [
        .. Rows(entity, "categorydetails").Where(row => row.Defaulted("Weight", 0) >= 1).Select(ReadDeal),
        .. Rows(entity, "scheduledfreereward").Select(ReadFreeReward),
        .. Rows(entity, "randomizedreward").Where(row => row.Defaulted("Tier", 0) > 0).Select(ReadRandomReward),
    ];

    static IEnumerable<ConfigEntry> Rows(ConfigEntry entity, string key) =>
        entity.Has(key) ? entity.LooseRowsIfAny(key).Where(row => row.IsObject) : [];

    static DailyRewardsContent ReadDeal(ConfigEntry row) => new()
    {
        dailyRewardsTableType = DailyRewardsTableType.CATEGORY_DETAILS,
        cardBallType = row.Defaulted("Category", ""),
        rewardType = Codes.GetRewardTypeWithCode(row.Defaulted("Category", "")),
        costType = Codes.GetCostTypeWithCode(row.Defaulted("CostType", "")),
        incrementCost = row.Defaulted("Increment", 0),
        cost = row.Defaulted("InitialCost", 0),
        isNew = row.Defaulted("IsNewCard", false),
        quantity = row.Defaulted("Quantity", 0),
        maxQuantityPerPurchase = row.Defaulted("MaxQuantity", 0),
        weight = row.Defaulted("Weight", 0),
        courtID = row.Defaulted("CourtAvailable", "").Split('-') is [_, var room, ..] ? room : null,
        rewardIndexID = row.Defaulted("RewardID", ""),
    };

    static DailyRewardsContent ReadFreeReward(ConfigEntry row) => new()
    {
        dailyRewardsTableType = DailyRewardsTableType.SCHEDULED_FREE_REWARDS,
        cardBallType = row.Defaulted("Item", ""),
        rewardType = Codes.GetRewardTypeWithCode(row.Defaulted("Item", "")),
        quantity = row.Defaulted("Quantity", 0),
        day = row.Defaulted("DaysAfterInstall", 0),
        rewardIndexID = row.Defaulted("RewardID", ""),
    };

    static DailyRewardsContent ReadRandomReward(ConfigEntry row)
    {
        var tier = row.Defaulted("Tier", 0);
        return new()
        {
            dailyRewardsTableType = DailyRewardsTableType.RANDOMIZED_REWARD,
            cardBallType = row.Defaulted("Item", ""),
            rewardType = Codes.GetRewardTypeWithCode(row.Defaulted("Item", "")),
            costType = Codes.GetCostTypeWithCode(row.Defaulted("CostType", "")),
            incrementCost = row.Defaulted("Increment", 0),
            cost = row.Defaulted("InitialCost", 0),
            quantity = row.Defaulted("Quantity", 0),
            weight = tier,
            rangeChance = new(tier switch { 95 => 80, 98 => 95, 99 => 98, 100 => 99, _ => 0 }, tier),
            rewardIndexID = row.Defaulted("RewardID", ""),
        };
    }
}

/// <summary>A range of whole numbers.</summary>
public sealed record RangeValues(int startRange, int endRange);
