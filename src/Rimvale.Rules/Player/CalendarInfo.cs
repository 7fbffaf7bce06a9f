using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>
/// The player's progress in the month's calendar. A day ends after 24 hours, but not before the player has seen it. So at most one day
/// passes while the player is away, unless a new month begins.
/// </summary>
[SessionPart("getCalendarInfo")]
public sealed record CalendarInfo
{
    /// <summary>The number of days in a month that have a reward.</summary>
    public const int Days = 15;

    const long Day = 86_400;

    /// <summary>
    /// A day's end may be this many seconds more than 24 hours ahead, because it may have been set while the clock was slightly fast.
    /// </summary>
    const long Tolerance = 60;

    /// <summary>If the player's month begins further ahead than this, the clock was wrong, and the present month replaces it.</summary>
    static readonly TimeSpan MaxAhead = TimeSpan.FromDays(2);

    public int year { get; set; }
    public int month { get; set; }

    /// <summary>The present day, counted from 1. Once it is past <see cref="Days"/>, it stays until the next month.</summary>
    public int day { get; set; }

    /// <summary>When the day ends if the player has seen it, in seconds of the server's time.</summary>
    public long day_end { get; set; }

    public bool is_claimed { get; set; }
    public bool is_seen { get; set; }

    /// <summary>Whether the day has a reward that hasn't been claimed yet.</summary>
    [JsonIgnore] public bool CanClaim => day is > 0 and <= Days && !is_claimed;

    /// <summary>The next time at which a day or month can begin, in seconds of the server's time.</summary>
    [JsonIgnore]
    public long due
    {
        get
        {
            // Players saved by an older server have no calendar yet. Their first month is due at once.
            if (year is 0) return 0;
            return is_seen && day <= Days ? Math.Min(day_end, next_month) : next_month;
        }
    }

    [JsonIgnore] public long next_month => new DateTimeOffset(year, month, 1, 0, 0, 0, TimeSpan.Zero).AddMonths(1).ToUnixTimeSeconds();

    /// <summary>Marks the day as seen. If its end has already passed, it lasts another 24 hours from now.</summary>
    public void MarkSeen(long now)
    {
        is_seen = true;
        if (day_end <= now) day_end = now + Day;
    }

    /// <summary>Begins the next day or month if it is due.</summary>
    /// <returns>The day that ended with its reward unclaimed, or null. A day that the player never saw doesn't count.</returns>
    public (int Month, int Day)? ApplyDue(DateTimeOffset now)
    {
        var (time, today) = (now.ToUnixTimeSeconds(), now.UtcDateTime);
        day_end = Math.Min(day_end, time + Day + Tolerance);
        var begin = year is 0 ? default : new DateTime(year, month, 1);
        // If the clock was ahead, the next month may already have begun for the player. Then keep that month.
        var isOtherMonth = (year, month) != (today.Year, today.Month) && (begin < today || begin - today > MaxAhead);
        if (!isOtherMonth && (!is_seen || day > Days || time < day_end)) return null;

        (int, int)? left = is_seen && CanClaim ? (month, day) : null;
        (is_seen, is_claimed) = (false, false);
        if (isOtherMonth) (year, month, day, day_end) = (today.Year, today.Month, 1, time + Day);
        else (day, day_end) = (day + 1, day_end + Day);
        return left;
    }
}
