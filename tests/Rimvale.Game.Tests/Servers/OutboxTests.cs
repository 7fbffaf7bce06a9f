/*
 * Tests the outbox, which keeps each change of the player's state as a numbered file until the
 * server has answered it. Rename queues an update without waiting, StubServer decides the response
 * and records each question, and the tests compare questions, waiting updates, files and alerts.
 * The server and the folder outlive a game, so a second game from Start finds the updates that the
 * first one left behind.
 */
namespace Rimvale.Game.Tests;

public sealed class OutboxTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;
    readonly StubServer _server = new();
    /// <summary>
    /// Tests replace this when they restart the game, and Dispose ends whichever game is current.
    /// </summary>
    TestGame _game;

    public OutboxTests() => _game = Start();

    string[] Files =>
        Directory.GetFiles(Path.Combine(_folder, "GameDoc", "Outbox")).Select(static file => Path.GetFileName(file)).ToArray();

    public void Dispose()
    {
        // The game goes first, because it may still send updates and use its files while it ends.
        _game.Dispose();
        _server.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Updates_arrive_in_order_even_when_the_game_ends()
    {
        _server.Answer = static _ => (200, StubServer.Done);
        var names = Enumerable.Range(0, 30).Select(static number => $"{number}").ToList();
        foreach (var name in names) Rename(name);
        // Stops after the first few of the 30 updates, so that the rest have to be delivered while
        // the game ends.
        _game.RunUntil(() => _server.Questions.Count > 5);
        // With the normal timeout, a slow machine couldn't send all of them.
        _game.Root.Outbox.ShutdownTimeout = TimeSpan.FromMinutes(1);
        // Ending the game sends what still waits, within the timeout set above.
        _game.Dispose();
        Assert.Equal(names, _server.Questions.Select(GetName));
        Assert.Empty(Files);
    }

    [Fact]
    public void An_update_without_a_response_is_sent_again_unchanged_even_after_a_restart()
    {
        // Null means that the request gets no response.
        _server.Answer = static _ => null;
        Rename("Ann");
        Rename("Ben");
        // Ben's update must wait behind Ann's, so these three or more questions are all attempts
        // to deliver Ann's.
        RunUntil(() => _server.Questions.Count > 2);

        Restart();
        _server.Answer = static _ => (200, StubServer.Done);
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        Assert.Equal("Ben", GetName(_server.Questions[^1]));
        // If the questions were Ann, Ann, Ann, Ben, the first three must share one body and one
        // nonce, also across the restart. The same nonce marks them as one update.
        Assert.Single(_server.Questions.SkipLast(1).Select(static question => (question.Body, GetNonce(question))).Distinct());
        Assert.Empty(Files);
    }

    [Theory]
    [InlineData(400, """{"errorDescription":"No."}""", true)]
    [InlineData(500, """{"errorDescription":"Ouch."}""", true)]
    [InlineData(200, """{"data":null,"errors":[]}""", true)]
    [InlineData(429, """{"errorDescription":"Later."}""", false)]
    [InlineData(503, """{"errorDescription":"Later."}""", false)]
    [InlineData(400, "<html>A firewall dislikes this", true)]
    [InlineData(502, "<html>Bad Gateway", false)]
    [InlineData(200, "<html>Sign in to this hotel", false)]
    public void Only_updates_that_the_server_will_never_accept_are_set_aside(int status, string reply, bool isSetAside)
    {
        _server.Answer = question => question.Body.Contains("Ann") ? (status, reply) : (200, StubServer.Done);
        Rename("Ann");
        Rename("Ben");
        // An update that is set aside empties the outbox. One that is kept would be retried
        // without end, so the tenth question about Ann ends the wait instead.
        RunUntil(() => _game.Root.Outbox.Waiting.Count == 0
            || _server.Questions.Count(static question => question.Body.Contains("Ann")) > 9);

        // When Ann's update is kept, Ben's stays behind it to preserve the order, which makes two.
        // When it is set aside, Ben's is delivered.
        Assert.Equal(isSetAside ? 0 : 2, _game.Root.Outbox.Waiting.Count);
        Assert.Equal(isSetAside ? ["000000001.json.1.aside"] : ["000000001.json", "000000002.json"], Files.Order());
        // The game shows a change that the server never made, so it must reload.
        Assert.Equal(isSetAside ? ["Alert_Game_State_Mismatched"] : [], _game.ShownAlerts.Select(static alert => alert.AnalyticsId));
    }

    [Fact]
    public void Updates_wait_while_a_login_page_blocks_everything()
    {
        // A web page with status 400 gets an update set aside in the test above, where the next
        // update succeeds. Here nothing gets through, so the refusal says nothing about this
        // update and it must be kept.
        _server.Answer = static _ => (403, "<html>Sign in to this hotel");
        Rename("Ann");
        RunUntil(() => _server.Questions.Count(static question => question.Body.Contains("Ann")) > 6);
        Assert.Single(_game.Root.Outbox.Waiting);

        _server.Answer = static _ => (200, StubServer.Done);
        RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        Assert.Empty(Files);
    }

    [Fact]
    public void If_the_server_refuses_several_updates_the_player_is_told_once_to_reload()
    {
        // Ann's and Eve's responses have status 200, but their content reports a refusal. Ben's
        // update between them must still be delivered.
        _server.Answer = static question => (200, GetName(question) == "Ben" ? StubServer.Done : StubServer.Done.Replace("true", "false"));
        foreach (var name in (string[])["Ann", "Ben", "Eve"]) Rename(name);
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        // Runs a little longer so that a second alert would have time to appear.
        _game.Host.RunFor(0.1f);
        Assert.Equal(["Ann", "Ben", "Eve"], _server.Questions.Select(GetName));
        Assert.Equal("reload", Assert.Single(Assert.Single(_game.ShownAlerts).Buttons));
    }

    [Fact]
    public void A_damaged_update_file_does_not_delay_other_updates()
    {
        _server.Answer = static _ => null;
        Rename("Ann");
        Rename("Ben");
        // The game must end before its file is overwritten, and the lone brace is not complete
        // JSON.
        _game.Dispose();
        File.WriteAllText(Path.Combine(_folder, "GameDoc", "Outbox", "000000001.json"), "{");

        _server.Answer = static _ => (200, StubServer.Done);
        _game = Start();
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        // Ann's update may have been sent before the damage, so only the last question is certain
        // to be Ben's.
        Assert.Equal("Ben", GetName(_server.Questions[^1]));
        Assert.Equal(["000000001.json.1.aside"], Files);
    }

    [Fact]
    public void A_player_can_retry_a_request_that_got_no_response()
    {
        _server.Answer = static _ => null;
        bool? answer = null;
        _game.Session.UpdateNewUserName("Ann", isTaken => answer = isTaken);
        // Waits for several attempts, because they must share a single alert.
        RunUntil(() => _game.ShownAlerts.Count > 0 && _server.Questions.Count > 3);
        var alert = Assert.Single(_game.ShownAlerts);

        _server.Answer = static _ => (200, StubServer.Done);
        alert.CallBack!("try_again");
        // An attempt that is already running may still fail, and the next one comes after a pause.
        RunUntil(() => answer is not null);
        Assert.True(answer);
    }

    [Fact]
    public void Only_requests_for_the_players_own_state_wait_until_all_updates_have_been_delivered()
    {
        // The callback below reads this variable at each question, so changing it later lets the
        // updates through.
        var isHeldUp = true;
        _server.Answer = question => question.Body.Contains("update")
            ? (isHeldUp ? 503 : 200, StubServer.Done)
            : (200, """{"data":{"get":{"leaderboardInfo":"[]"}}}""");
        Rename("Ann");
        // The outbox must have failed once before the next two requests show how each kind reacts.
        _game.RunUntil(() => _game.Root.Outbox.DeliveryFailure is not null);
        // The player's own state would lack the waiting change, so this fails without a question.
        // The leaderboard doesn't depend on that change and is still fetched.
        Assert.False(_game.Ask<bool>(_game.Root.serverGameState.DownloadSpecialStatsInfo));
        Assert.Equal("[]", _game.Ask<string>(_game.Root.serverGameState.DownloadGlobalLB));
        Assert.DoesNotContain(_server.Questions, static question => question.Body.Contains("getSpecialStats"));

        isHeldUp = false;
        // Delay the response until the player has changed their name. It lacks that change, so the game must ask again.
        var (isRead, renamed) = (false, new TaskCompletionSource());
        _server.Wait = question => question.Body.Contains("getSpecialStats") ? renamed.Task : null;
        _game.Root.serverGameState.DownloadSpecialStatsInfo(_ => isRead = true);
        // The question must reach the server before the name changes, or its response wouldn't be
        // out of date.
        _game.RunUntil(() => _server.Questions[^1].Body.Contains("getSpecialStats"));
        Rename("Ben");
        renamed.SetResult();
        _game.RunUntil(() => isRead);
        // The first response is discarded because of the change to Ben, and the second one counts.
        Assert.Equal(2, _server.Questions.Count(static question => question.Body.Contains("getSpecialStats")));
    }

    static string GetName(Question question) => question.Body.Split("\\u0022")[1];

    /// <summary>
    /// Returns the whole header line, which is enough for comparison, and throws if there is no
    /// nonce. Header names ignore case.
    /// </summary>
    static string GetNonce(Question question) =>
        question.Headers.Split("\r\n").First(static line => line.StartsWith("nonce", StringComparison.OrdinalIgnoreCase));

    TestGame Start()
    {
        var game = new TestGame(new(_server.Address, $"{_server.Address}/graphql", "key"), _folder);
        game.PretendToBeSignedIn();
        return game;
    }

    void Restart()
    {
        // The old game must end before the new one opens the same folder.
        _game.Dispose();
        _game = Start();
    }

    /// <summary>Changes the player's name without waiting for the response.</summary>
    void Rename(string name) => _game.Root.serverGameState.UpdateGameState(new UpdateProfileRequest(name: name));

    /// <summary>Runs long frames until a condition is met, so that the pauses before retries pass quickly.</summary>
    void RunUntil(Func<bool> condition) => _game.RunUntil(() =>
    {
        // The frame runs before the check, each time the condition is evaluated.
        _game.Host.Frame(10);
        return condition();
    });
}
