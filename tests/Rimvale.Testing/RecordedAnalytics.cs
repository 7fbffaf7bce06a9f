namespace Rimvale.Testing;

/// <summary>Analytics that record each event as a line of text, such as "PelloraCurrencySink type=Soft amount=3".</summary>
/// <param name="events">The list to which the lines are added.</param>
/// <param name="without">The names of fields to leave out.</param>
public sealed class RecordedAnalytics(List<string> events, params string[] without) : RVAnalytics
{
    public override void LogEvent(Event what, AnalyticsType type, params IEnumerable<(string Key, object? Value)> data) =>
        events.Add(string.Join(' ',
            data.Where(pair => !without.Contains(pair.Key)).Select(static pair => $"{pair.Key}={pair.Value}").Prepend($"{what}")));
}
