namespace Rimvale.Match;

/// <summary>
/// A set of texts for the same occasion, from which one is picked at random. No text is used twice in a row, unless it is the only one.
/// </summary>
public sealed class Sayings(string[] texts, Random random)
{
    int _last = -1;

    public string Next()
    {
        // Never pick the last text again: pick an index among the other texts, and skip the last text's index.
        var next = random.Next(_last < 0 ? texts.Length : Math.Max(1, texts.Length - 1));
        _last = _last >= 0 && next >= _last && texts.Length > 1 ? next + 1 : next;
        return texts[_last];
    }
}
