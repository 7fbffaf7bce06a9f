/*
 * Shows the player's own team from the state kept in game.OwnTeam, and lets them inspect a member
 * or leave. Load asks for fresh data, while Show redraws from what is known and also runs whenever
 * OwnTeam reports a change. The member list and the info page share one space, and TurnOver
 * switches between them. Rows are built once and refilled by index from _members, so that field
 * has to be set before the list is counted or refreshed.
 */
using System.Globalization;

namespace Rimvale.Game;

/// <summary>The panel of the player's team: its badge and name, and below them either its members, or its motto and who can join.</summary>
sealed class PlayersPanel(MainGameHandler game) : Component, IUIParent
{
    // Points of the design sheet.
    public const float Width = 544;
    public const float Height = 896;
    const float RowWidth = 496;
    const float ListTop = 232;

    static readonly TextStyle Line = TextStyles.Small with { Size = 24, Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold };

    TeamHeader _head = null!;
    ScrollView _view = null!;
    ListView _list = null!;
    Area _info = null!;
    Label _motto = null!;
    Label _type = null!;
    Label _needed = null!;
    Sprite _spinner = null!;
    Button _again = null!;
    SleepingCat _cat = null!;
    /// <summary>
    /// The resting position, taken on the first Arrive. Later calls reuse it, because the position
    /// read during a running drop would be somewhere above the real place.
    /// </summary>
    Vector2? _place;

    /// <summary>The members in the list. A player who has just left still sees them while the panel closes.</summary>
    IReadOnlyList<clanUsersDataInfo> _members = [];

    /// <summary>Lets the panel drop in from above. Then the cat lands on it.</summary>
    public void Arrive()
    {
        Object.StopTweens();
        var place = _place ??= Object.Position;
        Object.Position = place + new Vector2(0, 1000);
        Object.TweenPosition(place, 0.3f).Ease(Easing.OutBack).InRealTime();
        _cat.Object.IsOn = true;
        _cat.Land(0.4f);
    }

    /// <summary>Makes the cat look up, for instance because a chat line has arrived.</summary>
    public void WakeCat()
    {
        if (_cat.IsActiveInHierarchy) _cat.LookUp();
    }

    /// <summary>Hides the cat while another panel is open: the cat is shown there.</summary>
    public void LendCat(VaziRiza sheet)
    {
        _cat.Object.IsOn = false;
        // The cat comes back once the sheet is destroyed, so closing the sheet needs no callback
        // to this panel.
        Run(Return());

        IEnumerator<Wait> Return()
        {
            yield return Wait.Until(() => sheet.IsDestroyed);
            _cat.Object.IsOn = true;
            _cat.Land(0);
        }
    }

    protected override void OnCreated()
    {
        this.Sized(Width, Height);
        Object.Get<Area>().TakesTouches = true;
        this.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        this.Picture("kit/panel").Filling();
        _head = TeamHeader.Build(this);
        // X is given on the design sheet from the left edge, but At counts from the centre: 528 -
        // 272 puts the button 256 points right of it, 16 short of the edge.
        this.RoundButton("icons/info", "secondary", TurnOver).At(528 - Width / 2, Height / 2 - 12).Object.Scale = new(0.84f);

        // The list gets 896 - 232 - 24 = 640 points, the same area that BuildInfo gives the info
        // page.
        _view = this.Scroll(RowWidth, Height - ListTop - 24, hasBar: false).AtTop(ListTop);
        _list = _view.List(ClanUserItem.Height, 8, row =>
        {
            var item = row.Object.Add(new ClanUserItem(game, (member, face) => LendCat(game.OpenPanel(new TeamMemberPanel(member, face)))));
            // Reads _members when an entry is shown, not when the row is built, so existing rows
            // pick up a list that Show has replaced.
            return entry => item.Show(_members[entry]);
        });
        BuildInfo();
        _cat = this.Part("Cat").At(146, Height / 2 - 4).Object.Add(new SleepingCat(SleepingCat.Ginger));
        _spinner = this.Spinner().At(0, -100);
        _again = this.SecondaryButton(RVConstants.Try_Again, Load).Sized(320, 96).At(0, -100);
        _again.Object.IsOn = false;
        Listen(game.OwnTeam.OnChanged, Show);
        // Has to follow the building steps above, since Show writes to the header, list, labels,
        // spinner and retry button.
        Show();
    }

    /// <summary>Reloads the team. Until the response arrives, the last known data stay visible.</summary>
    public void Load()
    {
        (_spinner.Object.IsOn, _again.Object.IsOn) = (game.OwnTeam.Known is null, false);
        game.OwnTeam.Load(OnceWhileAlive<bool>(isThere =>
        {
            _spinner.Object.IsOn = false;
            // The retry button appears only if the request failed and there is nothing to show. A
            // failed reload over known data leaves the panel as it was.
            _again.Object.IsOn = !isThere && game.OwnTeam.Known is null;
        }));
    }

    void BuildInfo()
    {
        _info = this.Part("Info", RowWidth, Height - ListTop - 24).AtTop(ListTop);
        _motto = _info.Paragraph(Wording.Plain(""), 470, 170, TextStyles.Text with { Size = 30, Weight = FontWeight.SemiBold }).AtTop(12);
        _type = AddRow("icons/friends", "team_who_joins", "team_open", 200);
        _needed = AddRow("icons/trophy", "team_trophies_to_join", Wording.Plain(""), 304);
        _info.DangerButton("team_leave", AskToLeave).Sized(RowWidth, 100).AtBottom(16).IsCostlyOrFinal = true;
        // The info page starts hidden while the list is visible; TurnOver relies on exactly one of
        // them being on.
        _info.Object.IsOn = false;

        // Builds a row with the value above its caption, and returns the value's label so that
        // Show can change it later.
        Label AddRow(string icon, Wording words, Wording known, float y)
        {
            var row = _info.Part(words.Text, RowWidth, 92).AtTop(y);
            row.Picture("kit/list-row").Filling();
            row.Picture(icon, 56, 56).AtLeft(20, 3);
            var line = row.Words(words, Line).Sized(370, 32).AtLeft(96, -18);
            var value = row.Words(known, TextStyles.Text with { Weight = FontWeight.Bold }).Sized(370, 40).AtLeft(96, 18);
            line.Align = value.Align = Align.Start;
            return value;
        }
    }

    /// <summary>Leaves the team. A leader must confirm that first, because they may have paid to found the team.</summary>
    void AskToLeave()
    {
        if (game.teamAPIHandler.Role != TeamRole.Leader)
        {
            Leave();
            return;
        }
        // False also while the team isn't loaded; a leader then gets the general question rather
        // than the one for a last member.
        var isAlone = game.OwnTeam.Known is { users.Count: 1 };
        game.CreateAlert(new(isAlone ? "team_leave_last" : "team_leave_lead",
            [new(RVConstants.Quit, "team_leave"), new(RVConstants.Yes, "team_stay")], answer =>
            {
                if (answer == RVConstants.Quit) Leave();
            })
        { Title = Wording.Plain(game.runTimeInfoHandler.currentClanName) });
    }

    /// <summary>
    /// Handles only a refusal, by showing the handler's reason. After a success nothing is changed
    /// here.
    /// </summary>
    void Leave() => game.teamAPIHandler.LeaveUserFromExistingClan(game.gameSessionManager.UserID, OnceWhileAlive<bool>(hasLeft =>
    {
        if (!hasLeft) game.CreateAlert(new(game.teamAPIHandler.WhyNot));
    }));

    void TurnOver()
    {
        _info.Object.IsOn = !_info.Object.IsOn;
        _view.Object.IsOn = !_info.Object.IsOn;
    }

    void Show()
    {
        // Returning before _members is replaced is what keeps the old rows in place after the
        // player has left.
        if (!game.teamAPIHandler.HasTeam) return;
        var run = game.runTimeInfoHandler;
        // The name and badge are known even before the team is loaded.
        _head.Show(run.currentClanIconId, run.currentClanName);
        _members = game.OwnTeam.Known?.users ?? [];
        _list.Count = _members.Count;
        // The count may be unchanged although members or their trophies differ, so the rows are
        // refreshed as well.
        _list.Refresh();
        if (game.OwnTeam.Known is not { clanInfo: var team }) return;
        // Data can also arrive through a load started elsewhere, so the spinner and retry button
        // are cleared here too, not just in Load.
        _spinner.Object.IsOn = _again.Object.IsOn = false;
        _head.Show(team);
        _motto.Text = team.description;
        _type.Object.Get<TextLocalizer>().Wording = team.TeamType switch
        {
            TeamType.Open => "team_open",
            TeamType.Invite => "team_asks",
            _ => "team_closed",
        };
        // Groups digits by the player's culture: 12500 becomes "12,500" in US English.
        _needed.Text = team.joiningPoints.ToString("N0", CultureInfo.CurrentCulture);
    }
}

/// <summary>A row for a member of the player's team, with their rank. Clicking it opens their profile.</summary>
sealed class ClanUserItem(MainGameHandler game, Action<clanUsersDataInfo, PlayerFace> opened) : Component, IUIParent
{
    public const float Height = 80;

    static readonly TextStyle Bold = TextStyles.Text with { Weight = FontWeight.Bold };
    static readonly TextStyle Role = TextStyles.Small with { Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold };

    clanUsersDataInfo _member = null!;
    SceneObject _paper = null!;
    SceneObject _gold = null!;
    Medal _medal = null!;
    PlayerFace _face = null!;
    Label _name = null!;
    Label _role = null!;
    Label _trophies = null!;

    /// <summary>
    /// Refills the row for another member, so everything that depends on the member must be set on
    /// each call, including the colours.
    /// </summary>
    public void Show(clanUsersDataInfo member)
    {
        _member = member;
        _gold.IsOn = member.un == game.gameSessionManager.UserID;
        _paper.IsOn = !_gold.IsOn;
        _medal.Show(member.rank);
        game.OwnTeam.ShowFace(_face, member.un);
        _name.Text = member.profileName;
        _role.Object.Get<TextLocalizer>().Wording = OwnTeam.NameOf(member.Role);
        _role.Style = Role with { Fill = _gold.IsOn ? Palette.Ink : Palette.DeepGrape };
        _trophies.Text = member.trophies.ToString("N0", CultureInfo.CurrentCulture);
    }

    protected override void OnCreated()
    {
        // The fields are read at the click, so the handler passes on whichever member the row
        // shows by then, and _face may still be unset here.
        Object.Get<Area>().MakeButton(() => opened(_member, _face));
        // Both backgrounds come before the other parts so that they lie behind them. Show turns on
        // one or the other.
        _paper = this.Picture("kit/list-row").Filling().Object;
        _gold = this.Picture("kit/tile-gold").Filling().Object;
        var medal = Medal.Build(this).AtLeft(-2, 2);
        medal.Object.Scale = new(0.84f);
        _medal = medal;
        // 248 is half the row's width of 496, which turns a distance from the left edge into one
        // from the centre: 98 becomes -150.
        _face = this.Part("Face").At(98 - 248, 2).Object.Add(new PlayerFace(game, 60, hasEdge: true));
        _name = this.Text("", Bold).Sized(184, 38).AtLeft(148, 12);
        _role = this.Words(OwnTeam.NameOf(TeamRole.Member), Role).Sized(196, 28).AtLeft(148, -16);
        this.Picture("icons/trophy", 42, 42).At(364 - 248, 2);
        _trophies = this.Text("", Bold).Sized(86, 40).AtRight(24, 2);
        _name.Align = _role.Align = Align.Start;
        _trophies.Align = Align.End;
    }
}
