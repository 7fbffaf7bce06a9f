using System.Globalization;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

/// <summary>Tests of the boxes on the home screen, their details and their opening, while the server can't be reached.</summary>
public sealed class BoxScreensTests : IDisposable
{
    static readonly RG_VDDataHolder Configuration =
        RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(Path.Combine(HostOptions.Headless.ContentFolder, "config")).ToArchive().Zip);

    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));
    readonly MainGameHandler _game;
    readonly SimulatedInput _input;

    public BoxScreensTests()
    {
        _game = MainGameHandler.Open(_host, new("http://127.0.0.1:9", "http://127.0.0.1:9/graphql", ""));
        _game.InstallConfiguration(Configuration);
        _game.IntializeAllManagers();
        _game.gameSessionManager.Rooms = [new() { room_id = Configuration.itemListInfo[0].ID }];
        _game.gameSessionManager.SetMaxUnlockedCourt();
        _game.gameSessionManager.HudInfo.cash = 30;
        MainMenuManager.Register(_host);
        _input = new(_host);
    }

    StoreOutOfPanelInfo? Missing => RVPopupCanvas.Of(_host).Object.FindBelow<StoreOutOfPanelInfo>();

    BoxRewardsAnimationPanel? Opening => RVPopupCanvas.Of(_host).Object.FindBelow<BoxRewardsAnimationPanel>();

    BoxInfoUIHandler? Details => RVPopupCanvas.Of(_host).Object.FindBelow<BoxInfoUIHandler>();

    SceneObject Home => _host.Find<RimvaleSeasonsHandler>()!.Object;

    long Now => _game.serverTimer.ServerTimeStamp;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Box_slots_show_what_to_do_next_and_change_when_a_countdown_ends()
    {
        Hold(Box(1, "o278", hours: 3), Box(3, "o279", hours: 8));
        Assert.Equal(["Tap to start", "Win a match", "8h", ""], Slots());

        _game.rewardBoxes.StartBox(_game.rewardBoxes.GetBox(3)!);
        _host.RunFor(0.1f);
        Assert.Equal(["3h", "Win a match", "8h 50", ""], Slots());

        // Pretend that the server confirmed a start almost 8 hours ago, so that 3 seconds are left.
        var boxes = _game.gameSessionManager.RewardBoxes.regular;
        boxes[1] = boxes[1] with { start_time = Text(Now - 8 * 3600 + 3) };
        _host.RunFor(1.5f);
        Assert.StartsWith("1s", Slots()[2], StringComparison.Ordinal);
        _host.RunFor(2);
        Assert.Equal(["Tap to start", "Win a match", "Open!", ""], Slots());

        string[] Slots() =>
        [
            .. Enumerable.Range(1, 4).Select(slot =>
                string.Join(' ', Home.Find($"Slot{slot}")!.Texts().Where(text => text.Length > 1 || !char.IsDigit(text[0])))),
        ];
    }

    [Fact]
    public void The_countdown_of_a_box_can_be_started_and_skipped_for_gems_if_the_player_has_enough()
    {
        Hold(Box(1, "o278", hours: 3), Box(2, "o281", hours: 24));
        Tap(1);
        Details!.Object.Press("Start");
        _host.RunFor(0.5f);
        Assert.Equal(BOX_STATUS.TIMER_RUNNING, _game.rewardBoxes.GetStatus(_game.rewardBoxes.GetBox(1)));
        GoBack();

        Tap(2);
        Details!.Object.Press("Open now");
        _host.RunFor(1);
        Assert.NotNull(Missing);
        GoBack();
        GoBack();

        Tap(1);
        Details!.Object.Press("Open now");
        _host.RunFor(1);
        _host.Scenes.Persistent.Root.Press("Yes");
        _host.RunFor(2);
        Assert.Null(Details);
        Assert.NotNull(Opening);
        Assert.Null(_game.rewardBoxes.GetBox(1));
        // The price was 24 gems, and the box contained 20.
        Assert.Equal(26, _game.gameSessionManager.HudInfo.cash);
    }

    [Fact]
    public void Each_tap_on_an_opened_box_shows_the_next_reward_and_the_last_tap_shows_them_all()
    {
        Hold(Box(1, "o280", hours: 0));
        var coins = _game.gameSessionManager.HudInfo.coins;
        Tap(1);
        List<string> seen = [];
        for (var taps = 0; taps < 6; taps++)
        {
            _host.RunUntil(_input.Tap(new(900, 500)));
            _host.RunFor(2.2f);
            seen.Add(Opening!.Object.Find("Reveal")?.Texts().First(static text => text.Length > 1) ?? "all");
        }
        Assert.Equal(["120", "20", "Valley Cheese", "Magnet", "UFO", "all"], seen);
        // The back key doesn't close this screen, only Continue does.
        GoBack();
        Assert.NotNull(Opening);
        Assert.Equal(coins + 120, _game.gameSessionManager.HudInfo.coins);

        Opening!.Object.Press("Continue");
        _host.RunFor(1);
        Assert.Null(Opening);
        Assert.True(_host.Find<MainMenuManager>()!.IsIdleAtHome);
    }

    [Theory]
    [InlineData("o277", 1)]
    [InlineData("o278", 176)]
    [InlineData("o279", 12)]
    [InlineData("o280", 133)]
    [InlineData("o281", 309)]
    public void Random_taps_never_block_the_way_out_of_an_opened_box(string type, int seed)
    {
        var random = new Random(seed);
        Hold(Box(1, type, hours: 0));
        Tap(1, seconds: 0);
        var opening = Opening!;
        for (var taps = 0; taps < 60 && !opening.IsDestroyed; taps++)
        {
            _host.RunUntil(_input.Tap(new(random.Next(100, 1800), random.Next(40, 1000))));
            _host.RunFor(random.NextSingle() * 0.2f);
            // Close the details of a reward, if a tap has opened them.
            if (taps % 7 == 6) _input.Strike(Key.Back);
        }
        // After the random taps, the player must be able to leave the screen, even from an alert above the details of a reward.
        for (var steps = 0; steps < 10 && !opening.IsDestroyed; steps++)
        {
            _host.RunFor(2.2f);
            // If a tap has bought something, touches are blocked until the game knows that there is no connection. That takes real time.
            Assert.True(SpinWait.SpinUntil(IsFree, TimeSpan.FromMinutes(1)));
            if (_game.popupController.CurrentAlertInfo is { } alert) _host.Scenes.Persistent.Root.Press(_game.GetText(alert.Buttons[0].Id));
            else if (RVPopupCanvas.Of(_host).Object.FindBelow<DetailsPanel>() is not null) GoBack();
            else if (!opening.IsDestroyed) opening.Object.Press("Continue");
        }
        _host.RunFor(1);
        Assert.True(opening.IsDestroyed);

        bool IsFree()
        {
            _host.Frame(0.01f);
            return !_game.Holds.TouchLock.IsTaken;
        }
    }

    [Fact]
    public void A_box_can_be_opened_and_closed_with_the_Enter_key_alone()
    {
        Hold(Box(1, "o280", hours: 0));
        Tap(1);
        for (var strokes = 0; strokes < 12 && Opening is { IsClosing: false }; strokes++)
        {
            _input.Strike(Key.Enter);
            _host.RunFor(2.2f);
            Assert.Null(_host.Find<BallinfoPanel>() ?? (object?)_host.Find<CardInfoPanel>());
        }
        Assert.True(Opening is null or { IsClosing: true });
    }

    [Fact]
    public void The_Enter_key_starts_the_countdown_of_a_locked_box()
    {
        Hold(Box(1, "o278", hours: 3));
        _host.Focus.Show(Home.Find("Slot1")!.FindBelow<Button>()!);
        for (var strokes = 0; strokes < 2; strokes++)
        {
            _input.Strike(Key.Enter);
            _host.RunFor(1);
        }
        Assert.Equal(BOX_STATUS.TIMER_RUNNING, _game.rewardBoxes.GetStatus(_game.rewardBoxes.GetBox(1)));
        // The next button replaces the pressed one and takes over the focus.
        Assert.Same(Details!.MainButton, _host.Focus.Current);
    }

    [Fact]
    public void A_tapped_box_opens_when_its_contents_arrive()
    {
        Hold();
        var screen = BoxRewardsAnimationPanel.Open(_game, new("o277", null));
        _host.RunFor(1);
        _host.RunUntil(_input.Tap(new(900, 500)));
        _host.RunFor(3);
        Assert.Null(screen.Object.Find("Reveal"));
        Assert.Contains("Later", screen.Object.Texts());
        screen.Fill([new(SG_REWARD_TYPE.COINS, "", 70)]);
        _host.RunFor(1);
        Assert.Contains("70", screen.Object.Find("Reveal")!.Texts());
    }

    [Fact]
    public void A_newly_won_box_has_no_name_until_the_server_has_sent_its_contents()
    {
        Hold();
        var box = Box(1, "o278", hours: 3);
        (box.coins, box.gems, box.cards, box.balls) = (0, 0, "", "");
        var results = Win(box);
        var name = _game.CommonBoxTextureManager.GetRewardBoxName(box.box_type);
        _host.RunFor(5);
        Assert.DoesNotContain(name, results.Object.Texts());
        box.coins = 70;
        _host.RunFor(0.1f);
        Assert.Contains(name, results.Object.Texts());
    }

    [Fact]
    public void A_tap_on_the_results_leaves_no_flying_coins_behind()
    {
        Hold();
        var results = Win(Box(1, "o278", hours: 3));
        _host.RunFor(5);
        var coins = CountCoins(results);
        results.Object.Destroy();
        results = Win(Box(1, "o278", hours: 3));
        _host.RunFor(0.3f);
        _host.RunUntil(_input.Tap(new(960, 300)));
        _host.RunFor(2);
        Assert.Equal(coins, CountCoins(results));

        int CountCoins(RVGameOver shown) => Screens.Find<Sprite>(shown.Object).Count(sprite => sprite.Picture == _host.Art["icons/coin"]);
    }

    [Fact]
    public void A_won_box_flies_from_the_results_into_its_details_in_its_own_size()
    {
        Hold();
        var results = Win(Box(1, "o278", hours: 3));
        _host.RunFor(5);
        var size = results.Object.FindBelow<BoxModel>()!.Object.WorldScale.X;
        results.BoxPlace!.Object.Get<Button>().Click();
        _host.RunUntil(() => Details?.Object.FindBelow<BoxModel>() is { Object.WorldScale.X: > 0 });
        Assert.InRange(Details!.Object.FindBelow<BoxModel>()!.Object.WorldScale.X / size, 0.9f, 1.2f);
    }

    [Fact]
    public void Results_of_a_match_between_friends_do_not_call_the_court_mastered()
    {
        Hold();
        MatchEnd.Contestant who = new("Mila", _host.Art["portraits/mila"], "o85", 100, 0);
        // The number of wins against the friend is unknown.
        var results = RVGameOver.Open(_game, new(HasWon: true, Configuration.itemListInfo[0], Coins: 25, Trophies: 0, Box: null)
        {
            Player = who, Opponent = who, IsBetweenFriends = true,
        });
        _host.RunFor(5);
        Assert.True(results.IsComplete);
        Assert.DoesNotContain(_game.GetText("results_mastered"), results.Object.Texts());
    }

    [Fact]
    public void The_player_is_asked_again_to_open_or_leave_a_box_without_a_slot_if_they_cannot_pay()
    {
        Hold();
        Win(Box(7, "o281", hours: 24));
        _host.RunFor(5);
        for (var time = 0; time < 2; time++)
        {
            GoBack();
            _host.Scenes.Persistent.Root.Press("Open now");
            _host.RunFor(1);
            Assert.NotNull(Missing);
            GoBack();
        }
    }

    [Fact]
    public void Invalid_entries_in_a_list_of_rewards_are_left_out()
    {
        var rewards = RewardsViewManager.Read("oc2-o1-200,oc1-o12-3,nonsense,oc23-o277-1,oc1-o1-x,oc3-o86-2", newItems: "o12,o8");
        Assert.Equal(
            [new(SG_REWARD_TYPE.COINS, "o1", 200), new(SG_REWARD_TYPE.CARD, "o12", 3) { IsNew = true }, new(SG_REWARD_TYPE.BALL, "o86", 2)],
            rewards);
        Hold();
        var screen = _game.OpenPanel(new RewardsViewManager(rewards, isFromCalender: true));
        _host.RunFor(1);
        Assert.Contains("100 + 100", screen.Object.Texts());
    }

    static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);

    static BoxesSessionInfo Box(int slot, string type, int hours) => new()
    {
        entity_id = Configuration.itemListInfo[1].ID, slot_number = Text(slot), box_type = type,
        unlock_duration = Text(hours * 3600), coins = 120, gems = 20,
        cards = $"{Card("magnet")}-2,{Card("ufo")}-1", balls = "o86-2",
    };

    static string Card(string kind) =>
        Configuration.cardModelInfo.Find(card => $"{card.type}".Equals(kind, StringComparison.OrdinalIgnoreCase))!.CardID;

    /// <summary>Shows the results of a match in which the player won a box.</summary>
    RVGameOver Win(BoxesSessionInfo box)
    {
        MatchEnd.Contestant who = new("Mila", _host.Art["portraits/mila"], "o85", 100, 0);
        return RVGameOver.Open(_game, new(HasWon: true, Configuration.itemListInfo[0], 25, 10, box) { Player = who, Opponent = who });
    }

    /// <summary>Opens the menu of a player who has these boxes.</summary>
    void Hold(params List<BoxesSessionInfo> boxes)
    {
        _game.gameSessionManager.RewardBoxes.regular = boxes;
        _host.Scenes.Load(RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU));
        _host.RunFor(1.5f);
    }

    void Tap(int slot, float seconds = 1)
    {
        _host.RunUntil(_input.Tap(Home.Find($"Slot{slot}")!.WorldPosition + View.Size / 2));
        _host.RunFor(seconds);
    }

    void GoBack()
    {
        _input.Strike(Key.Back);
        _host.RunFor(1);
    }
}
