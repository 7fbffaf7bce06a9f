namespace Rimvale.Game;

/// <summary>
/// The lines of a chat. The newest one is at the bottom, and pushes the others up. If the player has scrolled up to read, the view stays
/// there. Only visible lines have a row, which is reused for other lines.
/// </summary>
/// <param name="view">The view in which the lines scroll.</param>
/// <param name="make">Creates a row of a kind.</param>
sealed class ChatList(ScrollView view, Func<ChatRowKind, ChatRow> make) : Component
{
    // Points of the design sheet.
    const float Gap = 16;
    const float Below = 24;

    /// <summary>A line fades out over this distance while it leaves the view at the upper edge.</summary>
    const float FadeHeight = 64;

    /// <summary>
    /// The view fades its content over this height at the upper edge. This is for long lines, which don't fade as a whole.
    /// </summary>
    const float SoftTop = 32;

    /// <summary>If the player has scrolled up by less than this, the view follows new lines.</summary>
    const float NearEnd = 48;

    /// <summary>How quickly new lines push the others up: the exponential decay rate of the remaining distance, per second.</summary>
    const float PushSpeed = 13;

    /// <summary>The maximum number of older lines that are measured per frame.</summary>
    const int MeasuredAFrame = 24;

    readonly Label _ruler = new();

    /// <summary>The measured lines, the newest first. Older lines follow from <see cref="_older"/>.</summary>
    readonly List<Entry> _entries = [];

    readonly Dictionary<ChatRowKind, Stack<ChatRow>> _free = [];
    readonly List<Entry> _seen = [];

    /// <summary>The lines that aren't measured yet, the oldest first.</summary>
    readonly List<MessagesDataInfo> _older = [];

    /// <summary>How far the lines still are below their final places, while a new line pushes them up.</summary>
    float _push;

    float _top = float.NaN;
    bool _isStale;

    /// <summary>How far the content continues below the view. 0 if the player has scrolled to the newest line.</summary>
    float Hidden => view.Content.Height - view.Area.Height - view.Above;

    /// <summary>Replaces all lines, and scrolls to the newest one. Expects the oldest line first.</summary>
    public void Show(IEnumerable<MessagesDataInfo> lines)
    {
        foreach (var entry in _seen) Release(entry);
        _seen.Clear();
        _entries.Clear();
        _older.Clear();
        _older.AddRange(lines);
        _push = 0;
        MeasureOlder();
        view.NormalizedPosition = Vector2.Zero;
    }

    /// <summary>Adds a new line.</summary>
    /// <param name="isOwn">Whether the player wrote the line. The view then scrolls to it in any case.</param>
    public void Add(MessagesDataInfo line, bool isOwn)
    {
        var entry = Measure(line);
        var isFollowed = isOwn || Hidden < NearEnd;
        var hidden = Math.Max(0, Hidden);
        foreach (var other in _entries) other.Bottom += entry.Height + Gap;
        _entries.Insert(0, entry);
        // Only animate lines that the player can see arriving.
        entry.IsNew = isFollowed && IsActiveInHierarchy;
        Fit();
        if (isFollowed)
        {
            // If the player had scrolled far up, the eye couldn't follow the whole distance. So animate only the last part of it.
            if (IsActiveInHierarchy) _push += Math.Min(hidden, view.Area.Height) + entry.Height + Gap;
            view.NormalizedPosition = Vector2.Zero;
        }
        else
        {
            view.Content.Object.Position -= new Vector2(0, entry.Height + Gap);
        }
        _top = float.NaN;
    }

    /// <summary>Updates the visible rows, because something about them has changed.</summary>
    public void Refresh() => _isStale = true;

    protected override void OnCreated() => view.Area.SoftTop = SoftTop;

    protected override void OnLateFrame()
    {
        if (_older.Count > 0) MeasureOlder();
        if (_push > 0)
        {
            _push *= MathF.Exp(-PushSpeed * Math.Min(Clock.RealDelta, Clock.LongestFrame));
            if (_push < 0.3f) _push = 0;
            _top = float.NaN;
        }
        if (_isStale)
            foreach (var entry in _seen)
                entry.Row!.Show(entry.Line);
        _isStale = false;
        if (view.Above == _top) return;
        _top = view.Above;
        Place();
    }

    /// <summary>Measures some of the older lines, and adds them at the upper end, where they don't move the others.</summary>
    void MeasureOlder()
    {
        for (var i = 0; i < MeasuredAFrame && _older.Count > 0; i++)
        {
            var entry = Measure(_older[^1]);
            _older.RemoveAt(_older.Count - 1);
            entry.Bottom = _entries is [.., var last] ? last.Bottom + last.Height + Gap : 0;
            _entries.Add(entry);
        }
        Fit();
        _top = float.NaN;
    }

    Entry Measure(MessagesDataInfo line)
    {
        var kind = ChatRow.KindOf(line);
        return new(line, kind, kind switch
        {
            ChatRowKind.Notice => NoticeRow.Height,
            ChatRowKind.Wish => RequestCardItem.Height,
            ChatRowKind.Request => JoinRequestRow.Height,
            ChatRowKind.FriendLink => FriendLinkRow.Height,
            _ => ChatItem.Measure(_ruler, line),
        });
    }

    /// <summary>
    /// Sets the height of the content. It is at least that of the view, so that a few lines are at the bottom instead of the top.
    /// </summary>
    void Fit() => view.Content.Height = Math.Max(view.Area.Height, _entries is [.., var last] ? last.Bottom + last.Height + Below : 0);

    void Place()
    {
        var height = view.Area.Height;
        // The lower and upper edge of the view, measured from the bottom of the content.
        var from = Hidden + _push;
        var to = from + height;
        for (var i = _seen.Count - 1; i >= 0; i--)
        {
            if (IsSeen(_seen[i])) continue;
            Release(_seen[i]);
            _seen.RemoveAt(i);
        }
        foreach (var entry in _entries)
        {
            if (entry.Bottom + Below > to) break;
            if (!IsSeen(entry)) continue;
            if (entry.Row is null) Take(entry);
            entry.Row!.AtBottomLeft(0, entry.Bottom + Below - _push);
            // Don't fade long texts: the rest of them can still be read when their beginning has left the view.
            var top = entry.Bottom + Below + entry.Height;
            entry.Row!.Tint.Alpha = Math.Clamp(1 + (to - top) / FadeHeight, entry.Height > height / 3 ? 1 : 0, 1);
        }

        bool IsSeen(Entry entry) => entry.Bottom + Below + entry.Height + ChatRow.Overhang > from && entry.Bottom + Below < to;
    }

    void Take(Entry entry)
    {
        var row = _free.TryGetValue(entry.Kind, out var free) && free.TryPop(out var other) ? other : make(entry.Kind);
        row.Object.IsOn = true;
        // Keep the rows in reading order, because the keyboard moves through them in this order.
        row.Object.Order = _seen.Exists(other => other.Bottom < entry.Bottom) ? 0 : int.MaxValue;
        row.Sized(view.Content.Width, entry.Height);
        Host.Pointers.IgnoreQuickPresses(row.Object);
        row.Show(entry.Line);
        entry.Row = row;
        _seen.Add(entry);
        if (entry.IsNew) row.Pop();
        entry.IsNew = false;
    }

    void Release(Entry entry)
    {
        if (entry.Row is not { } row) return;
        Host.Focus.Leave(row.Object);
        row.Object.IsOn = false;
        if (!_free.TryGetValue(entry.Kind, out var free)) _free[entry.Kind] = free = new();
        free.Push(row);
        entry.Row = null;
    }

    sealed class Entry(MessagesDataInfo line, ChatRowKind kind, float height)
    {
        public MessagesDataInfo Line => line;

        public ChatRowKind Kind => kind;

        public float Height => height;

        /// <summary>How far the line's lower edge is above that of the newest line.</summary>
        public float Bottom { get; set; }

        public ChatRow? Row { get; set; }

        /// <summary>Whether the row still has to pop up.</summary>
        public bool IsNew { get; set; }
    }
}
