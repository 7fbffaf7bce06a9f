using System.Globalization;

namespace Rimvale.Match;

/// <summary>The player's scores in the last matches on this machine, for matches that run without the rest of the game.</summary>
public sealed class RecentScores(Settings settings)
{
    const string Name = "recentScores";
    const int MaxMatches = 5;

    /// <summary>The average points per match second, or 0 before the first match.</summary>
    public float AverageRate => Rates.DefaultIfEmpty().Average();

    IEnumerable<float> Rates =>
        settings.GetText(Name).Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(static text => float.TryParse(text, CultureInfo.InvariantCulture, out var rate) ? rate : 0)
            .Where(static rate => rate > 0);

    public void Add(int score, float matchSeconds)
    {
        if (matchSeconds <= 0) return;
        var rates = Rates.Append(score / matchSeconds).TakeLast(MaxMatches);
        settings.Set(Name, string.Join(' ', rates.Select(static rate => rate.ToString("0.###", CultureInfo.InvariantCulture))));
    }
}
