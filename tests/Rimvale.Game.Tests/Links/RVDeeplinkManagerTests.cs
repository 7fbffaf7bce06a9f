namespace Rimvale.Game.Tests;

public sealed class RVDeeplinkManagerTests
{
    [Fact]
    public void An_opened_link_is_handled_once_the_player_is_in_the_menu()
    {
        using var games = new LiveGames();
        var (ann, ben) = (games.Players[0], games.Players[1]);
        ann.Root.rVDeeplinkManager.ShareFriendRequestWithPublicUrl();
        var link = ann.Host.Input.Clipboard.Text;
        ben.Host.OpenedLink = link;
        games.RunFor(0.3);
        Assert.Empty(ben.Root.popupController.Unanswered);
        Assert.Equal($"{ann.Root.gameSessionManager.ProfileName} is your friend now.", Open(ben, link));
        Assert.Equal("This link is yours. Give it to a friend.", Open(ann, link));
        Assert.Equal("This link leads nowhere. Ask for a new one.", Open(ben, "rimvale:rubbish", times: 3));

        // The same server can have other addresses. Links from older games don't name the server.
        var refused = (FriendModel)LinkPayload.Read(link)! with { Code = "guess" };
        Assert.Equal("This link no longer works. Ask for a new one.", Open(ben, LinkPayload.Write(refused)));
        Assert.Equal("This link no longer works. Ask for a new one.", Open(ben, At("http://valley:5080", refused)));
        foreach (var server in (string[])["another", ""])
            Assert.Equal("This link is for players on http://valley:5080. Join them there!",
                Open(ben, At("http://valley:5080", refused with { Server = server })));

        var hasTeam = false;
        var payment = games.Server.Change(context =>
            context.Players.Get(ann.Root.gameSessionManager.UserID).profile.scores.coins = TeamRules.Price);
        games.RunUntil(() => payment.IsCompleted);
        ann.Root.teamAPIHandler.CreateTeam("Gulls", 0, "Up", TeamType.Closed, "1", isThere => hasTeam = isThere);
        games.RunUntil(() => hasTeam);
        ann.Root.rVDeeplinkManager.ShareInviteTeamRequestWithPublicUrl(ben.Root.gameSessionManager.UserID, "Ben");
        games.RunUntil(() => ann.Host.Input.Clipboard.Text != link);
        var invitation = ann.Host.Input.Clipboard.Text;
        Assert.Equal("This invitation is for somebody else.", Open(ann, invitation));
        Assert.Equal("You are in Gulls now.", Open(ben, invitation));
        Assert.True(ben.Root.teamAPIHandler.HasTeam);

        static string At(string address, FriendModel friend) => $"{address}{LinkPayload.Page}{LinkPayload.Write(friend)}";

        string Open(LiveGames.Player player, string opened, int times = 1)
        {
            player.Root.runTimeInfoHandler.currentScene = "MainMenu";
            for (; times > 0; times--)
            {
                player.Host.OpenedLink = opened;
                games.RunUntil(() => player.Root.popupController.Unanswered.Count > 0);
                games.RunFor(0.1);
            }
            player.Host.OpenedLink = null;
            var said = Assert.Single(player.Root.popupController.Unanswered).Description.In(LocalizationManager.Of(player.Host));
            player.Root.ClearPopups();
            games.RunUntil(() => player.Root.popupController.Unanswered.Count == 0);
            return said;
        }
    }

    [Theory]
    [InlineData("See you at eight", 0)]
    [InlineData("rimvale:rubbish", 1)]
    public void Pasted_text_is_ignored_unless_it_is_a_link(string pasted, int alerts)
    {
        using var game = new TestGame();
        game.Root.runTimeInfoHandler.currentScene = "MainMenu";
        game.Session.TutorialSessionData.power_card = true;
        game.Host.Input.Clipboard.Text = pasted;
        var input = new SimulatedInput(game.Host);
        input.Press(Key.Control);
        input.Strike(Key.V);
        input.Release(Key.Control);
        game.Host.RunFor(0.5f);
        Assert.Equal(alerts, game.ShownAlerts.Count);
    }

    [Fact]
    public void A_link_can_be_tried_again_if_the_server_does_not_respond()
    {
        using var game = new TestGame(new("http://127.0.0.1:1", "http://127.0.0.1:1/graphql", "key"));
        game.Root.runTimeInfoHandler.currentScene = "MainMenu";
        game.Session.TutorialSessionData.power_card = true;
        game.Host.OpenedLink = LinkPayload.Write(new FriendModel("Ann", "ann", default, "code"));
        for (var i = 0; i < 2; i++)
        {
            game.RunUntil(() => game.ShownAlerts is [{ IsDone: false }]);
            var alert = game.ShownAlerts[0];
            Assert.Equal("link_unanswered", alert.Description.Text);
            game.Host.RunFor(0.5f);
            game.Root.Object.Press("Try again");
            game.RunUntil(() => !game.ShownAlerts.Contains(alert));
        }
    }
}
