namespace Rimvale.Engine;

/// <summary>
/// A list of any length in a scroll view. There are only as many rows as can be seen; one that leaves at an end comes back at
/// the other with new contents.
/// </summary>
public sealed class ListView<TRow>(ScrollView scroll) : Component where TRow : Component
{
    readonly List<TRow> _rows = [];
    readonly List<int> _shown = [];
    float _top = float.NaN;

    /// <summary>Makes an empty row.</summary>
    public required Func<Area, TRow> Build { get; init; }

    /// <summary>Shows an entry, counted from 0, in a row.</summary>
    public required Action<TRow, int> Show { get; init; }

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
        MakeRows((int)(scroll.Area.Height / Pitch) + 2);
        var content = scroll.Content;
        // How far the upper end of the content stands above the view.
        var top = content.Object.Position.Y + content.Max.Y - scroll.Area.Max.Y;
        if (top == _top) return;
        _top = top;

        var first = Math.Clamp((int)MathF.Floor(top / Pitch), 0, Math.Max(0, Count - _rows.Count));
        for (var entry = first; entry < first + _rows.Count; entry++) Place(entry % _rows.Count, entry);
    }

    void MakeRows(int count)
    {
        while (_rows.Count < count)
        {
            var row = Build(scroll.Content);
            row.Object.Get<Area>().IsFree = true;
            _rows.Add(row);
            _shown.Add(-1);
            // Each entry has its row by their number.
            Refresh();
        }
    }

    void Place(int slot, int entry)
    {
        if (_shown[slot] == entry) return;
        _shown[slot] = entry;
        var row = _rows[slot];
        row.Object.IsOn = entry < Count;
        if (!row.Object.IsOn) return;
        row.Object.Get<Area>().PutInto(scroll.Content, new(0, entry * Pitch));
        Show(row, entry);
    }
}
