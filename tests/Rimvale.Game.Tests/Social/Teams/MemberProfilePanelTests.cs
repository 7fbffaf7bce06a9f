namespace Rimvale.Game.Tests;

public sealed class MemberProfilePanelTests : IDisposable
{
    static readonly string[] Buttons = ["Make elder", "Make member", "Remove", "Ban", "Invite", "Link"];

    readonly TestGame _game = new();

    RunTimeInfoHandler Run => _game.Root.runTimeInfoHandler;

    public MemberProfilePanelTests() => (Run.currentUserClanId, Run.currentClanName) = ("7", "Goats: the herd");

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(TeamRole.Leader, TeamRole.Member, "Make elder, Remove, Ban")]
    [InlineData(TeamRole.Leader, TeamRole.Elder, "Make member, Remove, Ban")]
    [InlineData(TeamRole.Leader, TeamRole.Leader, "")]
    [InlineData(TeamRole.Elder, TeamRole.Member, "Remove, Ban")]
    [InlineData(TeamRole.Elder, TeamRole.Elder, "")]
    [InlineData(TeamRole.Elder, TeamRole.Leader, "")]
    [InlineData(TeamRole.Member, TeamRole.Member, "")]
    public void The_buttons_in_a_team_members_profile_depend_on_both_players_roles(TeamRole own, TeamRole other, string expected)
    {
        Run.currentUserRole = $"{(int)own}";
        Assert.Equal(expected, Open(new TeamMemberPanel(new("ann", "Ann", (int)other))));
    }

    [Theory]
    [InlineData("7", TeamRole.Elder, "ann", "", "Invite, Link")]
    [InlineData("7", TeamRole.Member, "ann", "", "")]
    [InlineData("", TeamRole.Leader, "ann", "", "")]
    [InlineData("7", TeamRole.Leader, "", "", "")]
    [InlineData("7", TeamRole.Leader, "ben", "", "")]
    [InlineData("7", TeamRole.Leader, "bot-Gruff", "1", "")]
    public void Only_leaders_and_elders_can_invite_players_who_are_not_in_their_team(
        string team, TeamRole own, string other, string isBot, string expected)
    {
        _game.Root.OwnTeam.ApplyServerData(new(new("7", "Goats: the herd", "01"), [new("ben", "Ben")]));
        (Run.currentUserClanId, Run.currentUserRole) = (team, $"{(int)own}");
        Assert.Equal(expected, Open(new MemberProfilePanel(new User { un = other, name = "Ann", is_bot = isBot })));
    }

    [Fact]
    public void A_ban_must_be_confirmed_and_its_failure_is_reported()
    {
        Run.currentUserRole = "2";
        _game.Server.Answer = static _ => (200, """{"status":"failed"}""");
        var panel = _game.Root.OpenPanel(new TeamMemberPanel(new("ann", "Ann")));
        _game.Host.RunFor(1);
        Ban("No");
        Assert.False(panel.IsClosing);
        Ban("Yes");
        Assert.True(panel.IsClosing);
        _game.RunUntil(() => _game.ShownAlerts.Any(static alert => alert.Description.Text == "team_refused"));
        Assert.Contains("username=ann", _game.Server.Questions.Find(static question => question.Path.Contains("/clans/block.json"))!.Body);

        void Ban(string answer)
        {
            panel.Object.Press("Ban");
            _game.Host.RunFor(1);
            _game.Root.Object.Press(answer);
            _game.Host.RunFor(1);
        }
    }

    string Open(MemberProfilePanel panel)
    {
        _game.Root.OpenPanel(panel);
        _game.Host.RunFor(1);
        return string.Join(", ", Buttons.Where(panel.Object.Texts().Contains));
    }
}
