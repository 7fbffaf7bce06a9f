using System.Text.RegularExpressions;

namespace Rimvale.Engine;

/// <summary>
/// How much there is to draw in a drawing, counted in the letters that it would have if everything stood in it as often as it is shown. A few
/// lines that use each other may otherwise draw for ever.
/// </summary>
sealed partial class DrawingEffort(string drawing)
{
    /// <summary>Some seconds of a worker thread's time, and several times as much as any picture takes that ships with the game.</summary>
    const long Most = 1_000_000;

    /// <summary>Of parts in parts, whether they stand there or are used there.</summary>
    const int Deepest = 64;

    /// <summary>What an element takes, however little stands in it.</summary>
    const int Least = 16;

    /// <summary>A line may have half a million dashes, which take as long as this.</summary>
    const int Dashes = 50_000;

    readonly Dictionary<string, Part> _named = [];
    readonly List<Part> _open = [];
    long _written;

    sealed class Part
    {
        public List<Part> Held { get; } = [];

        public List<string> Used { get; } = [];

        public long Own { get; set; }

        /// <summary>With all that it shows, and how deep that goes, once it is known.</summary>
        public (long Effort, int Depth)? Whole { get; set; }
    }

    /// <summary>An element begins, so deep in the file.</summary>
    public void Begin(int depth)
    {
        var part = new Part();
        _open.RemoveRange(depth, _open.Count - depth);
        if (_open is [.., var parent]) parent.Held.Add(part);
        _open.Add(part);
        Add(Least);
    }

    /// <summary>An attribute of the element that began last.</summary>
    public void Add(string name, string value)
    {
        var part = _open[^1];
        Add(value.Length);
        if (name == "id" && !_named.TryAdd(value, part)) throw new InvalidDataException($"\"{drawing}\" has two parts called \"{value}\".");
        if (name == "href") part.Used.Add(value[1..]);
        if (name == "stroke-dasharray" || name == "style" && value.Contains("dash", StringComparison.OrdinalIgnoreCase)) Add(Dashes);
        foreach (Match link in Link().Matches(value)) part.Used.Add(link.Groups[1].Value.Trim());
    }

    /// <summary>So many more letters stand in the element that began last, or after it.</summary>
    public void Add(int letters)
    {
        if (_open is [.., var part]) part.Own += letters;
        // What is too long already isn't kept until its end.
        if ((_written += letters) > Most) throw TooLong();
    }

    /// <exception cref="InvalidDataException">Nobody could wait for it.</exception>
    public void Check()
    {
        if (Measure(_open[0], 0).Effort > Most) throw TooLong();
    }

    (long Effort, int Depth) Measure(Part part, int depth)
    {
        // What uses itself has no end either.
        if (depth + (part.Whole?.Depth ?? 0) > Deepest)
            throw new InvalidDataException($"\"{drawing}\" has too many parts within each other.");
        if (part.Whole is { } known) return known;
        var (effort, levels) = (part.Own, 0);
        foreach (var inner in part.Held.Concat(part.Used.Select(Find)))
        {
            var (its, below) = Measure(inner, depth + 1);
            (effort, levels) = (Math.Min(effort + its, Most + 1), Math.Max(levels, below + 1));
        }
        part.Whole = (effort, levels);
        return (effort, levels);
    }

    Part Find(string id) =>
        _named.GetValueOrDefault(id) ?? throw new InvalidDataException($"\"{drawing}\" uses \"{id}\", which isn't there.");

    InvalidDataException TooLong() => new($"\"{drawing}\" takes too long to draw.");

    [GeneratedRegex(@"url\(\s*['""]?\s*#([^'"")]*)", RegexOptions.IgnoreCase)]
    private static partial Regex Link();
}
