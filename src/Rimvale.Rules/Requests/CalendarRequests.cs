namespace Rimvale.Rules;

/// <summary>Tells that the player is there on a day of the calendar, which then may pass.</summary>
[Update("seeCalendarDay")]
public sealed record SeeDayRequest(int day) : UpdateRequest;

/// <summary>Claims the reward of a day.</summary>
/// <param name="month">The month's number in the configuration.</param>
/// <param name="multipleCount">2 when a video doubles it, else 1.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.DAILY_CALENDAR_REWARDS, "onCliamDailyCalendarReward")]
public sealed record ClaimDayRequest(int month, int day, int multipleCount) : UpdateRequest<Granted>;
