/*
 * Holds the ladder of weekly leagues and answers questions about one league in it. Read builds the
 * ladder from the rows of "leaguesData" and keeps their order, which is what makes the first
 * league the lowest and the last the highest. Numbers stay text here: GetZones hands them to
 * LeagueZones, which parses them, and GetBoxBonus parses the bonus itself.
 */
using System.Globalization;

namespace Rimvale.Rules;

public sealed record LeagueCategoryModel
{
    /// <summary>The leagues, from the lowest to the highest.</summary>
    public List<LeaguesInfo> leaguesInfo { get; set; } = [];

    /// <summary>
    /// Matches the whole id, case included, and gives null for an unknown league, which GetBoxBonus
    /// then turns into a bonus of 0.
    /// </summary>
    public LeaguesInfo? Find(string leagueId) => leaguesInfo.Find(league => league.League_Id == leagueId);

    /// <summary>
    /// Records compare by value, but Rank_Prize by reference, so pass a league taken from this
    /// list: one read separately would count as neither lowest nor highest. An empty list throws.
    /// </summary>
    public LeagueZones GetZones(LeaguesInfo league) => LeagueZones.Of(league, league == leaguesInfo[0], league == leaguesInfo[^1]);

    /// <summary>Returns the extra cards and balls in the boxes of a league's players, in percent.</summary>
    public int GetBoxBonus(string leagueId) =>
        int.TryParse(Find(leagueId)?.Bonus_CardsBalls, CultureInfo.InvariantCulture, out var bonus) ? bonus : 0;

    internal static LeagueCategoryModel Read(ConfigEntry table) => new()
    {
        leaguesInfo = [.. table.Rows("leaguesData").Select(LeaguesInfo.Read)],
    };
}

/// <summary>A weekly league. Its values are kept as text. The code that uses a value converts it.</summary>
public sealed record LeaguesInfo
{
    public string League_Id { get; set; } = "";
    public string League_Name { get; set; } = "";
    public string Total_Players { get; set; } = "";
    public string Bot_Players { get; set; } = "";
    public string Promotion_Zone { get; set; } = "";
    /// <summary>
    /// A percentage of Total_Players. With 30 players and 25, Share(30, 75) gives 23, so ranks 24
    /// to 30 move down.
    /// </summary>
    public string Demotion_Zone { get; set; } = "";
    public string Rank1_Score { get; set; } = "";
    public string Rank2_Score { get; set; } = "";
    public string Rank3_Score { get; set; } = "";
    public string Bot_Score_Min { get; set; } = "";
    public string Bot_Score_Max { get; set; } = "";
    public string Bonus_CardsBalls { get; set; } = "";

    public bool HasBonus => Bonus_CardsBalls is not ("" or "0");

    /// <summary>The prizes of the ranks 1 to 10, in order.</summary>
    public List<string> Rank_Prize { get; set; } = [];

    internal static LeaguesInfo Read(ConfigEntry row) => new()
    {
        League_Id = row.Required("League_Id"),
        League_Name = row.Required("League_Name"),
        Total_Players = row.Required("Total_Players"),
        Bot_Players = row.Required("Bot_Players"),
        Promotion_Zone = row.Required("Promotion_Zone"),
        Demotion_Zone = row.Required("Demotion_Zone"),
        Rank1_Score = row.Required("Rank1_Score"),
        Rank2_Score = row.Required("Rank2_Score"),
        Rank3_Score = row.Required("Rank3_Score"),
        Bot_Score_Min = row.Required("Bot_Score_Min"),
        Bot_Score_Max = row.Required("Bot_Score_Max"),
        Bonus_CardsBalls = row.Required("Bonus_CardsBalls"),
        Rank_Prize = [.. Enumerable.Range(1, 10).Select(rank => row.Required($"Rank{rank}_Prize"))],
    };
}
