namespace Rimvale.Game.Tests;

public sealed class RankingPanelTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_late_failure_does_not_replace_a_ranking_that_has_loaded()
    {
        var requests = new Requests(_game.Root);
        _game.Root.teamAPIHandler = requests;
        var slot = OpenRanking();
        slot.Show(false);
        slot.Show(true);
        _game.RunUntil(() => requests.Answers.Count == 2);
        requests.Answers[1]([new("1", "Goats", "01")]);
        requests.Answers[0](null);
        _game.Host.RunFor(2);
        Assert.Contains("Goats", slot.Object.Texts());
        Assert.DoesNotContain("Try again", slot.Object.Texts());
    }

    [Fact]
    public void Only_online_friends_in_the_ranking_can_be_challenged_and_only_by_signed_in_players()
    {
        var users = string.Join(',',
            Enumerable.Range(1, 5).Select(static place =>
                $$"""{"un":"p{{place}}","name":"Player {{place}}","rank":{{place}},"trophies":"{{900 - place}}"}"""));
        _game.Server.Answer = question => (200,
            question.Path.Contains("leagues/", StringComparison.Ordinal) ? $$$"""{"status":"success","global":{"users":[{{{users}}}]}}"""
                : question.Path.Contains("signIn") ? """{"status":"success","token":"t","id":"mila","first_name":"Mila"}""" : "{}");
        var slot = OpenRanking();
        // The teams can't be loaded.
        _game.RunUntil(() => slot.Object.Texts().Contains("Try again"));

        // Player 4 is online but no friend, like a member of the player's team.
        foreach (var player in (string[])["p4", "p5"]) _game.Root.friendsList.UpdateStatus(player, PlayerStatus.Online);
        _game.Root.FriendRecords.SetFriends([new("p5", "p5", "Player 5")]);
        var tabs = new List<Toggle>();
        slot.Object.CollectBelow(tabs);
        tabs[1].IsChecked = true;
        _game.RunUntil(() => slot.Object.Texts().Contains("Player 5"));
        Assert.DoesNotContain("Challenge", slot.Object.Texts());
        _game.Root.fbManager.Login("Mila", "a password");
        _game.RunUntil(() => slot.Object.Texts().Contains("Challenge"));
        Assert.Equal(["4", "Player 4", "896", "5", "Player 5", "895", "Challenge"],
            slot.Object.FindBelow<ListView>()!.Object.Parent!.Parent!.Texts().Where(static text => text is not "").TakeLast(7));
        _game.Root.friendsList.UpdateStatus("p5", PlayerStatus.Playing);
        Assert.DoesNotContain("Challenge", slot.Object.Texts());
        Assert.Contains("In a match", slot.Object.Texts());
    }

    PageSlot OpenRanking()
    {
        var slot = _game.Host.Scenes.Persistent.Root.Screen("Menu")
            .Part("Page", View.Size.X, View.Size.Y).Object.Add(new PageSlot(static () => new RankingPanel()));
        slot.Show(true);
        slot.Load();
        _game.RunUntil(() => slot.Object.FindBelow<Toggle>() is not null);
        return slot;
    }

    /// <summary>Leaves the requests for the best teams to the test, which answers them in any order.</summary>
    sealed class Requests(MainGameHandler game) : TeamAPIHandler(game)
    {
        public List<Action<IReadOnlyList<ExistingClans>?>> Answers { get; } = [];

        public override void GlobalLeaderBoardTeamRanking(Action<IReadOnlyList<ExistingClans>?> answered) => Answers.Add(answered);
    }
}
