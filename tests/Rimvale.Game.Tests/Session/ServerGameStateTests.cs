/*
 * Checks how the game talks to its server: how an update is written as a query, how answers,
 * refusals and outages reach the caller, and how a downloaded session ends up in the game's
 * objects. Apart from the test of the query text, the tests script the server by setting
 * `_game.Server.Answer`, which turns a question into a status code and a body. They then start
 * something on `serverGameState` and run the game until a callback, an alert or a changed value
 * shows the outcome. Replacing the answer halfway ends an outage or delivers a second session. The
 * private records at the end are the requests that are sent.
 */
using System.Text;
using static Rimvale.Rules.SERVER_UPDATE_REQUEST_TYPE;

namespace Rimvale.Game.Tests;

public sealed class ServerGameStateTests : IDisposable
{
    /// <summary>
    /// Several tests break or change this session by replacing pieces of its text, so those pieces
    /// must match it to the character, spaces included. If one no longer matches, the replacement
    /// does nothing and the test gets the unchanged session.
    /// </summary>
    static readonly string Session = Complete("""
        {"data":{
        "getTutorialInfo":{"sling_shot":true},
        "getBallsInfo":{"balls":[{"ball_id":"12","balls_count":3,"level":2}]},
        "getCardsInfo":{"cards":[{"card_id":"o14","cards_count":5}]},
        "getRewardBoxInfo":{"regularBoxes":[{"entity_id":"22","start_time":null}]},
        "specialBoxesInfo":{"specialBoxes":[]},
        "getRoomsInfo":{"rooms":[{"room_id":"22"}]},
        "getSpecialStats":{"leagueId":"0","available_video_ads":4,"cycles":[{"cycle_id":"a","win_count":2}]},
        "getDailyRewards":{"dailyrewards":[]},
        "getUserProfile":{"name":"Ann \"\\\nä","scores":{"coins":7,"trophies":-5},"stats":{"selected_ball_id":"12"},"profile_pic_colour":2},
        "getOfferData":{"offer":[{"entity_id":"o7"}]},
        "getQuestsInfo":{"quest":[]},
        "getDecksInfo":{"deck":[]},
        "getEventsInfo":{"events":[]},"getEventRun":{}}}
        """);

    /// <summary>
    /// xUnit creates an instance of the class for each test and each row of a theory, so questions,
    /// alerts and scripted answers don't carry over.
    /// </summary>
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Adds the parts of the session that no test here is about. They are empty, as for a player who has never used those features.
    /// </summary>
    static string Complete(string session) => session.Replace("""{"data":{""", """{"data":{""" + string.Concat(
        from part in typeof(SessionPartAttribute).Assembly.GetTypes()
        where part.IsDefined(typeof(SessionPartAttribute), inherit: false)
        let query = SessionPartAttribute.Of(part).Query
        where !session.Contains($"\"{query}\"")
        select $"\"{query}\":{{}},"));

    [Fact]
    public void The_query_of_an_update_contains_its_command_its_values_and_the_expected_response_fields()
    {
        // The values show how each type is written: a long and a float become quoted text, an enum
        // its number, and a list one text joined by commas. No value is given for f, so the query
        // leaves it out.
        var query = new QueryData(new Change(3, true, "say \"x\\\n", 4, 0.5f, g: TeamRole.Leader, h: ["o1", "o2"]));
        Assert.Equal("""{change(a:3,b:true,c:"say \u0022x\\\n",d:"4",e:"0.5",g:2,h:"o1,o2"){status,validationResult,version}}""",
            query.ConstructQuery());
        // A request without values keeps its empty parentheses. The price comes from the response
        // type Paid, ahead of the three fields that the query for Change asks for as well.
        Assert.Equal("{buy(){price,status,validationResult,version}}", new QueryData(new Purchase()).ConstructQuery());
        // Half of a surrogate pair, as a text field may leave it.
        Assert.Equal("\"a\\uFFFD\"", QueryData.Quote("a\ud83c"));
    }

    [Fact]
    public void A_button_that_sends_a_request_ignores_presses_until_the_response()
    {
        // Holds back the server's answer, so that the second press surely falls into the time of
        // waiting. The answer must run on another thread than the test, or the wait would never
        // end.
        using var gate = new ManualResetEventSlim();
        var answers = 0;
        _game.Server.Answer = _ =>
        {
            gate.Wait();
            return (200, """{"data":{"update":{"status":200}}}""");
        };
        var button = _game.Host.Scenes.Persistent.Root.Screen("Gifts")
            .ConfirmButton(Plain("Accept"), () => _game.Root.serverGameState.SendAndWait(new Change(), _ => answers++));
        button.Click();
        _game.Host.RunFor(2);
        // This press must be dropped, not kept for later: three presses lead to two questions in
        // all.
        button.Click();
        gate.Set();
        _game.RunUntil(() => answers == 1);
        // The callback has been called by now. A few more frames pass before the press that must
        // count again.
        _game.Host.RunFor(0.1f);
        button.Click();
        _game.RunUntil(() => answers == 2);
        Assert.Equal(2, _game.Server.Questions.Count);
    }

    /// <summary>
    /// A status of 200 counts as success both as a number and as text. Another status, no status,
    /// or a price that is missing or null gives null without an alert. Only the row with a false
    /// validationResult also raises the alert about a mismatched state, because Pay isn't marked as
    /// one that may be refused.
    /// </summary>
    [Theory]
    [InlineData("""{"price":3,"version":4,"status":200}""", 3, 0)]
    [InlineData("""{"price":3,"status":"200"}""", 3, 0)]
    [InlineData("""{"price":3,"status":500}""", null, 0)]
    [InlineData("""{"price":3}""", null, 0)]
    [InlineData("""{"price":null,"status":200}""", null, 0)]
    [InlineData("""{"status":200}""", null, 0)]
    [InlineData("""{"status":200,"validationResult":false}""", null, 1)]
    [InlineData("[]", null, 0)]
    public void An_update_returns_the_servers_response_or_null_if_it_failed(string result, int? price, int alerts)
    {
        // With three dollar signs, only triple braces insert a value. The row "[]" thus gives
        // {"data":{"update":[]}}. The result stands under "update" although the command is "pay",
        // so the response is read without regard to that name.
        _game.Server.Answer = _ => (200, $$$"""{"data":{"update":{{{result}}}}}""");
        // The price of Paid can't be null, so a null here means that there was no response object
        // at all.
        Assert.Equal(price, _game.Ask<Paid?>(tell => _game.Root.serverGameState.SendAndWait(new Pay(), tell))?.price);
        Assert.Equal(alerts, _game.ShownAlerts.Count(static alert => alert.AnalyticsId == "Alert_Game_State_Mismatched"));
    }

    [Fact]
    public void A_refused_purchase_returns_the_servers_response()
    {
        // The response has no price, which makes a Pay fail. A refusal of a request with
        // MayBeRefused must still come back, so that the caller can read why nothing was bought.
        _game.Server.Answer = _ => (200, """{"data":{"buy":{"status":200,"version":3,"validationResult":false}}}""");
        var answer = _game.Ask<Paid?>(tell => _game.Root.serverGameState.SendAndWait(new Purchase(), tell));
        Assert.Equal((false, 3), (answer!.validationResult, answer.version));
        Assert.Empty(_game.ShownAlerts);
    }

    [Fact]
    public void A_late_response_closes_the_alert_that_asks_to_try_again()
    {
        // The results of a match are in the match's scene, and the player can also wait there.
        _game.Host.Scenes.Add(GameScene.Name, static _ => { });
        _game.Root.LoadScene(RVConstants.SCENE.GAMEPLAY);
        _game.RunUntil(() => _game.Root.serverGameState.IsInMatch);
        var isAway = true;
        // The lambda reads isAway anew for each question, so changing the variable is enough to
        // bring the server back.
        _game.Server.Answer = _ => isAway ? (500, "") : (200, """{"data":{"update":{"price":3,"status":200}}}""");
        Paid? paid = null;
        _game.Root.serverGameState.SendAndWait(new Pay(), answer => paid = answer);
        _game.RunUntil(() => _game.ShownAlerts.Count > 0);
        isAway = false;
        // The test presses no button of the alert. The game must repeat the request by itself and
        // close the alert when the answer arrives.
        _game.RunUntil(() => _game.ShownAlerts.Count == 0);
        // Nothing is awaited in between, so the caller must have its answer by the time the alert
        // is gone.
        Assert.Equal(3, paid?.price);
    }

    [Fact]
    public void If_the_server_is_down_the_game_must_reload()
    {
        // Status 504 stands for maintenance and is handled unlike 500, after which the callback of
        // the same download is still called, with an empty text.
        _game.Server.Answer = _ => (504, "");
        _game.Root.serverGameState.DownloadGlobalLB(_ => Assert.Fail("The callback must not be called."));
        _game.RunUntil(() => _game.ShownAlerts.Count > 0);

        var alert = Assert.Single(_game.ShownAlerts);
        Assert.Equal(
            ("Alert_SERVER_DOWN", "Maintenance Break", "reload"),
            (alert.Description, alert.Title, Assert.Single(alert.Buttons)));
        // The alert is answered twice. The second answer must not start another reload, so exactly
        // one MainGameHandler may be left under the root.
        alert.CallBack!("reload");
        alert.CallBack!("");
        Assert.True(_game.Root.IsDestroyed);
        Assert.Single(_game.Host.Scenes.Persistent.Root.Children, static child => child.Name == nameof(MainGameHandler));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_maintenance_alert_appears_after_the_match_or_when_the_player_needs_the_server(bool asks)
    {
        // Both scenes are registered with nothing in them, so that they can be loaded without a
        // match being played.
        foreach (var scene in (string[])["MainMenu", GameScene.Name]) _game.Host.Scenes.Add(scene, static _ => { });
        _game.Root.LoadScene(RVConstants.SCENE.GAMEPLAY);
        _game.RunUntil(() => _game.Root.serverGameState.IsInMatch);
        _game.Server.Answer = static _ => (504, "");
        // Nobody waits for this update, so its failure is only noted in the outbox. The alert must
        // stay away for five more seconds of the match.
        _game.Root.serverGameState.UpdateGameState(new Pay());
        _game.RunUntil(() => _game.Root.Outbox.DeliveryFailure is not null);
        _game.Host.RunFor(5);
        Assert.Empty(_game.ShownAlerts);

        // The scene contains no match, so the game acts as if the match had ended.
        if (asks) _game.Root.serverGameState.SendAndWait(new Pay(), static _ => { });
        else _game.Root.LoadScene(RVConstants.SCENE.MAINMENU);
        _game.RunUntil(() => _game.ShownAlerts.Count > 0);
        Assert.Equal("Alert_SERVER_DOWN", Assert.Single(_game.ShownAlerts).Description);
    }

    /// <summary>
    /// The leaderboard may come as a text or as plain JSON, and both give the same text. If it is
    /// missing or null, the callback gets an empty text; after a failed request it gets that too,
    /// with an alert.
    /// </summary>
    [Theory]
    [InlineData(200, """{"data":{"a":{"leaderboardInfo":"[1]"}}}""", "[1]", 0)]
    [InlineData(200, """{"data":{"a":{"leaderboardInfo":[1]}}}""", "[1]", 0)]
    [InlineData(200, """{"data":{"a":{}}}""", "", 0)]
    [InlineData(200, """{"data":{"a":null}}""", "", 0)]
    [InlineData(500, "", "", 1)]
    public void The_callback_of_a_download_is_called_even_if_the_download_fails(int status, string body, string board, int alerts)
    {
        _game.Server.Answer = _ => (status, body);
        Assert.Equal(board, _game.Ask<string>(_game.Root.serverGameState.DownloadGlobalLB));
        Assert.Equal(alerts, _game.ShownAlerts.Count);
    }

    [Fact]
    public void All_of_the_players_data_is_read_and_the_start_is_completed_only_once()
    {
        var completed = 0;
        _game.Server.Answer = _ => (200, Session);
        _game.Root.serverGameState.InitiateSessionDownload(() => completed++);
        _game.RunUntil(() => completed > 0);

        var session = _game.Session;
        Assert.True(session.TutorialFinished(TutorialType.SLINGSHOT));
        // The server's ids are bare numbers, and the game puts an "o" before them: "12" becomes
        // "o12".
        Assert.Equal(("o12", 2), (session.selectedBallID, session.GetBallUpgradedLevelNumberWithId("o12")));
        // This card's id already has its "o" and stays as it is. The session gives no level for
        // it, so it gets level 1.
        Assert.Equal(("o14", 1), (session.SessionCardDetails[0].card_id, session.SessionCardDetails[0].level));
        Assert.Equal(("o22", ""), (session.RewardBoxes.regular[0].entity_id, session.RewardBoxes.regular[0].start_time));
        // The -5 trophies are raised to 0, and haptic, which the session doesn't mention, is on.
        Assert.Equal(("Ann \"\\\nä", 7, 0, true),
            (session.ProfileName, session.HudInfo.coins, session.HudInfo.trophies, session.UserProfile.haptic));
        Assert.True(_game.Root.offers.IsDone(new() { objectCode = "o7" }));
        Assert.Equal(2, session.SpecialStats.cycles[0].win_count);
        var (run, league) = (_game.Root.runTimeInfoHandler, _game.Root.league);
        // League "0" is read as "1", for the current league and the previous one alike.
        Assert.Equal(("1", "1", 4), (league.currentLeagueId, league.Known.previousLeagueID, run.avilableRewardVideoAds));
        Assert.Equal(run.profileColors[2], run.selectedProfileColor);

        // The session object from above is kept and must be updated in place. The previous league
        // stays "1" while the current one becomes "3".
        _game.Server.Answer = _ => (200, Session.Replace("\"coins\":7", "\"coins\":8").Replace("\"leagueId\":\"0\"", "\"leagueId\":\"3\""));
        _game.Root.serverGameState.DownloadUserSession();
        _game.RunUntil(() => session.HudInfo.coins == 8);
        Assert.Equal((1, "3", "1"), (completed, league.currentLeagueId, league.Known.previousLeagueID));
    }

    [Fact]
    public void A_computers_name_in_a_profile_is_replaced_by_the_type_of_computer()
    {
        _game.Server.Answer = static _ => (200, Session.Replace("\"name\":\"Ann", "\"device_name\":\"Anns-Laptop\",\"name\":\"Ann"));
        // Requests carry the name in Base64. Without the padding, it is found whether or not the
        // request writes the equals signs.
        var kind = Convert.ToBase64String(Encoding.UTF8.GetBytes(_game.Root.RVNativeHelper.DeviceName)).TrimEnd('=');
        // The second session has the old name again, like that of another account on the same computer.
        for (var session = 1; session <= 2; session++)
        {
            _game.Root.serverGameState.DownloadUserSession();
            // The count covers all questions so far, so it must be 1 after the first download and
            // 2 after the second: the game has to send the replacement again.
            _game.RunUntil(() => _game.Server.Questions.Count(question => question.Body.Contains(kind)) == session);
        }
    }

    /// <summary>
    /// The rows leave out a part, set it to null, put a number in place of a list, and set a value
    /// inside the profile to null. The first row removes the comma too, which keeps the JSON valid.
    /// </summary>
    [Theory]
    [InlineData("\"getDecksInfo\":{\"deck\":[]},", "")]
    [InlineData("\"getDecksInfo\":{\"deck\":[]}", "\"getDecksInfo\":null")]
    [InlineData("\"deck\":[]", "\"deck\":7")]
    [InlineData("\"scores\":{\"coins\":7,\"trophies\":-5}", "\"scores\":null")]
    public void An_incomplete_session_can_be_downloaded_again(string part, string broken)
    {
        var isCompleted = false;
        _game.Server.Answer = _ => (200, Session.Replace(part, broken));
        _game.Root.serverGameState.InitiateSessionDownload(() => isCompleted = true);
        _game.RunUntil(() => _game.ShownAlerts.Count > 0);
        Assert.False(isCompleted);

        _game.Server.Answer = _ => (200, Session);
        // The answer was replaced before this press, so the repeated download gets the whole
        // session and the start can complete.
        Assert.Single(_game.ShownAlerts).CallBack!("try_again");
        _game.RunUntil(() => isCompleted);
    }

    /// <summary>
    /// All values are optional, so a test can send the request with none of them. The parameters'
    /// names are the names in the query.
    /// </summary>
    [Update(REWARDBOX_TIMER_UPDATE, "change")]
    sealed record Change(int? a = null, bool? b = null, string? c = null, long? d = null, float? e = null, int? f = null,
        TeamRole? g = null, List<string>? h = null)
        : UpdateRequest;

    [Update(ON_PURCHASE_ITEM, "buy", MayBeRefused = true)]
    sealed record Purchase : UpdateRequest<Paid>;

    [Update(REWARDBOX_TIMER_UPDATE, "pay")]
    sealed record Pay : UpdateRequest<Paid>;

    /// <summary>
    /// A response without a price counts as failed, unless it refuses a request that may be
    /// refused.
    /// </summary>
    sealed record Paid(int price) : UpdateResult;
}
