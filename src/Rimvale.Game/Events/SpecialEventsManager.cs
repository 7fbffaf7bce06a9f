namespace Rimvale.Game;

/// <summary>The special events by their codes. Of two with one code, the later counts.</summary>
public sealed class SpecialEventsManager
{
    public SpecialEventsManager(List<RGStreak> events)
    {
        foreach (var streak in events)
            if (streak.code is { } code)
                Events[code] = streak;
    }

    public OrderedDictionary<string, RGStreak> Events { get; } = [];
}
