namespace Rimvale.Rules;

/// <summary>Which simulated opponent answers a win streak.</summary>
public sealed record MatchMakingCriteriaModel
{
    public int win_streak { get; set; }
    public string? bot_profile { get; set; }

    /// <summary>The opponent for a streak. Beyond both ends, the last one stays.</summary>
    public static string? FindBot(List<MatchMakingCriteriaModel> rungs, long streak) =>
        rungs.MinBy(rung => Math.Abs(rung.win_streak - streak))?.bot_profile;

    internal static MatchMakingCriteriaModel Read(ConfigEntry row) => new()
    {
        win_streak = row.Lenient("win_streak", 0),
        bot_profile = row.Defaulted("bot_override", row.Defaulted("bot_fallback", "")) is { Length: > 0 } profile ? profile : null,
    };
}

/// <summary>The match-making rules of a room.</summary>
public sealed record RoomMatchMakingData
{
    public string code { get; set; } = "";
    public List<MatchMakingRules> data { get; set; } = [];

    internal static RoomMatchMakingData Read(ConfigEntry entity) => new()
    {
        code = entity.Required("code"),
        data = [.. entity.LooseRows("matchMakingConditions").Select(row => row.IsObject ? MatchMakingRules.Read(row) : new())],
    };
}

public sealed record MatchMakingRules
{
    public string? playerRange { get; set; }
    public int mincrowns { get; set; }
    public int crownRange { get; set; }
    public int minScore { get; set; }
    public int avgScoreRange { get; set; }
    public int timeToBot { get; set; }

    internal static MatchMakingRules Read(ConfigEntry row) => new()
    {
        playerRange = row.Required("PlayerRange"),
        crownRange = row.Lenient("CrownRange", 0),
        avgScoreRange = row.Lenient("AvgScoreRange", 0),
        timeToBot = row.Lenient("TimeToBot", 0),
    };
}
