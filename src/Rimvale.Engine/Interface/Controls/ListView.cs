namespace Rimvale.Engine;

/// <summary>
/// A list of any length in a scroll view. It only has about as many rows as are visible: a row that scrolls out at one end is reused at the
/// other.
/// </summary>
public sealed class ListView(ScrollView scroll) : Component
{
    /// <summary>The maximum number of rows built per frame. More would delay the frame in which a list appears.</summary>
    const int MaxNewRows = 3;

    readonly List<(Area Area, Action<int> Show)> _rows = [];
    readonly List<int> _shown = [];
    float _top = float.NaN;
    bool _isStale;

    /// <summary>
    /// Builds the contents of a row in its area. Returns an action that makes the row show an entry, given the entry's index.
    /// </summary>
    public required Func<Area, Action<int>> Build { get; init; }

    public required float RowHeight { get; init; }

    public float Gap { get; init; }

    public int Count
    {
        get;
        set
        {
            field = value;
            scroll.Content.Height = Math.Max(0, value * Pitch - Gap);
            Refresh();
        }
    }

    float Pitch => RowHeight + Gap;

    /// <summary>Makes all rows show their entries again. Call this when the entries have changed.</summary>
    public void Refresh()
    {
        _isStale = true;
        _top = float.NaN;
    }

    protected override void OnLateFrame()
    {
        // Besides those in view, have a row at each end to which the arrow keys can scroll.
        MakeRows(Math.Min((int)(scroll.Area.Height / Pitch) + 4, _rows.Count + MaxNewRows));
        var top = scroll.Above;
        if (top == _top) return;
        _top = top;

        var first = Math.Clamp((int)MathF.Floor(top / Pitch) - 1, 0, Math.Max(0, Count - _rows.Count));
        for (var entry = first; entry < first + _rows.Count; entry++) Place(entry % _rows.Count, entry);
        _isStale = false;
    }

    void MakeRows(int count)
    {
        while (_rows.Count < count)
        {
            var row = scroll.Content.Object.Add("Row").Add(new Area { IgnoresLayout = true });
            row.SetSize(new(scroll.Content.Width, RowHeight));
            _rows.Add((row, Build(row)));
            _shown.Add(-1);
            // Which row shows an entry depends on the number of rows, so all must be updated.
            Refresh();
        }
    }

    void Place(int slot, int entry)
    {
        if (_shown[slot] == entry && !_isStale) return;
        var (area, show) = _rows[slot];
        if (_shown[slot] != entry) Host.Focus.Leave(area.Object);
        _shown[slot] = entry;
        area.Object.IsOn = entry < Count;
        if (!area.Object.IsOn) return;
        area.PutInto(scroll.Content, new(0, entry * Pitch));
        Host.Pointers.IgnoreQuickPresses(area.Object);
        show(entry);
    }
}
