namespace Rimvale.Testing;

/// <summary>Notes what analytics hear, as "PelloraCurrencySink type=Soft amount=3".</summary>
/// <param name="events">Where it notes them.</param>
/// <param name="without">The fields that it leaves out.</param>
public sealed class HeardEvents(List<string> events, params string[] without) : RVAnalytics
{
    public override void LogEvent(Event what, AnalyticsType type, params IEnumerable<(string Key, object? Value)> data) =>
        events.Add(string.Join(' ',
            data.Where(pair => !without.Contains(pair.Key)).Select(static pair => $"{pair.Key}={pair.Value}").Prepend($"{what}")));
}
