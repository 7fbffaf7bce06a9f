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
            ?? rungs.FindAll(static rung => rung.matches == 0)
                .MinBy(rung => Math.Abs(rung.win_streak - player.actual_streak)))?.bot_profile;
    }

    internal static MatchMakingCriteriaModel Read(ConfigEntry row) => new()
    {
        win_streak = row.Lenient("win_streak", 0),
        matches = row.Optional("matches", 0),
        bot_profile = row.Defaulted("bot_override", row.Defaulted("bot_fallback", "")) is { Length: > 0 } profile ? profile : null,
    };
}
