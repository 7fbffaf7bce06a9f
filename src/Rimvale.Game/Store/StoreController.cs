namespace Rimvale.Game;

/// <summary>The market stall: shelves side by side below an awning, whose flaps lead to them.</summary>
public sealed class StoreController : MenuPage
{
    /// <summary>How much of the window the menu's rail covers.</summary>
    const float Rail = 180;

    /// <summary>What is free before the first thing and behind the last one.</summary>
    const float Begin = 52;
    const float End = 56;

    /// <summary>Between two shelves.</summary>
    const float Gap = 40;

    // From the upper edge of the page.
    const float AwningTop = 136;
    const float ViewTop = 232;
    const float ShelvesTop = 264;
    const float HeadingsTop = 284;

    /// <summary>Where the awning begins, below the rail's edge.</summary>
    const float AwningLeft = 190;

    /// <summary>How far from a shelf's begin one may be and still be there.</summary>
    const float Near = 140;

    // Real seconds.
    const float WholeWay = 1;
    const float ShortestWay = 0.25f;
    const float BetweenLights = 0.5f;
    const float AwningFalls = 0.3f;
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
    bool _isAway = true;

    public override string panelName => RVConstants.StorePanel;

    public override IEnumerable<string> Pictures =>
    [
        .. StoreTab.Pictures, .. StorePicture.All, "store/price-tag", "home/goat", "home/rays", "boxes/glow", "icons/sparkle",
        "icons/clock", "icons/gem", "icons/video", "home/price-cut", "kit/notice-badge-wide", "kit/tile-leaf", "kit/tile-dusk",
        "kit/tile-grape", "kit/tile-gold", "kit/tile-mist", "kit/shadow", "kit/pill", "kit/button-main", "kit/button-secondary",
        "kit/button-confirm", "cards/copies-fill", "cards/copies-fill-ready", "match/ball-shadow",
    ];

    /// <summary>The category of the shelf whose flap is gold.</summary>
    public string CurrentShelf => _shelves[_current].Category;

    StoreManager Store => game.Managers!.storeManager;

    /// <summary>How much of the shelves is out of sight, in points; 0 when there is nothing to scroll.</summary>
    float Hidden => Math.Max(0, _scroll.Content.Width - _scroll.Area.Width);

    public override IEnumerator<Wait> Build()
    {
        var stall = this.Part("Stall", View.Size.X, View.Size.Y);
        stall.IgnoresTouches = true;
        // Who comes early needn't see how it is put together.
        var light = stall.Object.Add(new Tint { Alpha = 0 });
        _scroll = stall.SideScroll(View.Size.X - Rail, View.Size.Y - ViewTop).AtTop(ViewTop, Rail / 2);
        _scroll.Margin = Begin;
        // Steep drags turn the menu's pages.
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
        (stall.IgnoresTouches, light.Alpha) = (false, 1);
        // Something may have changed meanwhile.
        (_isBuilt, _isStale) = (true, true);
    }

    public override void ShowPanel()
    {
        if (_isBuilt) Refresh();
        // The page may be told again while the player is there.
        if (!_isAway) return;
        _isAway = false;
        _way?.Stop();
        _lights?.Stop();
        _scroll.NormalizedPosition = new(0, 1);
        Select(0);
        PlaceHeadings();
        Arrive();
    }

    protected override void OnFrame()
    {
        if (!_isBuilt) return;
        _isAway |= MathF.Abs(Object.WorldPosition.Y) > 0.9f * View.Size.Y;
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
        // With another first shelf, all begins anew.
        if (!isSame) GoTo(0);

        int PlaceOf(Shelf shelf) => rows.TakeWhile(row => row.Category != shelf.Category).Count();
    }

    void Show(StoreRow row)
    {
        var shelf = _shelves.Find(shelf => shelf.Category == row.Category);
        if (shelf is not null) shelf.Items.Show(row, keepsOrder: !_isAway);
        else _shelves.Add(shelf = new(row.Category, StoreCategoryItem.Build(_scroll.Content, game, row)));
        if (row.Category == VDConstants.STORE_OFFERS_CATEGORY) return;
        shelf.Heading ??= _headings.Words(
            row.Category == VDConstants.STORE_GEMS_CATEGORY ? "store_resources" : StoreRow.NameOf(row.Category), TextStyles.Button);
        if (row.End == shelf.End) return;
        shelf.End = row.End;
        shelf.Time?.Object.Destroy();
        shelf.Time = TimeLeft.Build(_headings, game, row.End, "", TimeStyle);
        // It ends where the shelf does, however long it gets.
        shelf.Time.Object.Get<Area>().Pivot = new(1, 0.5f);
    }

    /// <summary>Spreads the awning over the window, and puts all shelves in a row.</summary>
    void Fit()
    {
        _window = Host.View.Window;
        var width = Math.Max(_window.X, View.Size.X);
        _scroll.Sized(width - Rail, View.Size.Y - ViewTop);
        var x = Begin;
        foreach (var shelf in _shelves)
        {
            // It may be on its way there.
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
            // Its colour goes by its place.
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

    /// <summary>Where the page is scrolled to when a shelf begins at its left edge, from 0 to 1. The last ones can't come so far.</summary>
    float PartOf(int shelf) => Hidden == 0 ? 0 : Math.Clamp((_shelves[shelf].X - Begin) / Hidden, 0, 1);

    void Select(int shelf)
    {
        _current = shelf;
        for (var i = 0; i < _shelves.Count; i++) _shelves[i].Tab?.ShowCurrent(i == shelf);
    }

    /// <summary>A flap was pressed: goes to its shelf, whose things light up one after another.</summary>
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
                // A finger or the wheel took over.
                if (MathF.Abs(_scroll.NormalizedPosition.X - there) * Hidden > 1) break;
            }
            _way = null;
        }
    }

    /// <summary>The gold flap goes along with what the player draws.</summary>
    void Follow()
    {
        PlaceHeadings();
        if (_way is not null || !_isBuilt) return;
        var part = _scroll.NormalizedPosition.X;
        // Several of the last shelves may end at the same place.
        if (MathF.Abs(part - PartOf(_current)) * Hidden < Near) return;
        var shelf = _shelves.Count - 1;
        while (shelf > 0 && (PartOf(shelf) - part) * Hidden > Near / 4) shelf--;
        if (shelf != _current) Select(shelf);
    }

    /// <summary>As long as any of a shelf is seen, its name is too.</summary>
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
            // A last letter beside the rail says nothing.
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
        // She chews.
        tag.TweenRotation(-7, 0.28f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
    }

    /// <summary>The awning falls into place, the shelves come from the right, and last the goat, who stands on it.</summary>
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

    /// <summary>A shelf with all that belongs to it.</summary>
    sealed class Shelf(string category, StoreCategoryItem items)
    {
        public string Category => category;

        public StoreCategoryItem Items => items;

        /// <summary>Where it begins among the others.</summary>
        public float X { get; set; }

        public Label? Heading { get; set; }

        /// <summary>When all of it is exchanged.</summary>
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
