using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>
/// How far the player is in the month's calendar. A day takes as long as any other, from whenever it began. One that the player never saw waits for them,
/// so that they miss no more than one, however long they are away.
/// </summary>
[SessionPart("getCalendarInfo")]
public sealed record CalendarInfo
{
    /// <summary>So many days of a month bring something.</summary>
    public const int Days = 15;

    const long Day = 86_400;

    /// <summary>What lies so far ahead was made when the clock was a little ahead.</summary>
    const long Tolerance = 60;
    static readonly TimeSpan MostAhead = TimeSpan.FromDays(2);

    public int year { get; set; }
    public int month { get; set; }

    /// <summary>Counted from 1. After the last one that brings something, nothing happens until the next month.</summary>
    public int day { get; set; }

    /// <summary>In seconds of the server's time.</summary>
    public long day_end { get; set; }

    public bool is_claimed { get; set; }
    public bool is_seen { get; set; }

    /// <summary>Whether today's reward is still there.</summary>
    [JsonIgnore] public bool CanClaim => day is > 0 and <= Days && !is_claimed;

    /// <summary>When another day or month begins.</summary>
    [JsonIgnore]
    public long due
    {
        get
        {
            // A player of an older server has none yet. It comes within a second.
            if (year is 0) return 0;
            return is_seen && day <= Days ? Math.Min(day_end, next_month) : next_month;
        }
    }

    /// <summary>When the next month begins.</summary>
    [JsonIgnore] public long next_month => new DateTimeOffset(year, month, 1, 0, 0, 0, TimeSpan.Zero).AddMonths(1).ToUnixTimeSeconds();

    /// <summary>The player is there. If they weren't for long, the day begins only now.</summary>
    public void See(long now)
    {
        is_seen = true;
        if (day_end <= now) day_end = now + Day;
    }

    /// <summary>Lets the day end if it is time.</summary>
    /// <returns>The day whose reward nobody claimed, if there is one.</returns>
    public (int Month, int Day)? ApplyDue(DateTimeOffset now)
    {
        var (time, today) = (now.ToUnixTimeSeconds(), now.UtcDateTime);
        day_end = Math.Min(day_end, time + Day + Tolerance);
        var begin = year is 0 ? default : new DateTime(year, month, 1);
        // Who was in the next month already, for the clock was ahead, stays there.
        var isOtherMonth = (year, month) != (today.Year, today.Month) && (begin < today || begin - today > MostAhead);
        if (!isOtherMonth && (!is_seen || day > Days || time < day_end)) return null;

        (int, int)? left = is_seen && CanClaim ? (month, day) : null;
        (is_seen, is_claimed) = (false, false);
        if (isOtherMonth) (year, month, day, day_end) = (today.Year, today.Month, 1, time + Day);
        else (day, day_end) = (day + 1, day_end + Day);
        return left;
    }
}
