namespace Rimvale.Game;

/// <summary>
/// The lines of a chat, the newest at the lower end, where it pushes the others up. Who has scrolled up to read stays there. Only lines that are seen have a
/// row; one that leaves at an end comes back as another line.
/// </summary>
/// <param name="view">What the lines are drawn along in.</param>
/// <param name="make">Makes a row of a kind.</param>
sealed class ChatList(ScrollView view, Func<ChatRowKind, ChatRow> make) : Component
{
    // Points.
    const float Gap = 16;
    const float Below = 24;

    /// <summary>A line fades while its first points pass the upper edge.</summary>
    const float FadeHeight = 64;

    /// <summary>One that is too long for that fades only so far below the edge.</summary>
    const float SoftTop = 32;

    /// <summary>Who is as near to the end as this sees new lines come.</summary>
    const float NearEnd = 48;

    /// <summary>How quickly new lines push the others up.</summary>
    const float PushSpeed = 13;

    /// <summary>So many lines of a long history are measured in a frame.</summary>
    const int MeasuredAFrame = 24;

    readonly Label _ruler = new();

    /// <summary>From the newest on. Those before them are measured later.</summary>
    readonly List<Entry> _entries = [];

    readonly Dictionary<ChatRowKind, Stack<ChatRow>> _free = [];
    readonly List<Entry> _seen = [];

    /// <summary>The lines that aren't measured yet, the oldest first.</summary>
    readonly List<MessagesDataInfo> _older = [];

    /// <summary>How far the lines still hang below their places.</summary>
    float _push;

    float _top = float.NaN;
    bool _isStale;

    /// <summary>How far the newest line lies below the view.</summary>
    float Hidden => view.Content.Height - view.Area.Height - view.Above;

    /// <summary>Shows these lines, the oldest first, from the newest on.</summary>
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
    /// <param name="isOwn">Whether the player wrote it, and so sees it in any case.</param>
    public void Add(MessagesDataInfo line, bool isOwn)
    {
        var entry = Measure(line);
        var isFollowed = isOwn || Hidden < NearEnd;
        var hidden = Math.Max(0, Hidden);
        foreach (var other in _entries) other.Bottom += entry.Height + Gap;
        _entries.Insert(0, entry);
        // What comes while the player is elsewhere is simply there.
        entry.IsNew = isFollowed && IsActiveInHierarchy;
        Fit();
        if (isFollowed)
        {
            // From far up it is no way that anybody could follow.
            if (IsActiveInHierarchy) _push += Math.Min(hidden, view.Area.Height) + entry.Height + Gap;
            view.NormalizedPosition = Vector2.Zero;
        }
        else
        {
            view.Content.Object.Position -= new Vector2(0, entry.Height + Gap);
        }
        _top = float.NaN;
    }

    /// <summary>Shows again what is seen, since something about it has changed.</summary>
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

    /// <summary>Older lines join at the upper end, where nothing has to move for them.</summary>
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

    /// <summary>The content hangs on its lower end. A few lines stand there too, and not at the upper one.</summary>
    void Fit() => view.Content.Height = Math.Max(view.Area.Height, _entries is [.., var last] ? last.Bottom + last.Height + Below : 0);

    void Place()
    {
        var height = view.Area.Height;
        // From the lower end of the content to both ends of the view.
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
            // A long text can still be read when its beginning is gone.
            var top = entry.Bottom + Below + entry.Height;
            entry.Row!.Tint.Alpha = Math.Clamp(1 + (to - top) / FadeHeight, entry.Height > height / 3 ? 1 : 0, 1);
        }

        bool IsSeen(Entry entry) => entry.Bottom + Below + entry.Height + ChatRow.Overhang > from && entry.Bottom + Below < to;
    }

    void Take(Entry entry)
    {
        var row = _free.TryGetValue(entry.Kind, out var free) && free.TryPop(out var other) ? other : make(entry.Kind);
        row.Object.IsOn = true;
        // The keys go through the lines as one reads them.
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

        /// <summary>How far it stands above the newest line's foot.</summary>
        public float Bottom { get; set; }

        public ChatRow? Row { get; set; }

        /// <summary>Whether it still has to pop up.</summary>
        public bool IsNew { get; set; }
    }
}
