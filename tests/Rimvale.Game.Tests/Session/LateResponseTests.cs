namespace Rimvale.Game.Tests;

/// <summary>Changes whose response comes so late that the player stops waiting for it, with a real server behind a proxy.</summary>
public sealed class LateResponseTests : IDisposable
{
    const int Gems = 5000;

    readonly ServedGame _served = new(isBehindProxy: true);
    readonly TaskCompletionSource _arrival = new();

    MainGameHandler Root => _served.Root;

    public void Dispose()
    {
        _arrival.TrySetResult();
        _served.Dispose();
    }

    [Theory]
    [InlineData("box", false)]
    [InlineData("box", true)]
    [InlineData("event", false)]
    [InlineData("event", true)]
    [InlineData("calendar", false)]
    [InlineData("calendar", true)]
    public void What_the_player_stopped_waiting_for_is_paid_and_given_once(string what, bool isRestarted)
    {
        _served.Change($"json_set(state, '$.profile.scores.cash', {Gems})");
        _served.Settle();
        _served.Proxy!.Spoil = request => request.Contains("/graphql") ? new(200) { Until = _arrival.Task } : null;
        var paid = 0;
        var answers = new List<bool>();
        // The first press waits for its own change, the second one for the same.
        for (var press = 1; press <= 2; press++)
        {
            paid = Start(what, answers.Add);
            Assert.True(Root.Holds.TouchLock.IsTaken);
            StopWaiting();
            Assert.Equal((press, false, false), (answers.Count, answers[^1], Root.Holds.TouchLock.IsTaken));
            // The player can't spend the same gems on something else.
            Assert.Equal(Gems - paid, Root.gameSessionManager.HudInfo.cash);
        }

        if (isRestarted) _served.Kill();
        _arrival.SetResult();
        _served.Settle();
        _served.Game.Host.RunFor(1);
        Assert.Equal(2, answers.Count);
        Assert.Empty(_served.Game.ShownAlerts);
        // The rewards can include a few gems.
        Assert.InRange(Root.gameSessionManager.HudInfo.cash, Gems - paid, Gems - paid + 30);
        var known = Describe();
        _served.Leave();
        Assert.Equal(known, Describe());

        string Describe() => $"{RewardBoxesTests.Describe(_served.Game)}\n{Root.Calendar.Today.is_claimed} {Root.events.Run.match_id}";
    }

    void StopWaiting()
    {
        // The change is only sent when the check of the connection has succeeded.
        var check = Root.InternetValidator.ForceCheckInternetReachability();
        _served.Game.RunUntil(() => check.IsCompleted);
        _served.Game.Host.RunFor(5);
        _served.Answer("Later");
    }

    /// <summary>Lets the player want something for which they must wait. Returns its price in gems.</summary>
    int Start(string what, Action<bool> answered)
    {
        switch (what)
        {
            case "box":
                var box = Root.Managers!.storeManager.GetRows().SelectMany(static row => row.Tiles).First(static tile =>
                    tile is { Category: VDConstants.STORE_BOXES_CATEGORY, Currency: SG_COST_TYPE.CASH });
                Root.Managers.storeManager.Buy(box, answered);
                return box.Price;
            case "event":
                var streak = Root.specialEventsManager!.RunningEvents.First(static streak => !streak.IsAgainstOthers);
                Root.specialEventsManager.OpenSpecialEvent(streak.code!, answered);
                return streak.cost;
            default:
                Root.Calendar.Claim(isDoubled: false, answered);
                return 0;
        }
    }

    [Fact]
    public void A_player_whose_gems_are_in_a_pending_purchase_waits_for_it_instead_of_buying_gems()
    {
        _served.Change("json_set(state, '$.profile.scores.cash', 45)");
        _served.Settle();
        _served.Proxy!.Spoil = request => request.Contains("/graphql") ? new(200) { Until = _arrival.Task } : null;
        var answers = new List<bool>();
        Assert.Equal(40, Start("box", answers.Add));
        StopWaiting();
        Start("box", answers.Add);
        Assert.Equal((5, true, true),
            (Root.gameSessionManager.HudInfo.cash, Root.Holds.TouchLock.IsTaken, answers is [false, false]));
        _arrival.SetResult();
        _served.Game.RunUntil(() => _served.Game.Host.Find<BoxRewardsAnimationPanel>() is not null);
        _served.Settle();
        _served.Game.Host.RunFor(1);
        Assert.Null(_served.Game.Host.Find<StoreOutOfPanelInfo>());
        Assert.Equal(2, answers.Count);
    }

    [Theory]
    [InlineData("""{"status":200,"validationResult":false}""", 40)]
    [InlineData("""{"status":200,"rewardDetails":""}""", 10)]
    public void The_price_of_a_late_purchase_returns_only_if_the_server_refuses_it(string result, int left)
    {
        using var game = new TestGame();
        game.Session.HudInfo.cash = 40;
        game.Server.Answer = _ =>
        {
            _arrival.Task.Wait();
            return (200, $$$"""{"data":{"it":{{{result}}}}}""");
        };
        var shown = new List<long>();
        game.Session.onHudValuesChanged.Add(() => shown.Add(game.Session.HudInfo.cash));
        game.Root.serverGameState.SendAndWait(
            new PurchaseDealRequest("paid1", false, 1, 30), (Granted _) => game.Session.UpdateHUDValues(0, 30, 0, isDeduction: true),
            static _ => { }, (SG_COST_TYPE.CASH, 30));
        game.RunUntil(() => game.Root.Outbox.Waiting.Count > 0);
        game.Host.RunFor(6);
        game.Root.popupController.Object.Press("Later");
        game.RunUntil(() => shown is [10]);
        _arrival.SetResult();
        game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
        game.Host.RunFor(1);
        Assert.Equal((left, left), (game.Session.HudInfo.cash, shown[^1]));
    }

    [Fact]
    public void The_fee_of_an_event_match_that_never_began_is_given_back_when_another_event_replaces_it()
    {
        _served.Change($"json_set(state, '$.profile.scores.cash', {Gems})");
        // Two events that are played alone run on this day.
        _served.Pass(new DateTimeOffset(2027, 3, 28, 12, 0, 0, TimeSpan.Zero) - _served.Now);
        _served.Leave();
        var alone = Events.RunningEvents.Where(static streak => !streak.IsAgainstOthers).ToList();
        var (first, second) = (alone[0].code!, alone[1].code!);
        // The server accepts the entry, but the game is closed before the match begins.
        Root.serverGameState.UpdateGameState(new EventEntryRequest("o85", event_id: first, gems: alone[0].cost));
        _served.Leave();
        Assert.Equal((0, Gems - alone[0].cost), (GetFee(first), Root.gameSessionManager.HudInfo.cash));

        _served.Game.Host.Scenes.Add(GameScene.Name, static _ => { });
        foreach (var entries in (int[])[1, 2])
        {
            Assert.True(_served.Game.Ask<bool>(answered => Events.OpenSpecialEvent(second, answered)));
            // The first match of the second event has begun, so it isn't given back.
            Assert.Equal(Gems - entries * alone[1].cost, Root.gameSessionManager.HudInfo.cash);
        }
        Assert.Equal(alone[0].cost, GetFee(first));
        var known = Root.gameSessionManager.HudInfo;
        _served.Leave();
        Assert.Equal(known, Root.gameSessionManager.HudInfo);

        int GetFee(string code) => Events.GetFee(Events.Events[code]);
    }

    SpecialEventsManager Events => Root.specialEventsManager!;

    [Fact]
    public void Rewards_that_arrive_during_a_match_are_shown_in_the_menu()
    {
        var host = _served.Game.Host;
        foreach (var scene in (string[])["MainMenu", GameScene.Name]) host.Scenes.Add(scene, static _ => { });
        Root.LoadScene(RVConstants.SCENE.GAMEPLAY);
        _served.Game.RunUntil(() => Root.serverGameState.IsInMatch);
        var coins = Root.gameSessionManager.HudInfo.coins;
        RewardScreen.Give(Root, new() { coins = 7 }, "quest_claim");
        host.RunFor(1);
        Assert.Equal(coins + 7, Root.gameSessionManager.HudInfo.coins);
        Assert.Null(host.Find<RewardScreen>());

        Root.LoadScene(RVConstants.SCENE.MAINMENU);
        _served.Game.RunUntil(() => host.Find<RewardScreen>() is not null);
    }

    [Fact]
    public void A_free_box_stays_where_it_is_if_the_player_does_not_wait_for_its_contents()
    {
        var boxes = Root.rewardBoxes;
        _served.Settle();
        _served.Proxy!.Spoil = static request => request.Contains("/graphql") ? new(503, "", ReachesServer: false) : null;
        _served.Pass(TimeSpan.FromDays(2));
        var popups = _served.GetPopups();
        Assert.True(BoxRewardsAnimationPanel.Open(Root, boxes.FreeBoxes[0]));
        _served.Game.Host.RunFor(2);
        popups.FindBelow<BoxRewardsAnimationPanel>()!.OnPointerDown(null!);
        _served.Game.Host.RunFor(2);
        popups.Press("Later");
        _served.Game.Host.RunFor(1);
        Assert.Null(popups.FindBelow<BoxRewardsAnimationPanel>());
        Assert.Equal((BOX_STATUS.OPEN, 0), (boxes.GetStatus(boxes.FreeBoxes[0]), _served.Game.ShownAlerts.Count));

        _served.Proxy.Spoil = static _ => null;
        var coins = Root.gameSessionManager.HudInfo.coins;
        Assert.True(BoxRewardsAnimationPanel.Open(Root, boxes.FreeBoxes[0]));
        _served.Game.RunUntil(() => Root.gameSessionManager.HudInfo.coins > coins);
        _served.Settle();
        var known = Root.gameSessionManager.HudInfo;
        _served.Leave();
        Assert.Equal(known, Root.gameSessionManager.HudInfo);
    }

    [Fact]
    public void Free_boxes_are_filled_each_morning_although_the_game_wakes_up_before_the_server_has_filled_them()
    {
        var boxes = Root.rewardBoxes;
        for (var night = 0; night < 3; night++)
        {
            _served.Sleep(TimeSpan.FromHours(8));
            var requests = CountRequests();
            _served.Game.RunUntil(() => !boxes.FreeBoxes.Any(boxes.IsUnfilled));
            Assert.InRange(CountRequests() - requests, 1, 3);
            while (boxes.ReadyFreeBoxes > 0) Assert.True(boxes.OpenBox(boxes.FreeBoxes[0], static _ => { }));
            // The two new boxes fill one after the other, so only one countdown has begun.
            Assert.Equal(night + 1, _served.Game.Events.Count(static what => what.Contains("PelloraBoxStart")));
            // The next countdown only runs when the server has confirmed it.
            var next = boxes.GetSecondsLeft(boxes.FreeBoxes[0]);
            _served.Game.RunUntil(() => boxes.GetSecondsLeft(boxes.FreeBoxes[0]) < next);
        }

        int CountRequests() => _served.Proxy!.Requests.Count(static request => request.Contains("specialBoxesInfo"));
    }
}
