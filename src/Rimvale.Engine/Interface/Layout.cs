namespace Rimvale.Engine;

/// <summary>
/// The base of components that place the children of an area. Layouts run at the end of a frame in which the object tree or an area's size
/// has changed, from the innermost to the outermost. Sizes are valid after <see cref="Wait.FrameEnd"/> or <see cref="Layouts.Arrange"/>.
/// </summary>
public abstract class Layout : Component, IUIParent
{
    public Area Area => Object.Get<Area>();

    internal int Level { get; private set; }

    internal void Apply()
    {
        try { Arrange(); }
        catch (Exception error) { Host.Report(error, this); }
    }

    protected abstract void Arrange();

    protected override void OnSwitchedOn()
    {
        FindLevel();
        Host.Layouts.Add(this);
    }

    protected override void OnParentChanged() => FindLevel();

    protected override void OnSwitchedOff() => Host.Layouts.Remove(this);

    void FindLevel()
    {
        Level = 0;
        for (var at = Object.Parent; at is not null; at = at.Parent) Level++;
    }
}

/// <summary>All active layouts.</summary>
public sealed class Layouts
{
    // The maximum number of passes. An outer layout can resize an inner one, which must then run again. If that doesn't end, two layouts
    // contradict each other.
    const int MaxRounds = 4;

    readonly Host _host;
    readonly List<Layout> _live = [];
    int _treeVersion;
    bool _isSpoilt;

    internal Layouts(Host host) => _host = host;

    /// <summary>Runs all layouts now instead of at the end of the frame, if the object tree or a size has changed.</summary>
    public void Arrange()
    {
        for (var round = 0; round < MaxRounds && (_isSpoilt || _treeVersion != _host.TreeVersion); round++)
        {
            _isSpoilt = false;
            _treeVersion = _host.TreeVersion;
            _live.Sort(static (a, b) => b.Level.CompareTo(a.Level));
            for (var i = 0; i < _live.Count; i++) _live[i].Apply();
        }
    }

    /// <summary>Makes all layouts run again, such as after a size has changed.</summary>
    internal void Invalidate() => _isSpoilt = true;

    internal void Add(Layout layout)
    {
        _live.Add(layout);
        Invalidate();
    }

    internal void Remove(Layout layout) => _live.Remove(layout);
}

/// <summary>Where something is placed in a larger space.</summary>
public enum Align { Start, Center, End }

/// <summary>Free space inside an area's edges.</summary>
public readonly record struct Margins(float Left, float Top, float Right, float Bottom)
{
    public Margins(float all) : this(all, all, all, all) { }

    public Vector2 Sum => new(Left + Right, Top + Bottom);
}

/// <summary>A layout that places areas side by side from the left, or below each other from the top.</summary>
public sealed class Stack : Layout
{
    public bool IsColumn { get; init; }

    public float Gap { get; set; }

    public Margins Padding { get; set; }

    /// <summary>The alignment of the areas along the stack, if there is space left.</summary>
    public Align Along { get; set; }

    /// <summary>The alignment of each area across the stack.</summary>
    public Align Across { get; set; } = Align.Center;

    /// <summary>Whether each area is made as wide as the column, or as high as the row, minus the padding.</summary>
    public bool Stretches { get; set; }

    /// <summary>Whether the stack's own area is made as long as its contents.</summary>
    public bool FitsContent { get; set; }

    protected override void Arrange()
    {
        var area = Area;
        var length = -Gap;
        foreach (var child in Object.Children)
            if (Placed(child) is { } it)
                length += Gap + LengthOf(it.Size);
        length = Math.Max(0, length);

        if (FitsContent)
        {
            if (IsColumn) area.Height = length + Padding.Sum.Y;
            else area.Width = length + Padding.Sum.X;
        }

        var room = area.Size - Padding.Sum;
        var at = Share(Along) * (LengthOf(room) - length);
        foreach (var child in Object.Children)
        {
            if (Placed(child) is not { } it) continue;
            if (Stretches) it.SetSize(IsColumn ? it.Size with { X = room.X } : it.Size with { Y = room.Y });
            var free = room - it.Size;
            var corner = IsColumn ? new Vector2(Share(Across) * free.X, at) : new Vector2(at, Share(Across) * free.Y);
            it.PutInto(area, new Vector2(Padding.Left, Padding.Top) + corner);
            at += LengthOf(it.Size) + Gap;
        }
    }

    internal static Area? Placed(SceneObject child) => child.IsOn && child.Find<Area>() is { IgnoresLayout: false } area ? area : null;

    internal static float Share(Align align) => (int)align / 2f;

    float LengthOf(Vector2 size) => IsColumn ? size.Y : size.X;
}

/// <summary>A layout that places areas in equal cells, row by row from the upper left.</summary>
public sealed class Grid : Layout
{
    public required int Columns { get; set; }

    public required Vector2 Cell { get; set; }

    public Vector2 Gap { get; set; }

    public Margins Padding { get; set; }

    /// <summary>The horizontal alignment of each row, including an incomplete last one.</summary>
    public Align Align { get; set; }

    /// <summary>Whether the grid's own area is made as high as its rows.</summary>
    public bool FitsContent { get; set; } = true;

    protected override void Arrange()
    {
        var area = Area;
        var count = 0;
        foreach (var child in Object.Children)
            if (Stack.Placed(child) is not null)
                count++;

        var rows = (count + Columns - 1) / Columns;
        if (FitsContent) area.Height = Padding.Sum.Y + Math.Max(0, rows * (Cell.Y + Gap.Y) - Gap.Y);

        var index = 0;
        foreach (var child in Object.Children)
        {
            if (Stack.Placed(child) is not { } it) continue;
            var (row, column) = Math.DivRem(index++, Columns);
            var inRow = Math.Min(Columns, count - row * Columns);
            var free = area.Width - Padding.Sum.X - (inRow * (Cell.X + Gap.X) - Gap.X);
            it.SetSize(Cell);
            it.PutInto(area, new(
                Padding.Left + Stack.Share(Align) * free + column * (Cell.X + Gap.X),
                Padding.Top + row * (Cell.Y + Gap.Y)));
        }
    }
}
