namespace Rimvale.Rules;

/// <summary>Which simulated opponent answers a win streak, or meets newcomers.</summary>
public sealed record MatchMakingCriteriaModel
{
    public int win_streak { get; set; }

    /// <summary>How many matches a newcomer has behind them who meets this one whatever their streak. 0 stands for everybody else.</summary>
    public int matches { get; set; }
    public string? bot_profile { get; set; }

    /// <summary>The opponent for a player. Beyond both ends of the streaks, the last one stays.</summary>
    public static string? FindBot(List<MatchMakingCriteriaModel> rungs, Stats player)
    {
        var played = player.matches_won + player.matches_lost;
        return (rungs.Find(rung => rung.matches > 0 && rung.matches == played)
            ?? rungs.FindAll(static rung => rung.matches == 0).MinBy(rung => Math.Abs(rung.win_streak - player.actual_streak)))?.bot_profile;
    }

    internal static MatchMakingCriteriaModel Read(ConfigEntry row) => new()
    {
        win_streak = row.Lenient("win_streak", 0),
        matches = row.Optional("matches", 0),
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
