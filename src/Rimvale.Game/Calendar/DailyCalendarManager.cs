namespace Rimvale.Game;

/// <summary>The rewards of the calendar, month by month.</summary>
public sealed class DailyCalendarManager(List<DailyCalendarInfo> months)
{
    public List<DailyCalendarInfo> Months { get; } = months;
}
