using System.Globalization;

namespace Rimvale.Game;

/// <summary>The panel of a team that the player may join, with the button to do so.</summary>
sealed class TeamSheet(MainGameHandler game, TeamSearch search) : Component, IUIParent
{
    // Points of the design sheet.
    public const float Width = 544;
    public const float Height = 528;

    static readonly TextStyle Line = TextStyles.Text with { Size = 24, Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold };

    TeamHeader _head = null!;
    Label _motto = null!;
    Label _rule = null!;
    Label _tag = null!;
    Button _join = null!;
    TextLocalizer _joinWords = null!;

    public Button JoinButton => _join;

    /// <summary>Returns the text that says who can join a team.</summary>
    public static Wording GetRule(ExistingClans team)
    {
        if (team.TeamType is not (TeamType.Open or TeamType.Invite)) return "find_teams_closed";
        if (team.joiningPoints == 0) return team.TeamType == TeamType.Open ? "find_teams_open_all" : "find_teams_asks_all";
        var needed = team.joiningPoints.ToString("N0", CultureInfo.CurrentCulture);
        return new(team.TeamType == TeamType.Open ? "find_teams_open" : "find_teams_asks", Parameter: needed);
    }

    /// <summary>Shows a team. Its data may be from the list of teams: the button stays disabled until the details have arrived.</summary>
    public void Show(ExistingClans team)
    {
        _head.Show(team);
        _motto.Text = team.description;
        // The whole id is long, and nobody has to type it, so only show its beginning.
        _tag.Text = $"#{team.clanId[..Math.Min(4, team.clanId.Length)].ToUpperInvariant()}";
        var hindrance = search.FindHindrance(team);
        _rule.Object.Get<TextLocalizer>().Wording = hindrance ?? GetRule(team);
        _rule.Style = Line with { Fill = hindrance is null ? Palette.DeepGrape : Palette.Berry };
        ShowButton(team, hindrance is null);
    }

    /// <summary>Shows the team's details once the server has sent them.</summary>
    public void ShowDetails()
    {
        if (search.Details is { } team) Show(team);
    }

    protected override void OnCreated()
    {
        this.Sized(Width, Height);
        Object.Get<Area>().TakesTouches = true;
        this.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        this.Picture("kit/panel").Filling();
        _head = TeamHeader.Build(this, isHung: true);
        _motto = this.Paragraph(Wording.Plain(""), Width - 64, 88, TextStyles.Text with { Weight = FontWeight.SemiBold })
            .AtTopLeft(32, 232);
        _rule = this.Words("find_teams_open", Line).Sized(370, 36).AtTopLeft(32, 322);
        _tag = this.Text("", Line).Sized(100, 36).AtTopRight(32, 322);
        _motto.Align = _rule.Align = Align.Start;
        _tag.Align = Align.End;
        _join = this.MainButton("find_teams_join", JoinRoom).Sized(480, 120).AtTopLeft(32, 368);
        var label = _join.Face!.FindBelow<Label>()!;
        label.Size = 52;
        _joinWords = label.Object.Get<TextLocalizer>();
    }

    void ShowButton(ExistingClans team, bool isInReach)
    {
        var isFull = team.user_cnt >= team.capacity;
        _join.Object.IsOn = team.TeamType is TeamType.Open or TeamType.Invite;
        _joinWords.Wording = isFull ? "find_teams_full"
            : search.HasAsked ? "find_teams_asked"
            : team.TeamType == TeamType.Invite ? "find_teams_ask"
            : "find_teams_join";
        _join.Look = _join.Look! with { Color = isInReach ? "main" : "secondary" };
        _join.IsEnabled = search.Details is not null && !search.HasAsked && !isFull;
    }

    void JoinRoom()
    {
        if (search.Details is not { } team) return;
        if (search.FindHindrance(team) is { } hindrance)
            game.CreateAlert(new(hindrance) { AnalyticsId = RVConstants.Alert_Need_More_Trophies });
        else if (team.TeamType == TeamType.Open) game.teamAPIHandler.JoinUserToClan(team.clanId, OnceWhileAlive<bool>(OnAnswered));
        else if (game.fbManager.IsLoggedIn) Ask(team);
        // Requests to join go through the team's chat, which only players with an account can use.
        else game.facebookController.Init(OnceWhileAlive<bool>(isSignedIn =>
        {
            if (isSignedIn) Ask(team);
        }), isForceLogin: false);
    }

    void Ask(ExistingClans team) => game.chatServiceHelper.AskToJoin(team.clanId, OnceWhileAlive<bool>(isHeard =>
    {
        if (isHeard) search.MarkAsked(team.clanId);
        else OnAnswered(false);
    }));

    void OnAnswered(bool isDone)
    {
        if (isDone) return;
        // Banned players are always refused, so don't tell them to try again later.
        game.CreateAlert(new(game.teamAPIHandler.ExplainFailure("find_teams_refused")));
        // The team may be full or closed by now.
        if (search.Chosen is not { } team) return;
        search.Choose(team);
        Show(team);
    }
}
