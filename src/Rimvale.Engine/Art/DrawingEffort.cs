using System.Text.RegularExpressions;

namespace Rimvale.Engine;

/// <summary>
/// The estimated effort of drawing an SVG file: the number of characters that the file would have if it repeated an element wherever it
/// reuses one. Without a limit, a few lines that reuse each other could take forever to draw.
/// </summary>
sealed partial class DrawingEffort(string drawing)
{
    /// <summary>
    /// The maximum effort. A drawing with this effort takes a worker thread some seconds. The pictures that ship with the game need several
    /// times less.
    /// </summary>
    const long Max = 1_000_000;

    /// <summary>The maximum nesting depth. An element counts as nested in the elements that contain or reuse it.</summary>
    const int Deepest = 64;

    /// <summary>The minimum effort of drawing an element. The lengths of its attributes and text are added to it.</summary>
    const int Min = 16;

    /// <summary>The effort of a dashed line, which can have half a million dashes.</summary>
    const int Dashes = 50_000;

    readonly Dictionary<string, Part> _named = [];
    readonly List<Part> _open = [];
    long _written;

    sealed class Part
    {
        public List<Part> Held { get; } = [];

        public List<string> Used { get; } = [];

        public long Own { get; set; }

        /// <summary>
        /// The effort of the element with everything that it contains or reuses, and how deeply that is nested. Null until it has been
        /// measured.
        /// </summary>
        public (long Effort, int Depth)? Whole { get; set; }
    }

    /// <summary>Begins an element at this depth in the file.</summary>
    public void Begin(int depth)
    {
        var part = new Part();
        _open.RemoveRange(depth, _open.Count - depth);
        if (_open is [.., var parent]) parent.Held.Add(part);
        _open.Add(part);
        Add(Min);
    }

    /// <summary>Adds an attribute to the element that began last.</summary>
    public void Add(string name, string value)
    {
        var part = _open[^1];
        Add(value.Length);
        if (name == "id" && !_named.TryAdd(value, part)) throw new InvalidDataException($"\"{drawing}\" has two parts called \"{value}\".");
        if (name == "href") part.Used.Add(value[1..]);
        if (name == "stroke-dasharray" || name == "style" && value.Contains("dash", StringComparison.OrdinalIgnoreCase)) Add(Dashes);
        foreach (Match link in Link().Matches(value)) part.Used.Add(link.Groups[1].Value.Trim());
    }

    /// <summary>
    /// Adds to the estimated effort of drawing the element that began last, even if it has already ended. The effort is measured in
    /// characters of the file.
    /// </summary>
    public void Add(int letters)
    {
        if (_open is [.., var part]) part.Own += letters;
        // Stop reading as soon as the effort is too high even without the reused elements. Check adds those later.
        if ((_written += letters) > Max) throw TooLong();
    }

    /// <exception cref="InvalidDataException">
    /// The drawing would take too long, is nested too deeply, or reuses parts that don't exist.
    /// </exception>
    public void Check()
    {
        if (Measure(_open[0], 0).Effort > Max) throw TooLong();
    }

    (long Effort, int Depth) Measure(Part part, int depth)
    {
        // This also rejects elements that reuse themselves.
        if (depth + (part.Whole?.Depth ?? 0) > Deepest)
            throw new InvalidDataException($"\"{drawing}\" is nested too deeply.");
        if (part.Whole is { } known) return known;
        var (effort, levels) = (part.Own, 0);
        foreach (var inner in part.Held.Concat(part.Used.Select(Find)))
        {
            var (its, below) = Measure(inner, depth + 1);
            (effort, levels) = (Math.Min(effort + its, Max + 1), Math.Max(levels, below + 1));
        }
        part.Whole = (effort, levels);
        return (effort, levels);
    }

    Part Find(string id) =>
        _named.GetValueOrDefault(id) ?? throw new InvalidDataException($"\"{drawing}\" refers to \"{id}\", which doesn't exist.");

    InvalidDataException TooLong() => new($"\"{drawing}\" takes too long to draw.");

    [GeneratedRegex(@"url\(\s*['""]?\s*#([^'"")]*)", RegexOptions.IgnoreCase)]
    private static partial Regex Link();
}
