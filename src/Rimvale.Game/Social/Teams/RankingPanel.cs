using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The tab with the best teams and players. The first three are on pennants, the others in a list beside them, and the player's own team is
/// below.
/// </summary>
public sealed class RankingPanel : SocialTab
{
    /// <summary>The distance of the rope from the top of the design sheet, in points.</summary>
    const float RopeY = 264;

    /// <summary>The delay between two pennants when they unroll, in real seconds.</summary>
    const float PennantDelay = 0.2f;

    // X and Y are points of the design sheet, from the left and from the top.
    static readonly (float X, float Y, float Scale)[] Places = [(640, 272, 1.1f), (368, 276, 0.96f), (912, 276, 0.96f)];
    static readonly (string Picture, float X, float Y, float Scale)[] Medals =
        [("icons/medal-gold", 748, 296, 1.16f), ("icons/medal-silver", 464, 300, 0.9f), ("icons/medal-bronze", 1008, 300, 0.9f)];

    static readonly Color[] PlayerColors = [Palette.Grape, Palette.Sky, Palette.Berry];

    static readonly TextStyle Figure = TextStyles.Button with { Size = 34, OutlineWidth = 5 };

    readonly Pennant[] _pennants = new Pennant[Places.Length];
    readonly Sprite[] _medals = new Sprite[Places.Length];
    readonly AnswerOrder[] _answers = [new(), new()];
    IReadOnlyList<ExistingClans>? _teams;
    IReadOnlyList<User>? _players;
    RankingList[] _lists = [];
    ToggleGroup _tabs = null!;
    PageView _pages = null!;
    int _page;
    Sprite _badge = null!;
    Label _name = null!;
    Area _facts = null!;
    Label _members = null!;
    Label _trophies = null!;
    Label _rule = null!;

    public override Wording Name => "ranking";

    public override string Icon => "icons/cup";

    public override IEnumerable<string> Pictures =>
    [
        .. Pennant.Pictures, "home/play-glow", "icons/medal-gold", "icons/medal-silver", "icons/medal-bronze", "kit/panel",
        "kit/panel-shadow", "kit/tab", "kit/tab-current", "kit/list-row", "kit/tile-gold", "kit/tile-dusk", "kit/shadow",
    ];

    public override IEnumerator<Wait> Build()
    {
        var glow = this.Picture("home/play-glow").AtTopLeft(640 - 430, 500 - 160);
        (glow.Object.Scale, glow.Alpha) = (new(1.4f), 0.9f);
        for (var x = -152f; x < 1300; x += 264) Put(this.Picture("teams/rope"), x, RopeY);
        // Add the first one last, so that it hangs in front of the others.
        foreach (var place in (int[])[1, 2, 0])
        {
            if (place == 0)
                for (var x = 244f; x < 1040; x += 264)
                    Put(this.Picture("teams/peg"), x, RopeY - 2);
            AddPennant(place);
        }
        for (var place = 0; place < Medals.Length; place++)
        {
            var (picture, x, y, scale) = Medals[place];
            _medals[place] = this.Picture(picture);
            Put(_medals[place], x, y).Scale = new(scale);
            _medals[place].Object.Rotation = -8;
            _medals[place].Object.IsOn = false;
        }
        yield return Wait.NextFrame;
        AddOwnTeam();
        yield return Wait.NextFrame;
        AddPaper();
        Listen(game.OwnTeam.OnChanged, ShowOwnTeam);
        ShowOwnTeam();
    }

    public override void ShowPanel()
    {
        (_teams, _players) = (null, null);
        ShowBest();
        _pages.GoTo(0, isAtOnce: true);
        Turn(0);
        Load(0);
        game.OwnTeam.Load();
    }

    static SceneObject Put(Component it, float x, float y)
    {
        it.Object.Position = new(x - View.Size.X / 2, View.Size.Y / 2 - y);
        return it.Object;
    }

    void AddPennant(int place)
    {
        var (x, y, scale) = Places[place];
        _pennants[place] = this.Part("Pennant").Object.Add(new Pennant(game));
        Put(_pennants[place], x, y).Scale = new(scale);
        _pennants[place].Object.IsOn = false;
    }

    void AddOwnTeam()
    {
        var tile = this.Part("OwnTeam", 816, 208).AtTopLeft(232, 848);
        tile.Picture("kit/shadow").Filling(top: 10, bottom: -10);
        tile.Picture("kit/tile-dusk").Filling();
        _badge = tile.Picture("badges/goat").At(114 - 408, 20);
        (_badge.Object.Scale, _badge.Object.Rotation) = (new(1.2f), 4);
        _name = tile.Text("", TextStyles.Heading with { Size = 54 }).Sized(540, 72).AtTopLeft(240, 22);
        _facts = tile.Part("Facts", 816, 208);
        _members = AddFigure("icons/friends", 237);
        _trophies = AddFigure("icons/trophy", 453);
        _rule = _facts.Words("find_teams_open",
            TextStyles.TextOnDark with { Size = 24, Fill = Color.FromHex("#D9CCF7"), Weight = FontWeight.SemiBold })
            .Sized(540, 36).AtTopLeft(240, 149);
        _name.Align = _rule.Align = Align.Start;

        Label AddFigure(string icon, float left)
        {
            _facts.Picture(icon, 54, 54).AtTopLeft(left, 93);
            var label = _facts.Text("", Figure).Sized(150, 48).AtTopLeft(left + 63, 96);
            label.Align = Align.Start;
            return label;
        }
    }

    void AddPaper()
    {
        const float Inset = 6;
        var paper = this.Part("Paper", 768, 848).AtTopLeft(1096, 208);
        paper.TakesTouches = true;
        paper.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        paper.Picture("kit/panel").Filling();
        // Dragging sideways turns to the other list.
        var pages = paper.SideScroll(768 - 2 * Inset, RankingList.Height).AtTopLeft(Inset, 24);
        pages.Content.Width = 2 * pages.Area.Width;
        _lists =
        [
            AddPage(0, static game => new TeamRankingItem(game), (item, entry) => item.Show(_teams![entry + _pennants.Length])),
            AddPage(1, static game => new PlayerRankingItem(game), (item, entry) => item.Show(_players![entry + _pennants.Length])),
        ];
        _pages = pages.Object.Add(new PageView(pages));
        _pages.PageChanged += Turn;
        _tabs = this.Tabs(432, page => _pages.GoTo(page), "ranking_teams", "ranking_players").AtTopLeft(1128, 138);
        _tabs.Object.Find("Line")!.IsOn = false;

        RankingList AddPage<TItem>(int page, Func<MainGameHandler, TItem> make, Action<TItem, int> show) where TItem : Component =>
            pages.Content.Part("Page", pages.Area.Width, RankingList.Height)
                .AtLeft(page * pages.Area.Width).Object.Add(new RankingList(pages, () => Load(page), row =>
                {
                    var item = row.Object.Add(make(game));
                    return entry => show(item, entry);
                }));
    }

    /// <summary>Requests a ranking. Until it arrives, and if the request fails, there are no pennants and the list is empty.</summary>
    void Load(int page)
    {
        _lists[page].Wait();
        var question = _answers[page].NextNumber();
        if (page == 0)
            game.teamAPIHandler.GlobalLeaderBoardTeamRanking(OnceWhileAlive<IReadOnlyList<ExistingClans>?>(teams =>
            {
                // An earlier request may fail after a later one has succeeded.
                if (_answers[page].IsNewest(question)) Show(_teams = teams);
            }));
        else
            game.teamAPIHandler.GlobalLeaderBoardPlayerRanking(OnceWhileAlive<IReadOnlyList<User>?>(players =>
            {
                if (_answers[page].IsNewest(question)) Show(_players = players);
            }));

        void Show<T>(IReadOnlyList<T>? entries)
        {
            _lists[page].Show(entries is null ? null : Math.Max(0, entries.Count - _pennants.Length));
            if (page == _page) ShowBest();
        }
    }

    /// <summary>Selects the tab and shows the pennants of the ranking that has become visible. Loads that ranking if necessary.</summary>
    void Turn(int page)
    {
        _page = page;
        var tabs = new List<Toggle>();
        _tabs.Object.CollectBelow(tabs);
        tabs[page].SetQuietly(true);
        if (page == 1 && _players is null) Load(page);
        ShowBest();
    }

    /// <summary>Rolls up the old pennants. Then unrolls those of the first three, beginning with the third.</summary>
    void ShowBest()
    {
        for (var place = 0; place < _pennants.Length; place++)
        {
            var (pennant, medal, show) = (_pennants[place], _medals[place], GetShow(place));
            medal.Object.StopTweens();
            medal.Object.IsOn = false;
            if (pennant.Object.IsOn) pennant.RollUp(Unroll);
            else Unroll();

            void Unroll()
            {
                if (show is null) return;
                var delay = PennantDelay * (_pennants.Length - 1 - Array.IndexOf(_pennants, pennant));
                show(pennant);
                pennant.Unroll(delay);
                Award(medal, delay + 0.35f);
            }
        }
    }

    /// <summary>Returns the function that shows a rank on a pennant, or null if nobody has that rank.</summary>
    Action<Pennant>? GetShow(int place)
    {
        if (_page == 0)
            return _teams?.ElementAtOrDefault(place) is { } team
                ? pennant => pennant.Show(team, team.clanId == game.runTimeInfoHandler.currentUserClanId)
                : null;
        return _players?.ElementAtOrDefault(place) is { } player
            ? pennant => pennant.Show(player, PlayerColors[place], player.un == game.gameSessionManager.UserID)
            : null;
    }

    /// <summary>Lets the medal fall onto its pennant.</summary>
    void Award(Sprite medal, float delay)
    {
        var (_, x, y, scale) = Medals[Array.IndexOf(_medals, medal)];
        var it = medal.Object;
        it.IsOn = true;
        it.Scale = Vector2.Zero;
        Put(medal, x, y - 120);
        var place = it.Position - new Vector2(0, 120);
        it.TweenScale(scale, 0.1f).Delay(delay).InRealTime();
        it.TweenPosition(place, 0.35f).Ease(Easing.OutBounce).Delay(delay).InRealTime();
    }

    void ShowOwnTeam()
    {
        var run = game.runTimeInfoHandler;
        // The name and badge are known even before the team is loaded.
        _badge.Picture = Host.Art[TeamBadges.PictureOf(run.currentClanIconId)];
        _name.Text = run.currentClanName;
        var team = game.OwnTeam.Known?.clanInfo;
        _facts.Object.IsOn = team is not null;
        if (team is null) return;
        _members.SetText($"{team.user_cnt}/{team.capacity}");
        _trophies.SetText($"{team.trophiesCnt:N0}");
        _rule.Object.Get<TextLocalizer>().Wording = TeamSheet.GetRule(team);
    }
}
