namespace Rimvale.Match;

/// <summary>What a match says, by key. A language's own texts come first; these are the English ones.</summary>
public static class MatchWords
{
    static readonly Dictionary<string, string> English = new()
    {
        ["match_clean"] = "Clean!",
        ["match_airball_1"] = "Airball!",
        ["match_airball_2"] = "Fresh air!",
        ["match_airball_3"] = "Only wind!",
        ["match_airball_4"] = "Hello, birds!",
        ["match_rim_1"] = "So close!",
        ["match_rim_2"] = "In and out!",
        ["match_rim_3"] = "Almost!",
        ["match_rim_4"] = "Shy rim!",
        ["match_glass_1"] = "Off the glass!",
        ["match_glass_2"] = "Just the board!",
        ["match_glass_3"] = "Knock, knock!",
        ["match_streak"] = "{0} in a row!",
        ["match_streak_over"] = "{0} in a row. Nice run!",
        ["match_tie"] = "Tie-breaker!",
        ["match_won"] = "You win!",
        ["match_lost"] = "You lose",
        ["match_again"] = "Tap to play again",
    };

    public static string Get(Host host, string key) => Find(host, key) ?? key;

    /// <summary>A text with something in the place of its "{0}".</summary>
    public static string Get(Host host, string key, string value) => Get(host, key).Replace("{0}", value, StringComparison.Ordinal);

    /// <summary>All ways to say the same: the texts of the key with "_1", "_2" and so on.</summary>
    public static string[] GetAll(Host host, string key) =>
        [.. Enumerable.Range(1, int.MaxValue).Select(number => Find(host, $"{key}_{number}")).TakeWhile(static text => text is not null)!];

    static string? Find(Host host, string key) =>
        LocalizationManager.Of(host).Texts.GetValueOrDefault(key) ?? English.GetValueOrDefault(key);
}

/// <summary>Says the same in other words each time.</summary>
public sealed class Sayings(string[] texts, Random dice)
{
    int _last = -1;

    public string Next()
    {
        // The last one is left out, so those behind it move up.
        var next = dice.Next(_last < 0 ? texts.Length : Math.Max(1, texts.Length - 1));
        _last = _last >= 0 && next >= _last && texts.Length > 1 ? next + 1 : next;
        return texts[_last];
    }
}
