using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>A step of the win streak, with its reward.</summary>
public sealed record WinStreaksList
{
    public string rewardID { get; set; } = "";
    public string rewardCount { get; set; } = "";
    public string reviveCost { get; set; } = "";

    [JsonIgnore] public bool HasReward => rewardID is not ("" or "0");

    /// <summary>The reward's code and count, such as "oc2-o1-50". A box has no count in the configuration, and gets 1.</summary>
    [JsonIgnore] public string Reward => $"{rewardID}-{(rewardCount is "" or "0" ? "1" : rewardCount)}";

    internal static IEnumerable<WinStreaksList> ReadSteps(ConfigEntry streak) =>
        streak.RowsIfAny("streakData").Select(step => new WinStreaksList
    {
        rewardID = step.Required("Reward"),
        rewardCount = step.Required("Count"),
        reviveCost = step.Required("ReviveCost"),
    });
}
