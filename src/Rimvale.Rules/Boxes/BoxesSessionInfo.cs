using System.Globalization;

namespace Rimvale.Rules;

/// <summary>How far a slot's box is.</summary>
public enum BOX_STATUS { EMPTY, LOCKED, TIMER_RUNNING, OPEN }

/// <summary>One box, with what is in it.</summary>
public sealed record BoxesSessionInfo
{
    /// <summary>The slots of the boxes that are won in matches.</summary>
    public const int Slots = 4;

    /// <summary>The number of a box that found no free slot. It is opened at once or not at all.</summary>
    public const string NoSlot = "7";

    /// <summary>Boxes that take no longer are open from the start.</summary>
    const long ShortestDuration = 6;

    /// <summary>The court that gave the box.</summary>
    public string entity_id { get; set; } = "";

    /// <summary>When its countdown began, in seconds of the server's time; empty while the box is locked.</summary>
    public string start_time { get; set; } = "";

    public string slot_number { get; set; } = "";
    public int coins { get; set; }
    public int gems { get; set; }

    /// <summary>The cards, each a code and a count joined by "-", joined by ",".</summary>
    public string cards { get; set; } = "";

    public string balls { get; set; } = "";
    public string box_type { get; set; } = "";

    /// <summary>The length of the countdown in seconds.</summary>
    public string unlock_duration { get; set; } = "";

    /// <summary>Server and game may be that many seconds apart.</summary>
    const int Tolerance = 60;

    /// <summary>Whether it is known what is in it. The server tells that a little after the match.</summary>
    public bool HasContents() => this is not { coins: 0, gems: 0, cards: "", balls: "" };

    /// <summary>The seconds until the box opens by itself, once its countdown has begun.</summary>
    /// <param name="now">Seconds of the server's time.</param>
    public long GetSecondsLeft(long now) => Numbers.Read(unlock_duration) switch
    {
        < ShortestDuration => 0,
        var duration when start_time is "" => duration,
        // A clock that was set back must not make it longer.
        var duration => Math.Clamp(duration - (now - Numbers.Read(start_time)), 0, duration),
    };

    /// <summary>A start that lies in the future is now: the clock was ahead when the countdown began. It would last until the clock is there again.</summary>
    public void CorrectStart(long now)
    {
        if (Numbers.Read(start_time) > now + Tolerance) start_time = now.ToString(CultureInfo.InvariantCulture);
    }

    public BOX_STATUS GetStatus(long now) =>
        GetSecondsLeft(now) == 0 ? BOX_STATUS.OPEN : start_time is "" ? BOX_STATUS.LOCKED : BOX_STATUS.TIMER_RUNNING;

    /// <summary>Takes some seconds off the countdown, if it has begun.</summary>
    public void Hurry(long seconds)
    {
        if (start_time is not "") start_time = (Numbers.Read(start_time) - seconds).ToString(CultureInfo.InvariantCulture);
    }
}
