namespace Rimvale.Game;

/// <summary>The tab for players without a team: the teams that they can join, and the badges for starting a team of their own.</summary>
public sealed class JoinRoomPanel : SocialTab
{
    /// <summary>The interval at which the request for the chosen team is repeated until its details arrive, in real seconds.</summary>
    const float PatienceSeconds = 5;

    /// <summary>The game looks for new teams once in this many intervals of <see cref="PatienceSeconds"/>.</summary>
    const int TimesToNewTeams = 4;

    TeamSearch _search = null!;
    TeamRope _rope = null!;
    BadgeShelf _shelf = null!;
    Area _top = null!;
    TextField _words = null!;
    Label _info = null!;
    Button _again = null!;
    Sprite _spinner = null!;
    Routine? _asking;

    public override Wording Name => "find_teams";

    public override string Icon => "icons/shield";

    public override IEnumerable<string> Pictures =>
    [
        .. Pennant.Pictures, .. BadgeShelf.Pictures, .. Gull.Pictures, .. TeamHeader.Pictures, "home/play-glow",
        "icons/search", "kit/text-field", "kit/panel", "kit/panel-shadow", "kit/button-main", "kit/button-disabled", "kit/square-secondary",
    ];

    public override IEnumerator<Wait> Build()
    {
        _search = new(game);
        var glow = this.Picture("home/play-glow").AtTopLeft(504 - 430, 520 - 160);
        (glow.Object.Scale, glow.Alpha) = (new(1.3f), 0.8f);
        _top = this.Part("Search", View.Size.X, View.Size.Y);
        _top.Object.Add(new Tint());
        _words = _top.Field(528, "find_teams_search", TeamRules.NameLetters).Sized(528, 80).AtTopLeft(1240, 136);
        _words.Ended += _ =>
        {
            if (Host.Input.WasPressed(Key.Enter)) Search();
        };
        _top.SquareButton("icons/search", "secondary", Search).Sized(80, 80).AtTopLeft(1784, 136);
        yield return Wait.NextFrame;
        _rope = this.Part("Teams", View.Size.X, View.Size.Y).Object.Add(new TeamRope(game, _search));
        _info = this.Words("find_teams_none", TextStyles.Heading with { Size = 44 }).Sized(1200, 80).At(88, 60);
        _again = this.SecondaryButton(RVConstants.Try_Again, () => _search.Find(_search.Words)).Sized(320, 96).At(88, -60);
        _spinner = this.Spinner().At(88, 40);
        ShowFound();
        yield return Wait.NextFrame;
        _shelf = this.Part("Badges", View.Size.X, View.Size.Y).Object.Add(new BadgeShelf(StartTeam));
        Listen(_search.OnFound, ShowFound);
        Listen(_search.OnMore, () => _rope.Add(_search.Teams!));
        Listen(_search.OnDetails, _rope.Sheet.ShowDetails);
        // The chosen team may have refused the player, who can then ask again. So reload the team.
        Listen(game.chatServiceHelper.chatController.OnTeamNews, () => _search.Choose(_search.Chosen));
    }

    public override void ShowPanel()
    {
        _rope.Arrive();
        _shelf.Arrive();
        _words.SetQuietly("");
        _search.Find();
        _asking?.Stop();
        _asking = Run(AskAgain());
    }

    public override void HidePanel()
    {
        _asking?.Stop();
        if (!game.teamAPIHandler.HasTeam) return;
        _rope.Leave(isJoined: _search.Chosen?.clanId == game.runTimeInfoHandler.currentUserClanId);
        _shelf.Leave();
        _top.Object.Get<Tint>().TweenAlpha(0, 0.15f).InRealTime();
    }

    /// <summary>Repeats the request for the chosen team until its details have arrived, and regularly looks for new teams.</summary>
    IEnumerator<Wait> AskAgain()
    {
        for (var times = 1; ; times++)
        {
            yield return Wait.RealSeconds(PatienceSeconds);
            if (times % TimesToNewTeams == 0) _search.FindMore();
            if (_search is { Chosen: { } team, Details: null }) _search.Choose(team);
        }
    }

    void Search()
    {
        Host.Focus.Set(null);
        _search.Find(_words.Text);
    }

    void ShowFound()
    {
        var (teams, isWaiting) = (_search.Teams, _search.IsWaiting);
        _rope.Show(teams ?? []);
        _spinner.Object.IsOn = isWaiting;
        _info.Object.IsOn = !isWaiting && teams is null or [];
        _again.Object.IsOn = !isWaiting && teams is null;
        _info.Object.Get<TextLocalizer>().Wording = teams is null ? RVConstants.Alert_No_internet
            : _search.Words is "" ? "find_teams_none"
            : "find_teams_unknown";
    }

    /// <summary>Opens the panel to create a team with the badge of this index.</summary>
    public void StartTeam(int badge) => game.OpenPanel(new CreateTeam(badge, _shelf, _rope.Gull));
}
