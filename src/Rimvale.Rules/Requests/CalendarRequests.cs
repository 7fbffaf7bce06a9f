namespace Rimvale.Rules;

/// <summary>
/// A request that reports that the player has seen a day of the calendar. Before that, the day only ends if a new month begins.
/// </summary>
[Update("seeCalendarDay")]
public sealed record SeeDayRequest(int day) : UpdateRequest;

/// <summary>A request for the reward of a calendar day.</summary>
/// <param name="month">The month's number in the configuration.</param>
/// <param name="multipleCount">2 if a watched video doubles the reward, otherwise 1.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.DAILY_CALENDAR_REWARDS, "onCliamDailyCalendarReward")]
public sealed record ClaimDayRequest(int month, int day, int multipleCount) : UpdateRequest<Granted>;
