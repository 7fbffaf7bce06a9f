namespace Rimvale.Engine;

/// <summary>
/// A list of any length in a scroll view. There are only as many rows as can be seen; one that leaves at an end comes back at
/// the other with new contents.
/// </summary>
public sealed class ListView(ScrollView scroll) : Component
{
    /// <summary>More would hold up the frame in which a list appears.</summary>
    const int MostNewRows = 3;

    readonly List<(Area Area, Action<int> Show)> _rows = [];
    readonly List<int> _shown = [];
    float _top = float.NaN;

    /// <summary>Fills a row's own area with what it consists of, and answers what shows an entry there, counted from 0.</summary>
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

    /// <summary>Shows all rows anew, since the entries have changed.</summary>
    public void Refresh()
    {
        for (var i = 0; i < _shown.Count; i++) _shown[i] = -1;
        _top = float.NaN;
    }

    protected override void OnLateFrame()
    {
        MakeRows(Math.Min((int)(scroll.Area.Height / Pitch) + 2, _rows.Count + MostNewRows));
        var top = scroll.Above;
        if (top == _top) return;
        _top = top;

        var first = Math.Clamp((int)MathF.Floor(top / Pitch), 0, Math.Max(0, Count - _rows.Count));
        for (var entry = first; entry < first + _rows.Count; entry++) Place(entry % _rows.Count, entry);
    }

    void MakeRows(int count)
    {
        while (_rows.Count < count)
        {
            var row = scroll.Content.Object.Add("Row").Add(new Area { IgnoresLayout = true });
            row.SetSize(new(scroll.Content.Width, RowHeight));
            _rows.Add((row, Build(row)));
            _shown.Add(-1);
            // Each entry has its row by their number.
            Refresh();
        }
    }

    void Place(int slot, int entry)
    {
        if (_shown[slot] == entry) return;
        _shown[slot] = entry;
        var (area, show) = _rows[slot];
        area.Object.IsOn = entry < Count;
        if (!area.Object.IsOn) return;
        area.PutInto(scroll.Content, new(0, entry * Pitch));
        Host.Pointers.IgnoreQuickPresses(area.Object);
        show(entry);
    }
}
