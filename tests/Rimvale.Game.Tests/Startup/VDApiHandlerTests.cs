using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

public sealed class VDApiHandlerTests : IDisposable
{
    const string Account =
        """{"userDet":{"username":"ann","secret":"s","name":"Player7","bucketName":"a","bucketCode":"1","intms":"1700000000000"}}""";

    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;
    readonly StubServer _server = new() { Answer = static _ => (200, Account) };

    /// <summary>The nonces of all logins that the server has seen.</summary>
    IEnumerable<string> Logins => _server.Questions
        .Select(static question =>
            question.Headers.Split("\r\n").First(static line => line.StartsWith("nonce", StringComparison.OrdinalIgnoreCase)))
        .Distinct();

    public void Dispose()
    {
        _server.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Theory]
    [InlineData("")]
    [InlineData("[]")]
    [InlineData("null")]
    [InlineData("""{"userDet":{"name":"Player7"}}""")]
    public void Retries_of_a_first_login_create_only_one_account(string brokenAnswer)
    {
        _server.Answer = _ => brokenAnswer == "" ? null : (200, brokenAnswer);
        Start(game =>
        {
            game.Root.vdApiHandler.AddUser(static () => Assert.Fail("There is no account yet."));
            game.RunUntil(() => game.ShownAlerts.Count > 0);
            Assert.Equal("Alert_Unable_to_create_user", game.ShownAlerts[0].Description);
        });
        _server.Answer = static _ => (200, Account);
        Start(static game => AddUser(game));
        Start(static game =>
            Assert.Equal(("ann", "ann", true), (game.Session.UserID, game.Root.PlayerIdentity.Account, game.Root.PlayerIdentity.IsKnown)));
        Assert.Single(Logins);
    }

    [Theory]
    [InlineData("Identity.json", 0)]
    [InlineData("LocalDB/UserInfo.json", 1)]
    public void A_login_that_cannot_be_saved_shows_an_alert_and_creates_no_second_account(string file, int logins)
    {
        // The game writes to a temporary file first. It can't, because a folder has that file's name.
        var obstacle = Directory.CreateDirectory(Path.Combine(_folder, "GameDoc", $"{file}.new"));
        Start(game =>
        {
            game.Root.vdApiHandler.AddUser(static () => Assert.Fail("Nothing was saved."));
            game.RunUntil(() => game.ShownAlerts.Count > 0);
            Assert.Equal("Alert_Unable_to_save", game.ShownAlerts[0].Description);
            Assert.Equal(logins, _server.Questions.Count);
        });
        Start(game =>
        {
            var isAdded = false;
            game.Root.vdApiHandler.AddUser(() => isAdded = true);
            game.RunUntil(() => game.ShownAlerts.Count > 0);
            obstacle.Delete();
            game.ShownAlerts[0].CallBack!("try_again");
            game.RunUntil(() => isAdded);
        });
        Assert.Single(Logins);
    }

    [Fact]
    public void The_account_survives_the_loss_of_the_local_database()
    {
        Start(static game => AddUser(game));
        Directory.Delete(Path.Combine(_folder, "GameDoc", "LocalDB"), recursive: true);
        Start(static game => Assert.Equal("ann", game.Session.UserID));
    }

    [Theory]
    [InlineData("")]
    [InlineData("PK no archive")]
    public void A_damaged_configuration_is_downloaded_again_and_the_old_one_is_kept(string archive)
    {
        _server.Answer = question => (200, question.Path switch
        {
            "/users/gameStart.json" => """{"isLogin":1,"gameCode":"rimvale","version":2,"ctms":"1700000000000"}""",
            var path when path.Contains("login.json") => Account,
            _ => archive,
        });
        Start(game =>
        {
            game.Root.GameInfoFiles.RefineGameInfo(GameCatalogue.Load(game.Host.Files.Content.PathOf("config")).ToArchive().Zip);
            game.Session.userLocalDB.gameInfoVersion = "1";
            game.Root.InitVDOperations();
            for (var i = 1; i <= 2; i++)
            {
                game.RunUntil(() =>
                    game.ShownAlerts.Count > 0 && _server.Questions.Count(static question => question.Path.Contains("download")) == i);
                game.Host.RunFor(0.5f);
                game.Root.popupController.Object.Press("Try again");
                game.Host.RunFor(1);
            }
            Assert.Equal("1", game.Session.userLocalDB.gameInfoVersion);
            Assert.NotNull(game.Root.GameInfoFiles.LoadSavedData());
        });
    }

    [Theory]
    [InlineData("null")]
    [InlineData("{}")]
    [InlineData("""{"isLogin":true,"isLogin":true}""")]
    public void The_player_can_retry_the_start_after_an_invalid_first_response(string answer)
    {
        _server.Answer = _ => (200, answer);
        Start(static game =>
        {
            game.Root.InitVDOperations();
            game.RunUntil(() => game.ShownAlerts.Count > 0);
            Assert.Equal("try_again", Assert.Single(game.ShownAlerts[0].Buttons).Id);
        });
    }

    [Theory]
    [InlineData("""{"isLogin":true,"isGameVersionExists":"false","gameLink":"https://rimvale.example/"}""",
        "Alert_Download_Latest_Game_Rules", 1)]
    [InlineData("""{"isLogin":true,"isGameVersionExists":"false","gameLink":""}""", "Alert_Download_Latest_Game_Ask", 0)]
    public void A_forced_update_stops_the_start(string answer, string reason, int buttons)
    {
        _server.Answer = _ => (200, answer);
        Start(game =>
        {
            game.Root.InitVDOperations();
            game.RunUntil(() => game.ShownAlerts.Count > 0);
            var alert = Assert.Single(game.ShownAlerts);
            Assert.Equal((reason, buttons), (alert.Description.Text, alert.Buttons.Count));
            game.Host.RunFor(1);
            game.Root.ClearPopups();
            game.Host.RunFor(10);
            Assert.Empty(game.ShownAlerts);
            Assert.Single(_server.Questions);
        });
    }

    [Fact]
    public void During_maintenance_the_player_reads_why_and_can_try_again()
    {
        _server.Answer = static _ => (200, """{"isLogin":true,"serverDownAlert":"A goat ate the cable."}""");
        Start(game =>
        {
            game.Root.InitVDOperations();
            game.RunUntil(() => game.ShownAlerts.Count > 0);
            Assert.Equal("A goat ate the cable.", game.ShownAlerts[0].Description.Text);
            _server.Answer = question =>
                (200, question.Path.Contains("gameStart") ? """{"isLogin":1,"gameCode":"rimvale","ctms":"1700000000000"}""" : Account);
            game.Host.RunFor(0.5f);
            game.Root.popupController.Object.Press("Try again");
            game.RunUntil(() => _server.Questions.Any(static question => question.Path.Contains("download")));
        });
    }

    [Fact]
    public void The_player_can_start_again_if_the_server_does_not_respond()
    {
        _server.Wait = static _ => new TaskCompletionSource().Task;
        Start(static game =>
        {
            game.Root.InitVDOperations();
            game.Host.RunFor(7);
            Assert.Empty(game.ShownAlerts);
            game.Host.RunFor(3);
            game.Root.popupController.Object.Press("Try again");
            game.Host.RunFor(1);
            Assert.True(game.Root.IsDestroyed);
        });
    }

    [Fact]
    public void The_start_goes_on_by_itself_when_the_connection_is_back()
    {
        (_server.Ping, _server.Answer) = ("0", static _ => null);
        Start(game =>
        {
            game.Root.InitVDOperations();
            game.RunUntil(() => game.ShownAlerts.Count > 0);
            game.Host.RunFor(20);
            Assert.Equal("Alert_No_internet", Assert.Single(game.ShownAlerts).Description.Text);

            (_server.Ping, _server.Answer) = ("1", static question =>
                (200, question.Path.Contains("gameStart") ? """{"isLogin":1,"gameCode":"rimvale","ctms":"1700000000000"}""" : Account));
            game.RunUntil(() => _server.Questions.Any(static question => question.Path.Contains("download")));
        });
    }

    [Fact]
    public void A_slow_server_is_not_called_a_lost_connection_while_it_responds()
    {
        var response = new TaskCompletionSource();
        _server.Wait = _ => response.Task;
        _server.Answer = static question =>
            (200, question.Path.Contains("gameStart") ? """{"isLogin":1,"gameCode":"rimvale","ctms":"1700000000000"}""" : Account);
        Start(game =>
        {
            game.Root.InitVDOperations();
            WaitFor("gameStart");
            game.Host.RunFor(6);
            Respond();
            WaitFor("login");
            game.Host.RunFor(6);
            Assert.Empty(game.ShownAlerts);

            // The alert closes by itself, and the start goes on.
            game.Host.RunFor(3);
            Assert.Equal("Alert_No_internet", Assert.Single(game.ShownAlerts).Description.Text);
            Respond();
            WaitFor("download");
            game.Host.RunFor(1);
            Assert.Empty(game.ShownAlerts);

            void WaitFor(string step) => game.RunUntil(() => _server.Questions is [.., var last] && last.Path.Contains(step));
        });

        void Respond()
        {
            var last = response;
            response = new();
            last.SetResult();
        }
    }

    [Theory]
    [InlineData("https://rimvale.example/?a=1&b=\"2\"", true)]
    [InlineData("http://rimvale.example", true)]
    [InlineData("mailto:help@rimvale.example?subject=Hello", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("/usr/bin/true", false)]
    [InlineData("rimvale.example; reboot", false)]
    [InlineData("", false)]
    public async Task Only_web_and_mail_links_are_opened(string link, bool isOpened)
    {
        var opened = new List<Uri>();
        Assert.Equal(isOpened, await new RVNativeHelper { Browse = Browse }.OpenLink(link));
        Assert.Equal(isOpened, opened is [_]);

        Task<bool> Browse(Uri page)
        {
            opened.Add(page);
            return Task.FromResult(true);
        }
    }

    [Theory]
    [InlineData(200, "beta")]
    [InlineData(404, "rimvale")]
    public void Requests_use_the_configured_game_code_if_the_server_knows_it(int status, string expected)
    {
        _server.Answer = question => question.Path switch
        {
            "/users/gameStart.json" => (200, """{"isLogin":1,"gameCode":"rimvale","version":2,"ctms":"1700000000000"}"""),
            "/api/v2/production/beta/users/getTimeStamp.json" => (status, "{}"),
            _ => (200, Account),
        };
        Start(
            game =>
            {
                game.Root.InitVDOperations();
                if (status != 200)
                {
                    game.RunUntil(() => game.ShownAlerts.Count > 0);
                    Assert.Equal("Please_enter_valid_Gamecode.", game.ShownAlerts[0].Description);
                    game.Host.RunFor(0.5f);
                    game.Root.popupController.Object.Press("OK");
                }
                game.RunUntil(() => _server.Questions.Any(static question => question.Path.Contains("download")));
            },
            gameCode: "beta");
        Assert.All(
            _server.Questions.Where(static question => question.Path.Contains("login") || question.Path.Contains("download")),
            question => Assert.StartsWith($"/api/v2/production/{expected}/", question.Path));
    }

    static void AddUser(TestGame game)
    {
        var isAdded = false;
        game.Root.vdApiHandler.AddUser(() => isAdded = true);
        game.RunUntil(() => isAdded);
    }

    void Start(Action<TestGame> play, string gameCode = "")
    {
        using var game = new TestGame(
            new(_server.Address, $"{_server.Address}/graphql", "key") { GameCode = gameCode }, _folder,
            new() { Browse = static _ => Task.FromResult(true) });
        play(game);
    }
}
