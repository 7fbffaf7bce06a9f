namespace Rimvale.Game.Tests;

/// <summary>The sign-in, mostly with one account on two machines that each have a game of their own.</summary>
public sealed class FacebookControllerTests : IDisposable
{
    const string Home = "game";
    const string Laptop = "laptop";

    readonly ServedGame _served = new();
    readonly List<bool> _answers = [];

    TestGame Game => _served.Game;

    GameSessionManager Session => Game.Session;

    SceneObject Popups => _served.GetPopups();

    public void Dispose() => _served.Dispose();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_welcome_panel_gives_its_gift_once_and_closing_it_does_not_sign_the_player_out(bool byCross)
    {
        SignIn("Ann");
        var coins = Session.HudInfo.coins;
        if (byCross) FindPanel<FBSuccessPanel>().OnClose();
        else Popups.Press("Open");
        Game.RunUntil(() => Session.HudInfo.coins > coins);
        Game.Host.RunFor(1);
        Assert.Equal([true], _answers);
        Assert.True(_served.Root.fbManager.IsLoggedIn);
        _served.ClosePanels();
        Game.Host.RunFor(1);
        _served.Root.fbManager.Logout();
        // Simulate that the game never received the response that linked it to its account.
        Session.TakeUserID(Session.CurrentUserGuestID);
        SignIn("Ann");
        Assert.DoesNotContain("Open", Popups.Texts());
        Assert.True(Session.IsLinked);
    }

    [Fact]
    public void Players_are_still_in_their_leagues_group_after_their_first_sign_in()
    {
        var board = _served.Root.LeaderboardController;
        Session.UserProfile.stats.matches_won = 1;
        board.DownloadLeagueLeaderboard();
        Game.RunUntil(() => board.Own is not null);
        var before = Session.UserID;
        SignIn("Ann");
        Assert.NotEqual(before, Session.UserID);
        Game.RunUntil(() => board.Own is not null);
    }

    [Fact]
    public void The_sign_in_panel_opens_again_as_soon_as_it_begins_to_close()
    {
        _served.OpenAccount(_answers.Add);
        FindPanel<FacebookLoginPanel>().OnClose();
        Assert.Equal([false], _answers);
        Game.Host.RunFor(0.1f);
        _served.OpenAccount(_answers.Add);
        Assert.Contains("Sign in", Popups.Texts());
        FindPanel<FacebookLoginPanel>().OnClose();
        Game.Host.RunFor(1);
        Assert.Equal([false, false], _answers);
    }

    [Fact]
    public void Linking_an_account_to_this_machines_game_leaves_the_game_on_the_other_machine_intact()
    {
        var (id, homeCoins) = SignUpAtHome();
        _served.GoTo(Laptop);
        var laptopCoins = Session.HudInfo.coins;
        SignIn("Ann");
        var choice = FindPanel<FBLoadAccountPanel>();
        Assert.Contains($"{homeCoins:N0}", choice.Object.Texts());
        _served.Choose(0, "No");
        Assert.Equal((true, false), (_served.Root.fbManager.IsLoggedIn, Session.IsLinked));
        var file = Game.Host.Files.Player.PathOf("GameDoc/LocalDB/UserInfo.json");
        var before = File.ReadAllBytes(file);
        _served.Choose(0);
        Game.RunUntil(() => Session.IsLinked);
        _served.Leave();
        // Simulate that the game ended before it received the response.
        File.WriteAllBytes(file, before);
        Assert.Equal((id, laptopCoins, "Ann"), (Session.UserID, Session.HudInfo.coins, Session.ProfileName));

        // The game on the home machine starts with the account's id, and must learn that the account has another game now.
        _served.GoTo(Home);
        Assert.Equal((false, homeCoins), (Session.IsLinked, Session.HudInfo.coins));
        Assert.True(Game.Ask<bool>(tell => Session.UpdateNewUserName("Old", tell)));
        // The game asks again which of the two games the account should keep.
        Game.Host.RunPlayerAction(() => Game.Root.Run(GoOn()));
        Game.RunUntil(() => Popups.Texts().Contains("Keep"));
        _served.GoTo(Laptop);
        Assert.Equal((id, laptopCoins, "Ann"), (Session.UserID, Session.HudInfo.coins, Session.ProfileName));

        IEnumerator<Wait> GoOn()
        {
            yield return Game.Root.facebookController.ResumeSignIn();
        }
    }

    [Fact]
    public void A_machine_can_open_an_accounts_game_and_returns_to_its_own_when_the_player_signs_out()
    {
        var (id, homeCoins) = SignUpAtHome();
        _served.GoTo(Laptop);
        var (own, laptopCoins) = (Session.UserID, Session.HudInfo.coins);
        Assert.True(Game.Ask<bool>(tell => Session.UpdateNewUserName("Laptop", tell)));
        var seen = ReadNotes();
        seen.Known.what = "A goat";
        seen.Save();
        // Simulate that this game belonged to another account until a moment ago.
        Session.TakeUserID("another account");
        SignIn("Ann");
        _served.Choose(1);
        Game.RunUntil(() => _served.Root.IsDestroyed);

        _served.Leave();
        Assert.Equal((id, homeCoins, "Ann", true),
            (Session.UserID, Session.HudInfo.coins, Session.ProfileName, _served.Root.fbManager.IsLoggedIn));
        Assert.Equal("", ReadNotes().Known.what);
        // Changes must reach the game that is open now.
        Assert.True(Game.Ask<bool>(tell => Session.UpdateNewUserName("Ann 2", tell)));

        _served.Root.fbManager.Logout();
        Game.RunUntil(() => _served.Root.IsDestroyed);
        _served.Leave();
        Assert.Equal((own, laptopCoins, "Laptop", false),
            (Session.UserID, Session.HudInfo.coins, Session.ProfileName, _served.Root.fbManager.IsLoggedIn));
        Assert.Equal("A goat", ReadNotes().Known.what);
    }

    [Fact]
    public void The_saved_game_stays_open_if_the_player_cancels_the_choice_or_it_already_belongs_to_the_account()
    {
        var (id, _) = SignUpAtHome();
        var seen = ReadNotes();
        seen.Known.what = "A goat";
        seen.Save();
        // This is already the account's game, so opening the account's game must change nothing.
        Assert.Equal("", Game.Ask<string>(_served.Root.fbManager.TakeGame));
        _served.Leave();
        Assert.Equal((id, "A goat"), (Session.UserID, ReadNotes().Known.what));

        _served.GoTo(Laptop);
        var own = Session.UserID;
        SignIn("Ann");
        // If the choice can't be saved now, it must not be saved later either.
        var folder = Game.Host.Files.Player;
        var obstacle = Directory.CreateDirectory(folder.PathOf("GameDoc/Identity.json.new"));
        Assert.Equal("Alert_May_not_save", Game.Ask<string>(_served.Root.fbManager.TakeGame));
        obstacle.Delete();
        folder.WriteAgain();

        var choice = FindPanel<FBLoadAccountPanel>();
        choice.Object.Children.Where(static child => child.Name == "Game").ElementAt(1).Press("Keep");
        Game.Host.RunFor(1);
        _served.Root.popupController.Object.Press("Yes");
        Game.Host.RunUntil(() => Popups.Find("LoadingPanel") is { IsOn: true });
        choice.OnClose();
        // When the server has answered this, it has also answered the earlier request.
        Game.Ask<AccountGame?>(answer => _served.Root.fbManager.FindGame(id, answer));
        Game.Host.RunFor(1);
        _served.Leave();
        Assert.Equal((own, false), (Session.UserID, _served.Root.fbManager.IsLoggedIn));
    }

    /// <summary>Creates an account on the home machine and takes its gift, so that this game has more coins than a new one.</summary>
    (string Id, long Coins) SignUpAtHome()
    {
        SignIn("Ann");
        var coins = Session.HudInfo.coins;
        Popups.Press("Open");
        Game.RunUntil(() => Session.HudInfo.coins > coins);
        return (_served.Root.fbManager.userID, Session.HudInfo.coins);
    }

    void SignIn(string name) => _served.SignIn(name, signedIn: _answers.Add);

    T FindPanel<T>() where T : Component => Popups.FindBelow<T>()!;

    LocalNotes<Seen> ReadNotes() => new(_served.Root, "Seen");

    sealed record Seen
    {
        public string what { get; set; } = "";
    }
}
