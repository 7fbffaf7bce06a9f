namespace Rimvale.Game.Tests;

/// <summary>Whole features with a real server, behind a proxy that replaces its responses with errors.</summary>
public sealed class BadConnectionTests : IDisposable
{
    readonly ServedGame _served = new(isBehindProxy: true);

    public void Dispose() => _served.Dispose();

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
        _served.Change("json_set(state, '$.profile.scores.coins', 5000)");
        var (root, attempts) = (_served.Root, 0);
        _served.Proxy!.Spoil = request => request.Contains("clans/create") && ++attempts == 1 ? new(status, body) : null;
        Assert.True(_served.Game.Ask<bool>(answered => root.teamAPIHandler.CreateTeam("Goats", 0, "Never", TeamType.Open, "01", answered)));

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
        _served.Proxy!.Spoil = request => request.Contains("/graphql") && ++attempts < 3 ? new(status, body) : null;
        root.gameSessionManager.UpdateNewUserName("Ann", static _ => { });
        _served.Game.RunUntil(() => root.Outbox.Waiting.Count == 0);
        Assert.DoesNotContain(_served.Game.ShownAlerts, static alert =>
            alert.AnalyticsId is "Alert_Game_State_Mismatched" or "Alert_SERVER_DOWN");
        _served.Leave();
        Assert.Equal("Ann", _served.Root.gameSessionManager.ProfileName);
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

        _served.Proxy!.Spoil = request => request.Contains("getTimeStamp") ? new(status, body) : null;
        _served.StayAway(time);
        Assert.Equal((BOX_STATUS.OPEN, 0), (boxes.GetStatus(box), boxes.GetPrice(box)));
        _served.Game.RunUntil(() => _served.Proxy.Requests.Count(static request => request.Contains("getTimeStamp")) == 3);

        // The server's clock is stopped in this test, so the game's clock is ahead until it gets the server's time.
        _served.Proxy.Spoil = static _ => null;
        _served.Game.Host.RunFor(60);
        _served.Game.RunUntil(() => _served.Root.serverTimer.ServerTimeStamp < _served.Now.ToUnixTimeSeconds() + 30);
    }
}
