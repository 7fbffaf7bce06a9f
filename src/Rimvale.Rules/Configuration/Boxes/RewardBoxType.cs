namespace Rimvale.Rules;

/// <summary>A kind of reward box, with its reward tables for the rooms.</summary>
public sealed record RewardBoxType
{
    public string code { get; set; } = "";
    public string boxName { get; set; } = "";
    public string boxNameForAnalytics { get; set; } = "";
    public string instantUnlockCost { get; set; } = "";
    public string slotFullInstantUnlockCost { get; set; } = "";

    /// <summary>The length of the countdown after which the box can be opened for free, in seconds.</summary>
    public int unlockDuration { get; set; }

    public int storeBoxType { get; set; }
    public List<RewardTabelModelList> rewardsTable { get; set; } = [];

    internal static RewardBoxType Read(ConfigEntry box) => new()
    {
        code = box.Required("code"),
        boxName = box.Required("boxName"),
        boxNameForAnalytics = box.Required("label"),
        instantUnlockCost = box.Required("instantUnlockCost"),
        slotFullInstantUnlockCost = box.Required("instantUnlockCostWhenSlotsFull"),
        unlockDuration = box.Defaulted("unlockDuration", 0),
        storeBoxType = box.Required<int>("storeboxtype"),
        rewardsTable = [.. box.Tables("rewardsTable").Select(table => new RewardTabelModelList
        {
            rewardTabelList = [.. table.Select(RewardTabelModel.Read)],
        })],
    };

    /// <summary>Returns the reward table of a room. Rooms beyond the last table use the last one.</summary>
    public RewardTabelModelList? GetRewardTable(int roomIndex) =>
        rewardsTable is [] ? null : rewardsTable[Math.Clamp(roomIndex, 0, rewardsTable.Count - 1)];
}

public sealed record RewardTabelModelList
{
    public List<RewardTabelModel> rewardTabelList { get; set; } = [];
}

/// <summary>A row of a reward table. Its count is written as "min,max". Cards and balls also have values for each rarity.</summary>
public sealed record RewardTabelModel
{
    public string rewardType { get; set; } = "";
    public string rewardCount { get; set; } = "";
    public string rarityPercentage_CREL { get; set; } = "";
    public string guaranteedCount_CREL { get; set; } = "";

    /// <summary>
    /// Percentages of the minimum count, by rarity. If any of them isn't 0, the guaranteed counts are calculated from them. Only a
    /// guaranteed count of 0 stays 0.
    /// </summary>
    public string distributionPercentage { get; set; } = "";

    internal static RewardTabelModel Read(ConfigEntry row) => new()
    {
        rewardType = row.Required("rewardType"),
        rewardCount = row.Required("rewardCount"),
        rarityPercentage_CREL = row.Required("rarityPercentage_CREL"),
        guaranteedCount_CREL = row.Required("guaranteedCount_CREL"),
        distributionPercentage = row.Optional("DistributionPercentage", ""),
    };
}

/// <summary>The order in which players get types of boxes for won matches.</summary>
public sealed record BoxCycleModel
{
    public string ID { get; set; } = "";
    public string cycleList { get; set; } = "";

    /// <summary>The seconds that a player's first boxes from this cycle take to open. Later boxes take the time of their type.</summary>
    public List<int> firstDurations { get; set; } = [];

    internal static BoxCycleModel Read(ConfigEntry cycle) => new()
    {
        ID = cycle.Required("code"),
        cycleList = cycle.Required("cycleList"),
        firstDurations = [.. cycle.Defaulted("firstDurations", "").Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)],
    };
}
