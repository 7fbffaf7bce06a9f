using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>The data of a team that all players can see. Most numbers are sent as text.</summary>
/// <param name="imageId">The number of the team's badge, from "01".</param>
/// <param name="user_cnt">The number of members.</param>
/// <param name="trophiesCnt">The trophies of all members together.</param>
/// <param name="joiningPoints">The trophies that a player needs to join.</param>
/// <param name="rank">The team's position in the requested list, from 1. Without a list, its rank among all teams.</param>
[JsonNumberHandling(JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.WriteAsString)]
public sealed record ExistingClans(
    string clanId, string name, string imageId, string description = "", int type = 0, int user_cnt = 0,
    int capacity = TeamRules.Capacity, long trophiesCnt = 0,
    long joiningPoints = 0, [property: JsonNumberHandling(JsonNumberHandling.AllowReadingFromString)] int rank = 0)
{
    [JsonIgnore]
    public TeamType TeamType => (TeamType)type;
}

/// <summary>A team with its members, the best first.</summary>
/// <param name="isAsking">
/// Whether the player has asked to join and waits for an answer. Older servers don't send this, then it is null.
/// </param>
public sealed record ClanUserInfoModel(
    ExistingClans clanInfo, IReadOnlyList<clanUsersDataInfo>? users = null, [Since("1.1")] bool? isAsking = null) : RestAnswer
{
    /// <summary>Empty if only the team was requested, without its members.</summary>
    public IReadOnlyList<clanUsersDataInfo> users { get; init; } = users ?? [];
}

/// <summary>A member of a team. Most numbers are sent as text.</summary>
/// <param name="un">The member's user id.</param>
/// <param name="rank">The member's rank in the team, from 1.</param>
[JsonNumberHandling(JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.WriteAsString)]
public sealed record clanUsersDataInfo(
    string un, string profileName, int role = 0, int rank = 0, long trophies = 0, long win_cnt = 0, long loss_cnt = 0,
    long goldCoins = 0, int winStreak = 0,
    [property: JsonNumberHandling(JsonNumberHandling.AllowReadingFromString)] int colour = 0, string deviceName = "")
{
    [JsonIgnore]
    public TeamRole Role => (TeamRole)role;
}
