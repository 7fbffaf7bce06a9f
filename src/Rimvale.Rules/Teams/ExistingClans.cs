using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>A team as others see it. Numbers travel as texts.</summary>
/// <param name="imageId">Its badge, from "01".</param>
/// <param name="user_cnt">How many are in it.</param>
/// <param name="trophiesCnt">Those of all its members.</param>
/// <param name="joiningPoints">The trophies that one needs to join.</param>
/// <param name="rank">Its place in a list of the best, from 1.</param>
[JsonNumberHandling(JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.WriteAsString)]
public sealed record ExistingClans(
    string clanId, string name, string imageId, string description = "", int type = 0, int user_cnt = 0,
    int capacity = TeamRules.Capacity, long trophiesCnt = 0,
    long joiningPoints = 0, [property: JsonNumberHandling(JsonNumberHandling.AllowReadingFromString)] int rank = 0)
{
    [JsonIgnore]
    public TeamType TeamType => (TeamType)type;
}

/// <summary>A team with those who are in it, the best first.</summary>
/// <param name="isAsking">Whether the player has asked to join and waits for the answer. Null from older servers, which don't say.</param>
public sealed record ClanUserInfoModel(
    ExistingClans clanInfo, IReadOnlyList<clanUsersDataInfo>? users = null, [Since("1.1")] bool? isAsking = null) : RestAnswer
{
    /// <summary>There are none when only the team was asked for.</summary>
    public IReadOnlyList<clanUsersDataInfo> users { get; init; } = users ?? [];
}

/// <summary>Somebody in a team. Numbers travel as texts.</summary>
/// <param name="un">The id by which they go.</param>
/// <param name="rank">Their place in the team, from 1.</param>
[JsonNumberHandling(JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.WriteAsString)]
public sealed record clanUsersDataInfo(
    string un, string profileName, int role = 0, int rank = 0, long trophies = 0, long win_cnt = 0, long loss_cnt = 0,
    long goldCoins = 0, int winStreak = 0,
    [property: JsonNumberHandling(JsonNumberHandling.AllowReadingFromString)] int colour = 0, string deviceName = "")
{
    [JsonIgnore]
    public TeamRole Role => (TeamRole)role;
}
