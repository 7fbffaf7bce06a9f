namespace Rimvale.Game;

/// <summary>
/// The store's page in the menu. It looks like a market stall, with shelves side by side below an awning. The awning's flaps are the tabs
/// that lead to the shelves.
/// </summary>
public sealed class StoreController : MenuPage
{
    /// <summary>The width of the menu's navigation rail, which covers the left side of the window.</summary>
    const float Rail = 180;

    /// <summary>The space to the left of the first shelf.</summary>
    const float Begin = 52;

    /// <summary>The space to the right of the last shelf.</summary>
    const float End = 56;

    /// <summary>The space between two shelves.</summary>
    const float Gap = 40;

    // Distances from the upper edge of the page.
    const float AwningTop = 136;
    const float ViewTop = 232;
    const float ShelvesTop = 264;
    const float HeadingsTop = 284;

    /// <summary>The distance from the window's left edge to the awning's first tab.</summary>
    const float AwningLeft = 190;

    /// <summary>A shelf stays the current one while the page is scrolled by less than this from the shelf's start.</summary>
    const float Near = 140;

    /// <summary>The time to scroll from one end of the page to the other, in real seconds.</summary>
    const float WholeWay = 1;

    /// <summary>The minimum time to scroll to a shelf, in real seconds.</summary>
    const float ShortestWay = 0.25f;

    /// <summary>The time between two items that light up, in real seconds.</summary>
    const float BetweenLights = 0.5f;

    /// <summary>The time in which the awning, and each shelf, moves into place, in real seconds.</summary>
    const float AwningFalls = 0.3f;

    /// <summary>The delay between two shelves that slide in, in real seconds.</summary>
    const float BetweenShelves = 0.04f;

    const float FromRight = 700;

    static readonly TextStyle TimeStyle = TextStyles.TextOnDark with { Weight = FontWeight.SemiBold };

    readonly List<Shelf> _shelves = [];
    ScrollView _scroll = null!;
    Area _headings = null!;
    Area _awning = null!;
    SceneObject _goat = null!;
    Routine? _way;
    Routine? _lights;
    Vector2 _window;
    int _current;
    bool _isBuilt;
    bool _isStale;

    /// <summary>Whether the menu is at this page, or is scrolling to it.</summary>
    bool _isCurrent;

    /// <summary>Whether the player has left the page. When they return, it starts at the first shelf again.</summary>
    bool _isAway = true;

    public override string panelName => RVConstants.StorePanel;

    public override IEnumerable<string> Pictures =>
    [
        .. StoreTab.Pictures, .. StorePicture.All, "store/price-tag", "home/goat", "home/rays", "boxes/glow", "icons/sparkle",
        "icons/clock", "icons/gem", "icons/video", "home/price-cut", "kit/notice-badge-wide", "kit/tile-leaf", "kit/tile-dusk",
        "kit/tile-grape", "kit/tile-gold", "kit/tile-mist", "kit/shadow", "kit/pill", "kit/button-main", "kit/button-secondary",
        "kit/button-confirm", "cards/copies-fill", "cards/copies-fill-ready", "match/ball-shadow",
    ];

    /// <summary>The category of the shelf whose tab is highlighted.</summary>
    public string CurrentShelf => _shelves[_current].Category;

    StoreManager Store => game.Managers!.storeManager;

    /// <summary>How far the page can scroll, in points. 0 if all shelves fit into it.</summary>
    float Hidden => Math.Max(0, _scroll.Content.Width - _scroll.Area.Width);

    public override IEnumerator<Wait> Build()
    {
        var stall = this.Part("Stall", View.Size.X, View.Size.Y);
        stall.SubtreeIgnoresTouches = true;
        // Keep the page invisible until it is complete, because the player may open it earlier.
        var light = stall.Object.Add(new Tint { Alpha = 0 });
        _scroll = stall.SideScroll(View.Size.X - Rail, View.Size.Y - ViewTop).AtTop(ViewTop, Rail / 2);
        _scroll.Margin = Begin;
        // Let the menu handle vertical drags: they change its page.
        _scroll.OuterScrollView = Object.Parent!.FindAbove<ScrollView>();
        _scroll.Scrolled += Follow;
        _headings = stall.Part("Headings", View.Size.X, View.Size.Y);
        AddGoat(stall);
        _awning = stall.Part("Awning", View.Size.X, StoreTab.Height).AtTop(AwningTop);
        yield return Wait.NextFrame;

        foreach (var row in Store.GetRows())
        {
            Show(row);
            yield return Wait.NextFrame;
        }
        Fit();
        Listen(Store.OnChanged, () => _isStale = true);
        game.assetBundleManager.LoadAssetBundlesOnHeap([StoreManager.IconsPack, .. Store.GetBundles().Select(StoreManager.GetPack)]);
        (stall.SubtreeIgnoresTouches, light.Alpha) = (false, 1);
        // The store may have changed while the page was being built, so refresh it.
        (_isBuilt, _isStale) = (true, true);
    }

    public override void ShowPanel()
    {
        _isCurrent = true;
        if (_isBuilt) Refresh();
        // This may be called again while the page is visible.
        if (!_isAway) return;
        _isAway = false;
        _way?.Stop();
        _lights?.Stop();
        _scroll.NormalizedPosition = new(0, 1);
        Select(0);
        PlaceHeadings();
        Arrive();
    }

    public override void HidePanel() => _isCurrent = false;

    protected override void OnFrame()
    {
        if (!_isBuilt) return;
        // Wait until the page is out of view: during a swipe, the player can turn back.
        _isAway |= !_isCurrent && MathF.Abs(Object.WorldPosition.Y) > 0.9f * Math.Max(View.Size.Y, Host.View.Window.Y);
        if (_isStale) Refresh();
        if (Host.View.Window != _window) Fit();
    }

    void Refresh()
    {
        _isStale = false;
        var rows = Store.GetRows();
        var isSame = rows.Select(static row => row.Category).SequenceEqual(_shelves.Select(static shelf => shelf.Category));
        foreach (var shelf in _shelves.Where(shelf => !rows.Any(row => row.Category == shelf.Category)).ToList())
        {
            _shelves.Remove(shelf);
            shelf.Destroy();
        }
        foreach (var row in rows) Show(row);
        _shelves.Sort((a, b) => PlaceOf(a).CompareTo(PlaceOf(b)));
        Fit();
        // If shelves were added or removed, go back to the first one.
        if (!isSame) GoTo(0);

        int PlaceOf(Shelf shelf) => rows.TakeWhile(row => row.Category != shelf.Category).Count();
    }

    void Show(StoreRow row)
    {
        var shelf = _shelves.Find(shelf => shelf.Category == row.Category);
        // On a new day, sort the deals again, even if they have the same codes as those of the last day.
        if (shelf is not null) shelf.Items.Show(row, keepsOrder: !_isAway && row.End == shelf.End);
        else _shelves.Add(shelf = new(row.Category, StoreCategoryItem.Build(_scroll.Content, game, row)));
        if (row.Category == VDConstants.STORE_OFFERS_CATEGORY) return;
        shelf.Heading ??= _headings.Words(
            row.Category == VDConstants.STORE_GEMS_CATEGORY ? "store_resources" : StoreRow.NameOf(row.Category), TextStyles.Button);
        if (row.End == shelf.End) return;
        shelf.End = row.End;
        shelf.Time?.Object.Destroy();
        shelf.Time = TimeLeft.Build(_headings, game, row.End, "", TimeStyle);
        // Align the countdown at its right end, because its width changes.
        shelf.Time.Object.Get<Area>().Pivot = new(1, 0.5f);
    }

    /// <summary>Fits the awning to the window's width, and arranges the shelves in a row.</summary>
    void Fit()
    {
        _window = Host.View.Window;
        var width = Math.Max(_window.X, View.Size.X);
        _scroll.Sized(width - Rail, View.Size.Y - ViewTop);
        var x = Begin;
        foreach (var shelf in _shelves)
        {
            // Don't touch a shelf whose place hasn't changed: it may still be sliding in.
            if (x != shelf.X)
            {
                shelf.X = x;
                shelf.Items.Object.StopTweens();
                shelf.Items.AtTopLeft(x, ShelvesTop - ViewTop);
            }
            x += shelf.Items.Width + Gap;
        }
        _scroll.Content.Width = x - Gap + End;

        var each = (width - AwningLeft) / Math.Max(1, _shelves.Count);
        for (var i = 0; i < _shelves.Count; i++)
        {
            var place = i;
            var shelf = _shelves[i];
            // A tab's colour depends on its place, so create a new tab if the place has changed.
            if (shelf.Tab is null || shelf.TabPlace != i)
            {
                shelf.Tab?.Object.Destroy();
                (shelf.Tab, shelf.TabPlace) =
                    (_awning.Part(shelf.Category, each, StoreTab.Height).Object.Add(new StoreTab(shelf.Category, i, () => Choose(place))),
                        i);
            }
            shelf.Tab.Fit(each);
            shelf.Tab.AtLeft((View.Size.X - width) / 2 + AwningLeft + i * each);
        }
        Select(Math.Clamp(_current, 0, Math.Max(0, _shelves.Count - 1)));
        PlaceHeadings();
    }

    /// <summary>
    /// Returns the scroll position, from 0 to 1, that brings a shelf to the left edge of the page. The last shelves can't get that far, so
    /// they have position 1.
    /// </summary>
    float PartOf(int shelf) => Hidden == 0 ? 0 : Math.Clamp((_shelves[shelf].X - Begin) / Hidden, 0, 1);

    void Select(int shelf)
    {
        _current = shelf;
        for (var i = 0; i < _shelves.Count; i++) _shelves[i].Tab?.ShowCurrent(i == shelf);
    }

    /// <summary>Scrolls to the shelf whose tab was pressed, and lights up its items one after the other.</summary>
    void Choose(int shelf)
    {
        if (shelf == _current) return;
        GoTo(shelf);
        _lights?.Stop();
        _lights = Run(LightUp([.. _shelves[shelf].Items.Items]));

        static IEnumerator<Wait> LightUp(StoreItem[] items)
        {
            foreach (var item in items)
            {
                yield return Wait.RealSeconds(BetweenLights);
                item.IfAlive()?.LightUp();
            }
        }
    }

    void GoTo(int shelf)
    {
        Select(shelf);
        _way?.Stop();
        _way = Run(Go(PartOf(shelf)));

        IEnumerator<Wait> Go(float goal)
        {
            var (from, begun) = (_scroll.NormalizedPosition.X, Clock.RealNow);
            var seconds = Math.Max(ShortestWay, WholeWay * MathF.Abs(goal - from));
            while (true)
            {
                var part = Math.Min(1, (float)(Clock.RealNow - begun) / seconds);
                _scroll.NormalizedPosition = new(float.Lerp(from, goal, Easing.InOutQuad(part)), 1);
                if (part >= 1) break;
                var there = _scroll.NormalizedPosition.X;
                yield return Wait.NextFrame;
                // Stop when the player scrolls by hand or with the wheel.
                if (MathF.Abs(_scroll.NormalizedPosition.X - there) * Hidden > 1) break;
            }
            _way = null;
        }
    }

    /// <summary>Highlights the tab of the shelf to which the player has scrolled.</summary>
    void Follow()
    {
        PlaceHeadings();
        if (_way is not null || !_isBuilt) return;
        var part = _scroll.NormalizedPosition.X;
        // Don't change the tab while the page is close to the current shelf. The last shelves may share one scroll position, and then the
        // position doesn't tell which of them the player has chosen.
        if (MathF.Abs(part - PartOf(_current)) * Hidden < Near) return;
        var shelf = _shelves.Count - 1;
        while (shelf > 0 && (PartOf(shelf) - part) * Hidden > Near / 4) shelf--;
        if (shelf != _current) Select(shelf);
    }

    /// <summary>Places the shelves' names and countdowns. A name stays in view as long as it fits above its shelf's small tiles.</summary>
    void PlaceHeadings()
    {
        var (edge, top) = (_scroll.Object.Position.X + _scroll.Area.Min.X, View.Size.Y / 2 - HeadingsTop);
        var content = _scroll.Object.Position.X + _scroll.Content.Object.Position.X + _scroll.Content.Min.X;
        foreach (var shelf in _shelves)
        {
            if (shelf.Heading is not { } heading) continue;
            var (begin, end) = (content + shelf.X, content + shelf.X + shelf.Items.NameWidth);
            var words = heading.Measure().X + 4;
            var time = shelf.Time is { } clock ? clock.Width + 24 : 0;
            var left = Math.Clamp(edge + Begin, begin, Math.Max(begin, end - words - time)) + 4;
            heading.Sized(words, 52).At(left + words / 2, top);
            // Fade the heading while it scrolls out. A few leftover letters can't be read.
            heading.Alpha = MathF.Pow(Math.Clamp((left + words - edge) / words, 0, 1), 2);
            shelf.Time?.At(end - shelf.Time.Width / 2, top);
        }
    }

    void AddGoat(Area on)
    {
        _goat = on.Picture("home/goat").Object;
        (_goat.Position, _goat.Scale) = (new(-184, 464), new(0.88f));
        var tag = _goat.Get<Area>().Picture("store/price-tag").Object;
        (tag.Position, tag.Scale, tag.Rotation) = (new(60, 34), new(0.98f), -16);
        // The goat chews on the price tag, so the tag swings.
        tag.TweenRotation(-7, 0.28f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
    }

    /// <summary>
    /// Animates the page's arrival: the awning falls into place, the shelves slide in from the right, and last the goat lands on the
    /// awning.
    /// </summary>
    void Arrive()
    {
        SoundManager.Of(Host).Play(Sounds.Awning);
        Drop(_awning.Object, View.Size.Y / 2 - AwningTop - StoreTab.Height / 2, 0);
        for (var i = 0; i < _shelves.Count; i++)
        {
            var shelf = _shelves[i].Items.Object;
            shelf.StopTweens();
            _shelves[i].Items.AtTopLeft(_shelves[i].X, ShelvesTop - ViewTop);
            var place = shelf.Position;
            shelf.Position += new Vector2(FromRight, 0);
            shelf.TweenPosition(place, AwningFalls).Ease(Easing.OutBack).Delay(BetweenShelves * (i + 1)).InRealTime();
        }
        Drop(_goat, 464, AwningFalls + BetweenShelves * _shelves.Count);

        static void Drop(SceneObject it, float y, float delay)
        {
            it.StopTweens();
            it.Position = it.Position with { Y = y + 260 };
            it.TweenPosition(it.Position with { Y = y }, AwningFalls).Ease(Easing.OutBack).Delay(delay).InRealTime();
        }
    }

    /// <summary>A shelf with its heading, its countdown and its tab.</summary>
    sealed class Shelf(string category, StoreCategoryItem items)
    {
        public string Category => category;

        public StoreCategoryItem Items => items;

        /// <summary>The position of the shelf's left edge in the scrolled content.</summary>
        public float X { get; set; }

        public Label? Heading { get; set; }

        /// <summary>When all items of the shelf are replaced, in seconds of the server's time. 0 if they stay.</summary>
        public long End { get; set; }

        public TimeLeft? Time { get; set; }

        public StoreTab? Tab { get; set; }

        public int TabPlace { get; set; }

        public void Destroy()
        {
            foreach (var part in (Component?[])[items, Heading, Time, Tab]) part?.Object.Destroy();
        }
    }
}
