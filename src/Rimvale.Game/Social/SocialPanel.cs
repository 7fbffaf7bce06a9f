namespace Rimvale.Game;

/// <summary>The menu's page of teams and friends. Its tabs depend on whether the player has a team.</summary>
public sealed class SocialPanel : MenuPage
{
    // Points of the design sheet.
    const float Left = 232;
    const float Top = 136;
    const float Gap = 16;

    /// <summary>As far as the row of tabs may reach. What stands beside it begins there.</summary>
    const float MostWidth = 816;

    /// <summary>How long a tab still has for its way out when the player has it no more.</summary>
    const float LeaveSeconds = 0.4f;

    /// <summary>All tabs from the left on, and who has them. The first one that the player has is open when they come to the page.</summary>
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

    /// <summary>Opens a tab, now or when the player comes to the page next.</summary>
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
        // Somebody may have let the player in meanwhile, or taken them out.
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

    /// <summary>Shows the tabs that the player has now. Those of a team end with it.</summary>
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

    /// <summary>Each button is as wide as its words. Where they are too long, all shrink.</summary>
    void PlaceButtons()
    {
        var wanted = _entries.Sum(static entry => entry.Button.WantedWidth);
        var part = Math.Min(1, (MostWidth - Gap * (_entries.Count - 1)) / wanted);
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
        slot.Object.Get<Area>().IgnoresTouches = true;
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
        // What is switched off builds no more. It begins anew when the player comes back.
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

    /// <param name="tab">One that is never built. It tells what stands on the button.</param>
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
