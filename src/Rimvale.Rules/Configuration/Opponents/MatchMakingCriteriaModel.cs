namespace Rimvale.Rules;

/// <summary>A rule for which bot a player meets, by their win streak or, for new players, by the number of matches.</summary>
public sealed record MatchMakingCriteriaModel
{
    public int win_streak { get; set; }

    /// <summary>
    /// The number of matches after which a new player meets this bot, whatever their streak. If it is 0, only the streak counts.
    /// </summary>
    public int matches { get; set; }
    public string? bot_profile { get; set; }

    /// <summary>
    /// Returns the bot profile for a player. If no rule is for exactly the player's streak, the rule with the nearest streak is used.
    /// </summary>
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
