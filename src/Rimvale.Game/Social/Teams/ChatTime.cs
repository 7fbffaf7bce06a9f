namespace Rimvale.Game;

/// <summary>The text for the time of a chat line: the time of day or, after a day, how long ago it was.</summary>
static class ChatTime
{
    static readonly (int Days, string One, string Many)[] Units =
        [(365, "chat_year_ago", "chat_years_ago"), (7, "chat_week_ago", "chat_weeks_ago"), (1, "chat_day_ago", "chat_days_ago")];

    /// <param name="sent">In Unix seconds, like <paramref name="now"/>.</param>
    public static Wording Write(long sent, long now)
    {
        var (then, here) = (DateTimeOffset.FromUnixTimeSeconds(sent).ToLocalTime(), DateTimeOffset.FromUnixTimeSeconds(now).ToLocalTime());
        var days = (int)(here - then).TotalDays;
        foreach (var (length, one, many) in Units)
            if (days >= length)
                return new(days < 2 * length ? one : many, Parameter: days / length);
        return Wording.Plain(then.ToString("HH:mm", System.Globalization.CultureInfo.InvariantCulture));
    }
}
