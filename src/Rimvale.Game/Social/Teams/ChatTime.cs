namespace Rimvale.Game;

/// <summary>How a chat tells when something was written: at what time of today, or how long ago.</summary>
static class ChatTime
{
    static readonly (int Days, string One, string Many)[] Units =
        [(365, "chat_year_ago", "chat_years_ago"), (7, "chat_week_ago", "chat_weeks_ago"), (1, "chat_day_ago", "chat_days_ago")];

    /// <param name="sent">In seconds since 1970, like the time that it is now.</param>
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
