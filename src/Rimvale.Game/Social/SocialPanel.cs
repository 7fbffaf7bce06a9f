namespace Rimvale.Game;

/// <summary>The menu's page of teams and friends. Its tabs depend on whether the player has a team.</summary>
public sealed class SocialPanel : MenuPage
{
    // Points of the design sheet.
    const float Left = 232;
    const float Top = 136;
    const float Gap = 16;

    /// <summary>The maximum width of the row of tabs. Beside it, the open tab can have its own controls, like the team search.</summary>
    const float MaxWidth = 816;

    /// <summary>How long the content of a removed tab remains for its closing animation, in real seconds.</summary>
    const float LeaveSeconds = 0.4f;

    /// <summary>All tabs from left to right, and which players have them. The page opens with the first one that the player has.</summary>
    static readonly (Func<SocialTab> Make, Audience For)[] Kinds =
    [
        (static () => new JoinRoomPanel(), Audience.WithoutTeam),
        (static () => new ChatRoomPanel(), Audience.WithTeam),
        (static () => new RankingPanel(), Audience.WithTeam),
        (static () => new SocialUIManager(), Audience.Everybody),
    ];

    readonly List<Entry> _entries = [];
    Area _sheets = null!;
    Area _row = null!;
    Entry? _current;
    Type? _wanted;
    string _team = "";
    bool _isInSight;

    enum Audience { Everybody, WithoutTeam, WithTeam }

    public override string panelName => RVConstants.TeamPanel;

    public override IEnumerable<string> Pictures =>
        ["kit/shadow", "kit/tile-gold", "kit/tile-dusk", "kit/notice-badge", "kit/notice-badge-wide", "icons/shield", "icons/chat",
            "icons/cup", "icons/friends"];

    /// <summary>Opens a tab: now if the page is visible, otherwise when the player next opens the page.</summary>
    public void Open<TTab>() where TTab : SocialTab
    {
        _wanted = typeof(TTab);
        if (_isInSight) OpenWanted();
    }

    public override IEnumerator<Wait> Build()
    {
        _sheets = this.Part("Sheets", View.Size.X, View.Size.Y);
        _row = this.Part("Tabs", View.Size.X, View.Size.Y);
        ShowTabs();
        Listen(game.teamAPIHandler.OnTeamChanged, () =>
        {
            if (_team != game.runTimeInfoHandler.currentUserClanId) ShowTabs();
            if (_isInSight || game.teamAPIHandler.HasTeam) game.TeamRemovalNotice.NotifyIfRemoved();
        });
        Run(CountNotices());
        yield break;
    }

    public override void ShowPanel()
    {
        _isInSight = true;
        // The player may have been accepted into a team, or removed from theirs, since the page was last visible.
        game.teamAPIHandler.GetCurrentUserClanDetails(OnceWhileAlive<bool>(isKnown =>
        {
            if (isKnown && _isInSight) game.TeamRemovalNotice.NotifyIfRemoved();
        }));
        _wanted ??= _entries[0].Kind;
        OpenWanted();
    }

    public override void HidePanel()
    {
        _isInSight = false;
        _current!.Slot?.Show(false);
    }

    /// <summary>Shows the tabs for the player's current team. Those that depend on the team are rebuilt.</summary>
    void ShowTabs()
    {
        _team = game.runTimeInfoHandler.currentUserClanId;
        var gone = _entries.Where(static entry => entry.For != Audience.Everybody).ToList();
        var kept = _entries.Except(gone).ToList();
        _entries.Clear();
        foreach (var entry in gone)
        {
            entry.Button.Object.Destroy();
            if (entry == _current) Run(SeeOff(entry.Slot!));
            else entry.Slot?.Object.Destroy();
        }
        foreach (var (make, audience) in Kinds)
        {
            if (audience == (game.teamAPIHandler.HasTeam ? Audience.WithoutTeam : Audience.WithTeam)) continue;
            var tab = make();
            _entries.Add(kept.Find(entry => entry.Kind == tab.GetType()) ?? MakeEntry(tab, make, audience));
        }
        PlaceButtons();
        if (_current is null || gone.Contains(_current)) Open(_entries[0]);
    }

    Entry MakeEntry(SocialTab tab, Func<SocialTab> make, Audience audience)
    {
        Entry? entry = null;
        var button = _row.Part(tab.GetType().Name).Object.Add(new SocialTabButton(tab, () =>
        {
            if (entry != _current) Open(entry!);
        }));
        return entry = new(tab, make, audience, button);
    }

    /// <summary>Makes each button as wide as its text. If the row gets too wide, all buttons shrink in proportion.</summary>
    void PlaceButtons()
    {
        var wanted = _entries.Sum(static entry => entry.Button.WantedWidth);
        var part = Math.Min(1, (MaxWidth - Gap * (_entries.Count - 1)) / wanted);
        var left = Left;
        foreach (var entry in _entries)
        {
            var width = entry.Button.WantedWidth * part;
            entry.Button.Sized(width, SocialTabButton.Height).AtTopLeft(left, Top);
            left += width + Gap;
        }
    }

    void OpenWanted()
    {
        var entry = _entries.Find(entry => entry.Kind == _wanted);
        _wanted = null;
        Open(entry ?? _entries[0]);
    }

    void Open(Entry entry)
    {
        if (entry != _current)
        {
            if (_current is not null && _entries.Contains(_current)) Leave(_current);
            _current = entry;
            entry.Button.ShowCurrent(true);
            if (entry.Slot is null)
            {
                entry.Slot = _sheets.Part(entry.Kind.Name, View.Size.X, View.Size.Y).Object.Add(new PageSlot(entry.Make));
                entry.Load = entry.Slot.Load();
            }
            entry.Slot.Object.IsOn = true;
        }
        if (_isInSight) entry.Slot!.Show(true);
    }

    static IEnumerator<Wait> SeeOff(PageSlot slot)
    {
        const float FadeSeconds = 0.15f;
        slot.Object.Get<Area>().SubtreeIgnoresTouches = true;
        slot.Show(false);
        slot.Object.Add(new Tint()).TweenAlpha(0, FadeSeconds).Delay(LeaveSeconds - FadeSeconds).InRealTime();
        yield return Wait.RealSeconds(LeaveSeconds);
        slot.Object.Destroy();
    }

    static void Leave(Entry entry)
    {
        entry.Button.ShowCurrent(false);
        entry.Slot!.Show(false);
        if (entry.Load!.IsDone)
        {
            entry.Slot.Object.IsOn = false;
            return;
        }
        // Disabling the tab stops its loading for good. So destroy it: it is rebuilt when the player returns.
        entry.Slot.Object.Destroy();
        entry.Slot = null;
    }

    IEnumerator<Wait> CountNotices()
    {
        while (true)
        {
            foreach (var entry in _entries) entry.Button.ShowNotices(entry.Tab.CountNotices(game));
            yield return Wait.RealSeconds(1);
        }
    }

    /// <param name="tab">An instance that is never built. It only provides the button's text, icon and count.</param>
    sealed class Entry(SocialTab tab, Func<SocialTab> make, Audience audience, SocialTabButton button)
    {
        public SocialTab Tab => tab;

        public Type Kind => tab.GetType();

        public Func<SocialTab> Make => make;

        public Audience For => audience;

        public SocialTabButton Button => button;

        public PageSlot? Slot { get; set; }

        public Routine? Load { get; set; }
    }
}
