namespace Rimvale.Match;

/// <summary>
/// A set of texts for the same occasion, from which one is picked at random. No text is used twice in a row, unless it is the only one.
/// </summary>
public sealed class Sayings(string[] texts, Random random)
{
    int _last = -1;

    public string Next()
    {
        // Pick from all texts except the last one used. The texts after it move up by one.
        var next = random.Next(_last < 0 ? texts.Length : Math.Max(1, texts.Length - 1));
        _last = _last >= 0 && next >= _last && texts.Length > 1 ? next + 1 : next;
        return texts[_last];
    }
}
