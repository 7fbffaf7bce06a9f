/*
 * Plays whole features against a real server while the proxy's Spoil callback replaces chosen
 * responses. A callback that returns a status and body spoils the response, and one that returns
 * null leaves it alone. The tests then check that the game still ends up with the right state.
 * Most call Leave and compare what the game shows before and after it, reading Root from _served
 * again instead of from a captured local.
 */
namespace Rimvale.Game.Tests;

/// <summary>Whole features with a real server, behind a proxy that replaces its responses with errors.</summary>
public sealed class BadConnectionTests : IDisposable
{
    readonly ServedGame _served = new(isBehindProxy: true);

    public void Dispose() => _served.Dispose();

    /// <summary>
    /// Several of these have status 200, so the status alone can't tell the game that its request
    /// succeeded. One is even well-formed JSON that reports success but holds none of the requested
    /// data.
    /// </summary>
    public static TheoryData<int, string> Spoilings => new()
    {
        { 200, "" },
        { 200, "<html>Sign in to this hotel" },
        { 200, """{"status":"success"}""" },
        { 400, "Bad Request" },
        { 502, "<html>Bad Gateway" },
        { 503, "" },
        { 504, "" },
    };

    [Theory]
    [MemberData(nameof(Spoilings))]
    public void A_team_is_created_and_paid_for_once_even_if_a_proxy_replaces_the_response(int status, string body)
    {
        // The balance must cover TeamRules.Price, and a known start makes a second payment visible
        // in the difference.
        _served.Change("json_set(state, '$.profile.scores.coins', 5000)");
        var (root, attempts) = (_served.Root, 0);
        // The && counts only requests that create a team. The first makes attempts 1 and is
        // spoiled, and the second makes it 2 and gets its real response.
        _served.Proxy!.Spoil = request => request.Contains("clans/create") && ++attempts == 1 ? new(status, body) : null;
        Assert.True(_served.Game.Ask<bool>(answered => root.teamAPIHandler.CreateTeam("Goats", 0, "Never", TeamType.Open, "01", answered)));

        // Two requests were sent but the price is missing only once, so the repeated request
        // didn't pay again.
        Assert.Equal((2, 5000 - TeamRules.Price), (attempts, root.gameSessionManager.HudInfo.coins));
        _served.Leave();
        Assert.Equal(("Goats", 5000 - TeamRules.Price),
            (_served.Root.runTimeInfoHandler.currentClanName, _served.Root.gameSessionManager.HudInfo.coins));
    }

    [Theory]
    [MemberData(nameof(Spoilings))]
    public void A_new_player_name_is_saved_even_if_a_proxy_replaces_the_first_responses(int status, string body)
    {
        var (root, attempts) = (_served.Root, 0);
        // Attempts 1 and 2 are spoiled, and from the third on the real responses arrive. The
        // counter covers every GraphQL request, not only the one with the name.
        _served.Proxy!.Spoil = request => request.Contains("/graphql") && ++attempts < 3 ? new(status, body) : null;
        root.gameSessionManager.UpdateNewUserName("Ann", static _ => { });
        _served.Game.RunUntil(() => root.Outbox.Waiting.Count == 0);
        // A spoiled response must neither make the game believe that its state differs from the
        // server's nor that the server is down.
        Assert.DoesNotContain(_served.Game.ShownAlerts, static alert =>
            alert.AnalyticsId is "Alert_Game_State_Mismatched" or "Alert_SERVER_DOWN");
        _served.Leave();
        Assert.Equal("Ann", _served.Root.gameSessionManager.ProfileName);
    }

    /// <param name="isClosed">Whether the game is closed before the connection returns.</param>
    [Theory]
    [InlineData("event", false)]
    [InlineData("event", true)]
    [InlineData("streak", false)]
    [InlineData("streak", true)]
    public void A_win_without_a_connection_brings_its_prize_after_the_event_or_streak_has_ended(string kind, bool isClosed)
    {
        // Begin on the last evening of an event, and a few minutes before the win streak's period ends.
        _served.Pass(new DateTimeOffset(2027, 1, 14, 20, 0, 0, TimeSpan.Zero) - _served.Now);
        // These locals come from the game before it goes offline, and Prepare still uses them for
        // the event's court and code.
        var events = _served.Root.specialEventsManager!;
        var duels = events.RunningEvents.First(static streak => streak.IsAgainstOthers);
        if (kind == "event") Assert.True(_served.Game.Ask<bool>(answered => events.Join(duels, answered)));
        else _served.Pass(DateTimeOffset.FromUnixTimeSeconds(_served.Root.winStreak.Progress.PeriodEnd).AddMinutes(-10) - _served.Now);
        // The third win brings the event's first prize, and the streak's second one.
        for (var win = 1; win < 3; win++) _served.Play(hasWon: true, Prepare());
        // Two wins have reached the server by now, and this third one is played offline. Three
        // days later both the event and the streak's period are over.
        _served.PlayOffline(hasWon: true, Prepare(), TimeSpan.FromDays(3), isClosed);

        // The loop above and the offline match make three wins, so the prize to wait for has
        // number 3 in both cases, and only its reason differs.
        _served.Game.RunUntil(() => _served.Root.OwedRewards.Waiting.Any(prize =>
            (prize.reason, prize.number) == (kind == "event" ? OwedFor.Event : OwedFor.WinStreak, 3)));
        Assert.False(_served.Game.Session.IsToldToReload);
        // The wins and boxes that the game shows now must be the same after leaving, or the server
        // would have recorded something else.
        var known = Describe();
        _served.Leave();
        Assert.Equal(known, Describe());

        CurrentMatch Prepare()
        {
            // Root is read on each call, so each match is prepared with the game that is current
            // at that time.
            var (root, court) = (_served.Root, _served.Root.rgVDDataHolder.itemListInfo[0]);
            return kind != "event" ? new MatchPreparation(root).PrepareDuel(court)
                : new MatchPreparation(root).PrepareDuel(RGStreak.MakeCourt(court), events.GetGameStartParametersForKey(duels.code!));
        }

        string Describe() => $"{_served.Root.winStreak.Wins} {RewardBoxesTests.Describe(_served.Game)}";
    }

    [Theory]
    [InlineData(503, "")]
    [InlineData(200, "<html>Sign in to this hotel")]
    public void A_box_that_became_ready_while_the_window_was_minimised_can_be_opened_for_free(int status, string body)
    {
        _served.Play(hasWon: true);
        var boxes = _served.Root.rewardBoxes;
        var box = boxes.GetBox(1)!;
        boxes.StartBox(box);
        var time = TimeSpan.FromDays(1);

        // Only requests for the time are spoiled, so the game must judge the box without a fresh
        // server time.
        _served.Proxy!.Spoil = request => request.Contains("getTimeStamp") ? new(status, body) : null;
        _served.StayAway(time);
        Assert.Equal((BOX_STATUS.OPEN, 0), (boxes.GetStatus(box), boxes.GetPrice(box)));
        // Three requests show that the game keeps asking after failures instead of giving up after
        // the first.
        _served.Game.RunUntil(() => _served.Proxy.Requests.Count(static request => request.Contains("getTimeStamp")) == 3);

        // The server's clock is stopped in this test, so the game's clock is ahead until it gets the server's time.
        _served.Proxy.Spoil = static _ => null;
        _served.Game.RunUntil(() =>
        {
            // The game pauses before it asks again. On a busy machine, the last response may arrive late, and the pause begin only then.
            _served.Game.Host.RunFor(1);
            // The game's clock was about a day, or 86400 seconds, ahead. Less than 30 seconds
            // ahead means that it has taken over the server's time.
            return _served.Root.serverTimer.ServerTimeStamp < _served.Now.ToUnixTimeSeconds() + 30;
        });
    }
}
