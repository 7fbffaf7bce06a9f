namespace Rimvale.Game;

/// <summary>
/// The player's group in this week's league: the first three who have points on the podium, and the others in a list below it. The signs
/// for moving up and down, and the player's own row, stop at the list's edges, so that they are always visible.
/// </summary>
sealed class LeagueLeaderboardUI(MainGameHandler game) : Component, IUIParent
{
    // Sizes and positions in points of the design sheet, relative to this component's upper left corner.
    public const float Width = 980;
    public const float Height = 820;
    const float Top = LeagueStage.Height;
    const float Margin = 18;
    const float RowWidth = 896;
    const float Gap = 8;
    const float Pitch = PlayerInfoItem.Height + Gap;
    const float SignHeight = 56;

    /// <summary>How far the player's row, and the signs for moving up and down, can extend beyond the list's lower edge.</summary>
    const float Beyond = 30;

    // Durations, in real seconds.
    const float ScrollSeconds = 0.6f;
    const float ClimbSeconds = 1.2f;

    /// <summary>From this number of ranks on, the player's row takes the full ClimbSeconds to reach its new rank.</summary>
    const int LongClimb = 12;

    readonly List<Row> _rows = [];
    readonly List<Floating> _floating = [];

    /// <summary>The other players in the list, with their distances from its top in points.</summary>
    readonly List<(User User, float Y)> _entries = [];
    LeagueStage _stage = null!;
    ScrollView _list = null!;
    LeagueScrollBar _bar = null!;
    LeagueSign _up = null!;
    LeagueSign _down = null!;
    PlayerInfoItem _own = null!;
    Area _lists = null!;
    Tint _light = null!;
    Label _info = null!;
    Button _again = null!;
    Sprite _spinner = null!;
    LeaguesInfo? _league;
    LeagueZones _zones = null!;
    IReadOnlyDictionary<string, int> _before = new Dictionary<string, int>();
    float _top = float.NaN;

    /// <summary>How many ranks the player's row still has to move: positive while it climbs from below, negative while it falls.</summary>
    float _wayLeft;
    bool _wasOpened;

    LeaderboardController Leaderboard => game.LeaderboardController;

    /// <summary>The player's own row, or the podium if they are on it.</summary>
    public Area OwnPlace => _own.Object.IsOn ? _own.Object.Get<Area>() : _stage.Object.Get<Area>();

    public Area Stage => _stage.Object.Get<Area>();

    /// <summary>Whether the group is shown.</summary>
    public bool IsFilled => _lists.Object.IsOn;

    /// <summary>Called when the player opens the page. Shows the group, and requests it from the server again if it is old.</summary>
    public void InitData()
    {
        _wasOpened = true;
        Arrive();
        if (game.gameSessionManager.NumberOfMatchesPlayed > 0 && Leaderboard.IsOld) Download();
    }

    protected override void OnCreated()
    {
        this.Sized(Width, Height);
        _lists = this.Part("Lists").Filling();
        _light = _lists.Object.Add(new Tint());
        _stage = _lists.Part("Stage").Object.Add(new LeagueStage(game)).AtTopLeft();
        BuildList();
        _up = _lists.Part("Up").Object.Add(new LeagueSign(game, isUp: true));
        _down = _lists.Part("Down").Object.Add(new LeagueSign(game, isUp: false));
        _own = _lists.Part("Own", 1024, PlayerInfoItem.OwnHeight).Object.Add(new PlayerInfoItem(game, isOwn: true));

        _info = this.Words("play_onematch", TextStyles.Text with { Size = 34, Weight = FontWeight.SemiBold }).Sized(800, 120);
        _info.Wraps = true;
        _again = this.SecondaryButton(RVConstants.Try_Again, Download).Sized(320, 96).At(0, -120);
        _spinner = this.Spinner();
        Listen(Leaderboard.OnChanged, OnChanged);
        UpdateUI();
    }

    protected override void OnLateFrame()
    {
        if (IsFilled) Place();
    }

    /// <summary>Ends the animation of the player's row, and its sounds, when the player opens the events tab or the menu closes.</summary>
    protected override void OnSwitchedOff()
    {
        if (_wayLeft == 0) return;
        _list.Content.Object.StopTweens();
        EndWay();
    }

    /// <summary>Places the rows and signs after the list has scrolled.</summary>
    void Place()
    {
        var top = _list.Above;
        if (top == _top) return;
        _top = top;
        PlaceRows(top);
        PlaceFloating(top);
        if (_wayLeft != 0) PlaceOnWay(top);
    }

    void BuildList()
    {
        var view = _lists.Part("List", RowWidth, Height - Top).AtTopLeft(Margin, Top);
        (view.TakesTouches, view.ClipsContent) = (true, true);
        var content = view.Part("Content", RowWidth, 100);
        content.Pivot = new(0.5f, 1);
        content.AtTopLeft();
        _bar = _lists.Part("Bar", 24, 544).AtTopLeft(940, 254).Object.Add<LeagueScrollBar>();
        _list = view.Object.Add(new ScrollView { Content = content, Bar = _bar.Bar });
        // The player's row and both signs can wait at the same edge, and cover the rows there.
        _list.Margin = PlayerInfoItem.OwnHeight + 2 * (SignHeight + Gap);
    }

    void OnChanged()
    {
        // If the player was waiting for this group, or if it belongs to a new week, animate it as when the page opens.
        if (_wasOpened && (!IsFilled || game.league.Known.placesOf != Leaderboard.Group!.leagueUniqueId)) Arrive();
        else UpdateUI();
    }

    void Arrive()
    {
        if (Leaderboard.Group is { } group) _before = game.league.MarkPlacesSeen(group);
        UpdateUI();
        if (!IsFilled) return;
        _stage.Arrive();
        ScrollToOwn();
    }

    /// <summary>Returns how many ranks the player has fallen since their last visit, or a negative number if they have climbed.</summary>
    int GetFall()
    {
        if (Leaderboard.Own is not { } own || LeaderboardController.GetPoints(own) == 0) return 0;
        // If the player had no points at the last visit, they ranked last.
        return own.rank - _before.GetValueOrDefault(own.un, Leaderboard.Group!.users.Count);
    }

    void Download()
    {
        ShowState(null, isWaiting: true);
        Leaderboard.DownloadLeagueLeaderboard(OnceWhileAlive<bool>(isRead =>
        {
            if (!isRead) UpdateUI(hasFailed: true);
        }));
    }

    /// <summary>Shows the group that was last read from the server, or the reason why there is none.</summary>
    void UpdateUI(bool hasFailed = false)
    {
        var group = game.gameSessionManager.NumberOfMatchesPlayed == 0 ? null : Leaderboard.Group;
        _league = group is null ? null : game.rgVDDataHolder.leaguesModel.Find(game.league.currentLeagueId);
        _lists.Object.IsOn = group is { users: not [] } && _league is not null;
        if (IsFilled) Fill(group!);
        if (game.gameSessionManager.NumberOfMatchesPlayed == 0) ShowState("play_onematch");
        else if (IsFilled && !Leaderboard.IsOver) ShowState(null);
        // There is no need to try again after a week has ended, because the next group is read automatically.
        else if (hasFailed && !IsFilled) ShowState("nodata", canTryAgain: true);
        else ShowState(null, isWaiting: true);
    }

    void ShowState(string? info, bool isWaiting = false, bool canTryAgain = false)
    {
        _info.Object.IsOn = info is not null && !IsFilled;
        if (info is not null) _info.Object.Get<TextLocalizer>().Wording = info;
        _again.Object.IsOn = canTryAgain && !IsFilled;
        // Until its week has ended, an old group can be viewed while it is being updated.
        _spinner.Object.IsOn = isWaiting && (!IsFilled || Leaderboard.IsOver);
        _light.Alpha = _spinner.Object.IsOn ? 0.35f : 1;
    }

    void Fill(League group)
    {
        _zones = game.rgVDDataHolder.leaguesModel.GetZones(_league!);
        var winners = group.users.Take(3).TakeWhile(static user => LeaderboardController.GetPoints(user) > 0).ToList();
        _stage.Show(winners, _league!.Rank_Prize, _before);

        _entries.Clear();
        _floating.Clear();
        var y = 20f;
        var isUpPlaced = _zones.Up == 0;
        var own = Leaderboard.Own;
        _own.Object.IsOn = false;
        foreach (var user in group.users.Skip(winners.Count))
        {
            if (!isUpPlaced && !_zones.MovesUp(user.rank, LeaderboardController.GetPoints(user)))
            {
                isUpPlaced = true;
                Float(_up, SignHeight, 10);
            }
            if (user.rank == _zones.Stay + 1) Float(_down, SignHeight, 10);
            if (user != own)
            {
                _entries.Add((user, y));
                y += Pitch;
                continue;
            }
            _own.Object.IsOn = true;
            _own.InitPlayerInfo(user, _zones,
                game.gameSessionManager.UserProfile.stats.matches_won > 2 ? _before.GetValueOrDefault(user.un) : 0, GetPrize(user));
            Float(_own, PlayerInfoItem.OwnHeight, -22);
        }
        _list.Content.Height = y + 12;
        _up.Object.IsOn = _zones.Up > 0;
        _down.Object.IsOn = _zones.Stay < _zones.Players;
        _up.Show(_league, _zones.Up);
        _down.Show(_league, _zones.Players - _zones.Stay, besides: _up.BadgeX);
        _bar.Show((float)_zones.Up / _zones.Players, 1 - (float)_zones.Stay / _zones.Players);
        _top = float.NaN;
        foreach (var row in _rows) row.Shown = null;

        void Float(Component it, float height, float x)
        {
            _floating.Add(new(it.Object.Get<Area>(), y, height, x, IsOwn: it == _own));
            y += height + Gap;
        }
    }

    string? GetPrize(User user) =>
        _zones.BringsPrize(user.rank, LeaderboardController.GetPoints(user)) ? _league!.Rank_Prize[user.rank - 1] : null;

    /// <summary>
    /// Places rows for the entries in view, and one at each end to which the arrow keys can scroll. A row that leaves at one end is reused
    /// for another player at the other end.
    /// </summary>
    void PlaceRows(float top)
    {
        var first = Math.Max(0, _entries.FindIndex(entry => entry.Y + PlayerInfoItem.Height > top) - 1);
        var count = (int)(_list.Area.Height / Pitch) + 4;
        while (_rows.Count < count)
        {
            var area = _list.Content.Part("Row", RowWidth, PlayerInfoItem.Height);
            _rows.Add(new(area, area.Object.Add(new PlayerInfoItem(game, isOwn: false))));
        }
        for (var entry = first; entry < first + count; entry++)
        {
            var row = _rows[entry % count];
            row.Area.Object.IsOn = entry < _entries.Count;
            if (!row.Area.Object.IsOn || row.Shown == _entries[entry].User) continue;
            (row.Shown, var y) = _entries[entry];
            row.Area.AtTopLeft(0, y);
            row.Item.InitPlayerInfo(row.Shown, _zones, _before.GetValueOrDefault(row.Shown.un), GetPrize(row.Shown));
        }
    }

    /// <summary>
    /// Places the player's row, and the signs for moving up and down, where they belong in the list. If that place is out of view, they
    /// wait at the list's edge, in the same order.
    /// </summary>
    void PlaceFloating(float top)
    {
        Span<float> places = stackalloc float[_floating.Count];
        var limit = Height + Beyond;
        for (var i = _floating.Count - 1; i >= 0; i--)
        {
            if (IsOnWay(_floating[i])) continue;
            places[i] = Math.Min(Top + _floating[i].Y - top, limit - _floating[i].Height);
            limit = places[i] - Gap;
        }
        limit = Top + 2;
        for (var i = 0; i < _floating.Count; i++)
        {
            if (IsOnWay(_floating[i])) continue;
            places[i] = Math.Max(places[i], limit);
            limit = places[i] + _floating[i].Height + Gap;
            _floating[i].Area.AtTopLeft(_floating[i].X, places[i]);
        }
    }

    bool IsOnWay(Floating it) => _wayLeft != 0 && it.IsOwn;

    /// <summary>Places the player's row while it moves to its new rank, across the other players' rows.</summary>
    void PlaceOnWay(float top)
    {
        if (_floating.Find(IsOnWay) is not { } own) return;
        var y = Top + own.Y + _wayLeft * Pitch - top;
        own.Area.AtTopLeft(own.X, Math.Clamp(y, Top + 2, Height + Beyond - own.Height));
    }

    void ScrollToOwn()
    {
        _list.Stop();
        var own = _floating.Find(static it => it.IsOwn);
        var most = Math.Max(0, _list.Content.Height - _list.Area.Height);
        _list.NormalizedPosition = new(0, 1);
        var content = _list.Content.Object;
        var (start, at) = (content.Position, content.Position);
        content.StopTweens();
        EndWay();
        var fall = own is null ? 0 : GetFall();
        if (fall == 0)
        {
            content.TweenNumber(0, ScrollTo(0), ScrollSeconds, Scroll).Ease(Easing.InOutCubic).Delay(0.2f).InRealTime();
            return;
        }
        // The row starts at the rank that the player last saw, and passes everybody in between.
        Scroll(ScrollTo(-fall));
        (_wayLeft, _top) = (-fall, float.NaN);
        Place();
        ShowPlaces(-fall);
        var seconds = ClimbSeconds * Math.Clamp((float)Math.Abs(fall) / LongClimb, 0.4f, 1);
        content.TweenNumber(-fall, 0, seconds, left =>
        {
            (_wayLeft, _top) = (left, float.NaN);
            Scroll(ScrollTo(left));
            Place();
            if (ShowPlaces((int)MathF.Round(left))) SoundManager.Of(Host).playSound(SoundId.SOUND_ID_TIMETICK, 0.4f);
        }).Ease(Easing.InOutCubic).Delay(0.5f).InRealTime().Then(() =>
        {
            EndWay();
            if (fall > 0) return;
            _own.Object.PunchScale(new(0.04f), 0.35f, 1).InRealTime();
            SoundManager.Of(Host).playSound(SoundId.SOUND_ID_FEEDBACK_POSITIVE);
        });

        float ScrollTo(float places) =>
            own is null ? 0 : Math.Clamp(own.Y + places * Pitch - (_list.Area.Height - own.Height) / 2, 0, most);

        void Scroll(float way)
        {
            // Stop moving the list once the player has scrolled it.
            if (content.Position == at) content.Position = at = start + new Vector2(0, way);
        }
    }

    void EndWay()
    {
        if (_wayLeft == 0) return;
        (_wayLeft, _top) = (0, float.NaN);
        ShowPlaces(left: 0);
    }

    /// <summary>
    /// Shows everybody's rank while the player's row moves to its new one. Players whom the row hasn't passed yet still have their old
    /// ranks, so that no rank is shown twice.
    /// </summary>
    /// <param name="left">The number of ranks that the row still has to climb. Negative if it falls.</param>
    /// <returns>Whether the player's row showed another rank before.</returns>
    bool ShowPlaces(int left)
    {
        // The group may have been read again since the row began to move, so use the player's present rank.
        if (Leaderboard.Own is not { rank: var end }) return false;
        var last = Leaderboard.Group!.users.Count;
        // The first players are on the stage, not in the list.
        var now = _own.Object.IsOn ? Math.Clamp(end + left, last - _entries.Count, last) : end;
        foreach (var row in _rows)
        {
            if (row.Shown is { rank: var rank })
                row.Item.ShowPlace(rank > end && rank <= now ? rank - 1 : rank < end && rank >= now ? rank + 1 : rank);
        }
        return _own.ShowPlace(now);
    }

    sealed record Row(Area Area, PlayerInfoItem Item)
    {
        public User? Shown { get; set; }
    }

    /// <param name="Y">The position in the list, in points from its top.</param>
    sealed record Floating(Area Area, float Y, float Height, float X, bool IsOwn);
}

/// <summary>The sign that says how many players move to which other league.</summary>
sealed class LeagueSign(MainGameHandler game, bool isUp) : Component, IUIParent
{
    const float BadgeSize = 80;

    Label _text = null!;
    Sprite _badge = null!;

    /// <summary>The x position of the badge's left edge, in points from the left edge of the sign.</summary>
    public float BadgeX { get; private set; }

    /// <param name="league">The league that the players leave.</param>
    /// <param name="besides">
    /// The x position of the other sign's badge. Both signs may wait at the same edge, where their badges would overlap because they are
    /// taller than the signs.
    /// </param>
    public void Show(LeaguesInfo league, int count, float besides = -BadgeSize)
    {
        var leagues = game.rgVDDataHolder.leaguesModel.leaguesInfo;
        if (leagues.ElementAtOrDefault(leagues.IndexOf(league) + (isUp ? 1 : -1)) is not { } next) return;
        _text.Object.Get<TextLocalizer>().Wording = new(isUp ? "league_go_up" : "league_go_down",
            Parameter: new object[] { count, next.League_Name });
        _badge.Picture = game.commonCardResourceManager.GetLeagueIconSprite(next.League_Id);
        BadgeX = 96 + _text.Measure().X + 14;
        if (Math.Abs(BadgeX - besides) < BadgeSize) BadgeX = besides + BadgeSize;
        _badge.AtLeft(BadgeX, 8);
    }

    protected override void OnCreated()
    {
        this.Sized(912, 56);
        this.Picture("kit/shadow").Filling(top: 6, bottom: -6);
        this.Picture(isUp ? "kit/tile-leaf" : "kit/tile-berry").Filling();
        this.Picture(isUp ? "icons/arrow-up" : "icons/arrow-down", 44, 44).AtLeft(34, 3);
        _text = this.Words("league_go_up", TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.Bold }).Sized(700, 44).AtLeft(96, 3);
        _text.Align = Align.Start;
        _badge = this.Picture("leagues/pebble", BadgeSize, BadgeSize);
    }
}

/// <summary>The list's scroll bar, on which the ranks that move up and down are marked.</summary>
sealed class LeagueScrollBar : Component, IUIParent
{
    Area _up = null!;
    Area _down = null!;

    public ScrollBar Bar { get; private set; } = null!;

    public void Show(float up, float down)
    {
        _up.SetAnchors(new(0, 1 - up), Vector2.One);
        _down.SetAnchors(Vector2.Zero, new(1, down));
    }

    protected override void OnCreated()
    {
        Object.Get<Area>().TakesTouches = true;
        var track = this.Part("Track").Filling(2, 0, 2, 0);
        track.Object.Add(new Sprite { Picture = Host.Art["kit/scroll-track"] });
        track.Object.Add(new Mask { ShowsShape = true });
        _up = AddZone(Palette.Leaf);
        _down = AddZone(Palette.Berry);
        var thumb = this.Part("Thumb");
        thumb.Picture("kit/scroll-thumb").Filling();
        Bar = Object.Add(new ScrollBar { Thumb = thumb });

        Area AddZone(Color color)
        {
            var zone = track.Part("Zone").Filling();
            zone.Object.Add(new Box { Color = color });
            return zone;
        }
    }
}
