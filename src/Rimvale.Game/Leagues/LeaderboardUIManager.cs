namespace Rimvale.Game;

/// <summary>The menu's page for the leagues: the player's league with its week, a button to all leagues, and the player's group.</summary>
public sealed class LeaderboardUIManager : MenuPage
{
    // The x position of the badge's middle on the design sheet, and the badge's scale.
    const float Middle = 512;
    const float BadgeScale = 1.28f;

    static readonly TextStyle Title = TextStyles.Heading with { Size = 64 };

    readonly List<Sprite> _ridge = [];
    Sprite _badge = null!;
    Label _name = null!;
    Chip _clock = null!;
    LeagueLeaderboardUI? _league;
    Area _events = null!;
    RVQuestTimer _timer = null!;
    ToggleGroup _tabs = null!;

    public override string panelName => RVConstants.LeaderBoardPanel;

    public override IEnumerable<string> Pictures =>
    [
        "home/play-glow", "leagues/shine", "leagues/ridge", "leagues/podium", "kit/chip", "kit/tile-dusk", "kit/panel", "kit/panel-shadow",
        "kit/tab", "kit/tab-current", "kit/list-row", "kit/list-row-up", "kit/list-row-down", "kit/list-row-own", "kit/rank-up",
        "kit/rank-down", "kit/round-frame", "kit/scroll-track", "kit/scroll-thumb", "kit/tile-leaf", "kit/tile-berry", "icons/star",
        "icons/clock", "icons/info", "icons/arrow-up", "icons/arrow-down", "icons/crown", "portraits/plain", "portraits/ball",
        "tournament/cup", "boxes/crate", "boxes/bag", "boxes/locker", "boxes/trunk", "boxes/legendary", "boxes/glow", "match/ball-shadow",
    ];

    CommonCardResourceManager Art => game.commonCardResourceManager;

    /// <summary>The player's row, or the podium if they are on it. Null until the group is shown.</summary>
    public Area? OwnPlace => _league is { IsFilled: true } ? _league.OwnPlace : null;

    /// <summary>The podium with the first three players. Null until the group is shown.</summary>
    public Area? Stage => _league is { IsFilled: true } ? _league.Stage : null;

    public override IEnumerator<Wait> Build()
    {
        // Load all badges and the players' pictures too, so that everything appears at once.
        yield return Wait.For(Host.Art.Load(
        [
            .. game.rgVDDataHolder.leaguesModel.leaguesInfo.Select(league => Art.GetLeagueIconSprite(league.League_Id))
                .Append(Art.GetLeagueBannerSprite(game.league.currentLeagueId)).OfType<Picture>(),
            .. PlayerPictures.Shipped(game),
        ]));
        var glow = this.Picture("home/play-glow").AtTopLeft(Middle - 430, 170);
        glow.Object.Scale = new(1.1f);
        var shine = this.Picture("leagues/shine").AtTopLeft(Middle - 420, 328 - 420);
        shine.Object.Scale = new(1.1f);
        shine.Object.TweenRotation(-360, 90).Loop().InRealTime();
        _badge = this.Picture(Art.GetLeagueBannerSprite(game.league.currentLeagueId) ?? Host.Art["leagues/pebble-large"])
            .AtTopLeft(Middle - 130, 328 - 144);
        _badge.Object.Scale = new(BadgeScale);
        _name = this.Text("", Title).Sized(600, 84).AtTopLeft(Middle - 300, 540);
        _clock = this.Chip("icons/clock", "", 224).AtTopLeft(364, 648);
        _clock.Label.Filling(52, 0, 20, 0).Align = Align.Center;
        _clock.Label.Style = _clock.Label.Style with { UpperCase = false };
        _timer = DisposeAtEnd(new RVQuestTimer(game.timerManager, game.serverTimer));
        Listen(_timer.TimerUpdate, text => _clock.Text = text);
        this.RoundButton("icons/info", "secondary", () => game.OpenPanel(new LeagueRules())).AtTopLeft(596, 638).Object.Scale = new(0.86f);
        AddWayToAll();
        yield return Wait.NextFrame;

        var paper = this.Part("Paper", 992, 840).AtTopLeft(856, 200);
        paper.TakesTouches = true;
        paper.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        paper.Picture("kit/panel").Filling();
        _league = paper.Part("League").Object.Add(new LeagueLeaderboardUI(game)).AtTopLeft(6, 6);
        _events = paper.Part("Events").Filling();
        _events.Picture("tournament/cup").At(0, 80);
        _events.Paragraph("league_events", 880, 120, TextStyles.Text with { Size = 34, Weight = FontWeight.SemiBold }).At(0, -180);
        _events.Object.IsOn = false;
        _tabs = this.Tabs(428, tab => (_league.Object.IsOn, _events.Object.IsOn) = (tab == 0, tab == 1), "league_tab", "league_events_tab")
            .AtTopLeft(880, 130);
        // Hide the line below the tabs: the paper there has an edge of its own.
        _tabs.Object.Find("Line")!.IsOn = false;
        yield return Wait.NextFrame;
        Listen(game.LeaderboardController.OnChanged, ShowLeague);
        ShowLeague();
    }

    public override void ShowPanel()
    {
        // The page always opens with the league's tab.
        _tabs.Object.FindBelow<Toggle>()!.IsChecked = true;
        ShowLeague();
        _league!.InitData();
        // The profiles of the players in the list show whether they can be invited to the player's team.
        if (game.teamAPIHandler.HasTeam) game.OwnTeam.Load();
        _badge.Object.StopTweens();
        _badge.Object.Scale = new(BadgeScale * 0.5f);
        _badge.Object.TweenScale(BadgeScale, 0.3f).Ease(Easing.OutBack).InRealTime();
    }

    void ShowLeague()
    {
        var leagues = game.rgVDDataHolder.leaguesModel;
        if (leagues.Find(game.league.currentLeagueId) is not { } league) return;
        _badge.Picture = Art.GetLeagueBannerSprite(league.League_Id);
        _name.Text = league.League_Name;
        ShowRidge(leagues.leaguesInfo, league);
        ShowTime();
    }

    /// <summary>Shows the time until the end of the week. It is hidden without a group, and after the group's week has ended.</summary>
    void ShowTime()
    {
        _timer.Stop();
        var (now, end) = (game.serverTimer.ServerTimeStamp, game.LeaderboardController.Group?.leagueExpiry ?? 0);
        _clock.Object.IsOn = end > now && game.gameSessionManager.NumberOfMatchesPlayed > 0;
        _clock.Text = game.timerManager.DisplayTimer(end - now);
        if (_clock.Object.IsOn) _timer.StartTimer(end - now);
    }

    void AddWayToAll()
    {
        var tile = this.Part("All", 560, 264).AtTopLeft(232, 776);
        tile.Picture("kit/shadow").Filling(top: 10, bottom: -10);
        tile.Picture("kit/tile-dusk").Filling();
        tile.Picture("leagues/ridge").AtTopLeft(6, 6);
        for (var i = 0; i < game.rgVDDataHolder.leaguesModel.leaguesInfo.Count; i++) _ridge.Add(tile.Picture("leagues/pebble"));
        tile.Words("all_leagues", TextStyles.Heading with { Size = 40 }).Sized(520, 56).AtBottom(22);
        tile.MakeButton(() => game.OpenPanel(new LeagueDivisionsManager()));
    }

    /// <summary>Places the badges of all leagues along the slope. The badge of the player's league is the largest.</summary>
    void ShowRidge(List<LeaguesInfo> leagues, LeaguesInfo own)
    {
        const float Pitch = 50.7f;
        const float OwnRoom = 17.3f;
        const float Length = 440;
        var place = leagues.IndexOf(own);
        for (var i = 0; i < _ridge.Count; i++)
        {
            var scale = i == place ? 0.94f : 0.6f;
            var x = Pitch * i + (i > place ? 2 * OwnRoom : i == place ? OwnRoom : 0);
            var height = 98 * MathF.Pow(x / Length, 1.25f);
            _ridge[i].Picture = Art.GetLeagueIconSprite(leagues[i].League_Id);
            _ridge[i].Object.Scale = new(scale);
            _ridge[i].AtTopLeft(60 + x - 50, 182 - height - 50 * scale - 50);
        }
        _ridge[place].Object.Order = 100;
    }
}

/// <summary>The panel that briefly explains how a league's week works.</summary>
sealed class LeagueRules : VaziRiza
{
    public override bool dismissPopupWithoutsideTouch => true;

    protected override void OnCreated() =>
        this.Panel("menu_leagues", 760, 400, OnClose)
            .Paragraph(new("league_rules", Parameter: "\n"), 660, 240, TextStyles.Text with { Size = 32 }).At(0, -12);
}
