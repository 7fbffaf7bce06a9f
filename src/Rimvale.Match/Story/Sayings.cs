namespace Rimvale.Match;

/// <summary>Says the same in other words each time.</summary>
public sealed class Sayings(string[] texts, Random random)
{
    int _last = -1;

    public string Next()
    {
        // The last one is left out, so those behind it move up.
        var next = random.Next(_last < 0 ? texts.Length : Math.Max(1, texts.Length - 1));
        _last = _last >= 0 && next >= _last && texts.Length > 1 ? next + 1 : next;
        return texts[_last];
    }
}
