using System.Globalization;

namespace Rimvale.Rules;

/// <summary>The state of a box, or of its slot.</summary>
public enum BOX_STATUS { EMPTY, LOCKED, TIMER_RUNNING, OPEN }

/// <summary>A reward box and its contents.</summary>
public sealed record BoxesSessionInfo
{
    /// <summary>The number of slots for boxes that are won in matches.</summary>
    public const int Slots = 4;

    /// <summary>The slot number of a box that found no free slot. The player opens it at once or leaves it behind.</summary>
    public const string NoSlot = "7";

    /// <summary>The minimum countdown in seconds. With a shorter one, the box is open from the start.</summary>
    const long ShortestDuration = 6;

    /// <summary>The court that the box comes from. A free box gets it when it is full, and has an empty text until then.</summary>
    public string entity_id { get; set; } = "";

    /// <summary>When the countdown began, in seconds of the server's time. Empty while the box is locked.</summary>
    public string start_time { get; set; } = "";

    public string slot_number { get; set; } = "";
    public int coins { get; set; }
    public int gems { get; set; }

    /// <summary>The cards as codes with counts, such as "o5-2,o7-1".</summary>
    public string cards { get; set; } = "";

    public string balls { get; set; } = "";
    public string box_type { get; set; } = "";

    /// <summary>The length of the countdown in seconds.</summary>
    public string unlock_duration { get; set; } = "";

    /// <summary>The tolerated difference between the server's clock and the game's, in seconds.</summary>
    const int Tolerance = 60;

    /// <summary>Whether the contents are known. For a box that was won in a match, the server sends them shortly after it.</summary>
    public bool HasContents() => this is not { coins: 0, gems: 0, cards: "", balls: "" };

    /// <summary>Returns the seconds that are left of the countdown. While the box is locked, that is the whole countdown.</summary>
    /// <param name="now">Seconds of the server's time.</param>
    public long GetSecondsLeft(long now) => Numbers.Read(unlock_duration) switch
    {
        < ShortestDuration => 0,
        var duration when start_time is "" => duration,
        // If the clock was set back, the remaining time must not exceed the whole countdown.
        var duration => Math.Clamp(duration - (now - Numbers.Read(start_time)), 0, duration),
    };

    /// <summary>
    /// If the start time is more than a minute in the future, sets it to now. Such a time was saved while the clock was ahead, and would
    /// make the countdown too long.
    /// </summary>
    public void CorrectStart(long now)
    {
        if (Numbers.Read(start_time) > now + Tolerance) start_time = now.ToString(CultureInfo.InvariantCulture);
    }

    public BOX_STATUS GetStatus(long now) =>
        GetSecondsLeft(now) == 0 ? BOX_STATUS.OPEN : start_time is "" ? BOX_STATUS.LOCKED : BOX_STATUS.TIMER_RUNNING;

    /// <summary>Shortens the countdown by some seconds, if it has begun.</summary>
    public void ShortenCountdown(long seconds)
    {
        if (start_time is not "") start_time = (Numbers.Read(start_time) - seconds).ToString(CultureInfo.InvariantCulture);
    }
}
