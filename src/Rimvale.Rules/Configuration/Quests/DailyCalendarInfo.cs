using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>A month of the daily calendar.</summary>
public sealed record DailyCalendarInfo
{
    public string code { get; set; } = "";
    public string month { get; set; } = "";
    public int objectId { get; set; }
    public int monthId { get; set; }
    public List<DailyRewardInfo> rewardInfos { get; set; } = [];

    /// <summary>Returns the reward for a day, such as "oc2-o1-50".</summary>
    public string GetReward(int day) => rewardInfos[day - 1].Reward;

    internal static DailyCalendarInfo Read(ConfigEntry month) => new()
    {
        code = month.Defaulted("code", ""),
        month = month.Defaulted("month", ""),
        objectId = month.Defaulted("objectId", 0),
        monthId = month.Defaulted("monthId", 0),
        rewardInfos = [.. month.RowsIfAny("rewardTable").Select(DailyRewardInfo.Read).OrderBy(reward => reward.dayNo)],
    };
}

/// <summary>The reward for one day of the calendar.</summary>
public sealed record DailyRewardInfo
{
    public int dayNo { get; set; }
    public int rewardCount { get; set; }
    public string rewardName { get; set; } = "";
    public string rewardCode { get; set; } = "";

    [JsonIgnore] public string Reward => $"{rewardCode}-{rewardCount}";
    [JsonIgnore] public SG_REWARD_TYPE Type => Codes.GetRewardTypeWithCode(rewardCode);

    /// <summary>The code of the card, ball or box, without its category.</summary>
    [JsonIgnore] public string Item => Codes.GetSecondPartOfCodeSeperatedByDash(rewardCode);

    internal static DailyRewardInfo Read(ConfigEntry row) => new()
    {
        dayNo = row.Defaulted("DayNo", 0),
        rewardCount = row.Defaulted("RewardCount", 0),
        rewardName = row.Defaulted("RewardName", ""),
        rewardCode = row.Defaulted("RewardCode", ""),
    };
}
