using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>Videos for rewards and between screens, on a real server, over several starts of the game.</summary>
public sealed class AdManagerTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;
    readonly RewardBoxesTests.SetClock _clock = new();
    readonly GameServer _server;
    readonly Gate _gate;
    TestGame _game;

    public AdManagerTests()
    {
        _server = GameServer.Start(new()
        {
            Data = Path.Combine(_folder, "server", "players.db"), Content = HostOptions.Headless.ContentFolder,
            Clock = _clock, SkipsLessons = true,
        });
        _gate = new(_server.Address);
        _game = Begin();
    }

    AdManager Films => _game.Root.adManager;

    GameSessionManager Session => _game.Session;

    FilmScreen? Screen => RVPopupCanvas.Of(_game.Host).Object.FindBelow<FilmScreen>();

    public void Dispose()
    {
        _game.Dispose();
        _gate.Dispose();
        _server.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Videos_give_the_promised_rewards_and_the_server_agrees()
    {
        var (coins, gems) = (Session.HudInfo.coins, Session.HudInfo.cash);
        var store = _game.Root.Managers!.storeManager;
        foreach (var tile in store.GetRows().SelectMany(static row => row.Tiles).Where(static tile => tile.NeedsVideo))
        {
            Assert.True(Watch(answer => store.Buy(tile, answer)));
            Assert.Contains($"{tile.Amount}", RVPopupCanvas.Of(_game.Host).Object.Texts());
            if (tile.RewardType == SG_REWARD_TYPE.COINS) coins += tile.Amount;
            else gems += tile.Amount;
        }
        Assert.Equal((coins, gems), (Session.HudInfo.coins, Session.HudInfo.cash));

        RewardBoxesTests.Play(_game, _clock, hasWon: true);
        var (boxes, box) =
            (_game.Root.rewardBoxes, Session.RewardBoxes.regular.First(box => _game.Root.rewardBoxes.GetStatus(box) == BOX_STATUS.LOCKED));
        boxes.StartBox(box);
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        var left = boxes.GetSecondsLeft(box);
        Assert.True(Watch(AdPlacement.ReduceBoxTime, int.Parse(box.slot_number)));
        Assert.InRange(boxes.GetSecondsLeft(box), 0, Math.Max(0, left - 1800));
        Restart();
    }

    [Fact]
    public void A_video_after_a_lost_match_gives_the_coins_shown_on_its_button()
    {
        var courts = _game.Root.rgVDDataHolder.itemListInfo;
        Session.Rooms.AddRange(
            courts.Skip(Session.Rooms.Count).Take(7).Select(static court => new StageSessionInfo { room_id = court.ID }));
        _game.Host.Scenes.Add("Results", static _ => { });
        _game.Host.Scenes.Load("Results");
        _game.RunUntil(() => _game.Host.Scenes.Open is not []);
        MatchEnd.Contestant who = new("Mila", _game.Host.Art["portraits/mila"], "o85", 100, 0);
        var results = RVGameOver.Open(_game.Root, new(HasWon: false, courts[0], 25, 10, Box: null) { Player = who, Opponent = who });
        _game.RunUntil(() => results.Object.Texts().Contains(_game.Root.GetText("watch")));
        var coins = Session.HudInfo.coins;
        Assert.True(Watch(AdPlacement.OnGameLost));
        Assert.Contains($"+{Session.HudInfo.coins - coins:N0}", results.Object.Texts());
    }

    [Fact]
    public void A_video_pays_for_one_match_even_after_a_restart()
    {
        Assert.True(Watch(AdPlacement.CourtFreeEntry));
        Restart();
        // There are no videos left to watch, but the player can still pay with the one that they have watched.
        _game.Root.runTimeInfoHandler.avilableRewardVideoAds = 0;
        Assert.Equal((true, false), (Films.CanPayByVideo, Films.IsRewardVideoAvilable));
        // The player left before the match, and needn't watch another video now.
        var isThrough = false;
        Films.ShowRewardVideo(AdPlacement.adCourtEntryMainMenu, answer => isThrough = answer);
        Assert.True(isThrough);

        var coins = Session.HudInfo.coins;
        var match = new MatchPreparation(_game.Root).PrepareDuel(_game.Root.rgVDDataHolder.itemListInfo[0], isFreeEntry: true);
        RewardBoxesTests.Play(_game, _clock, hasWon: false, match);
        Assert.Equal(coins, Session.HudInfo.coins);
        Assert.False(Session.SpecialStats.has_unused_video);
        Restart();
    }

    [Fact]
    public void Closing_a_video_early_gives_no_reward_and_uses_up_no_video()
    {
        var coins = Session.HudInfo.coins;
        Assert.False(Watch(AdPlacement.StoreCoins, leaves: true));
        Films.ShowRewardVideo(AdPlacement.StoreCoins, static _ => Assert.Fail("The game was closed."));
        _game.RunUntil(() => Screen is { HasBegun: true });
        Restart();
        Assert.Equal((coins, 8), (Session.HudInfo.coins, _game.Root.runTimeInfoHandler.avilableRewardVideoAds));
    }

    [Fact]
    public void Two_requests_at_once_show_one_video_and_give_one_reward()
    {
        var coins = Session.HudInfo.coins;
        var isOtherPaid = true;
        Assert.True(Watch(answer =>
        {
            Films.ShowRewardVideo(AdPlacement.StoreCoins, answer);
            Films.ShowRewardVideo(AdPlacement.MainMenu, isPaid => isOtherPaid = isPaid);
        }));
        Assert.False(isOtherPaid);
        Assert.Equal(coins + 100, Session.HudInfo.coins);
        Restart();
    }

    [Fact]
    public void The_number_of_rewarded_videos_per_day_is_limited()
    {
        _game.Root.rgVDDataHolder.RGMasterValues.videoRewardCoins = 100;
        for (var i = 0; i < 8; i++) Assert.True(Watch(AdPlacement.MainMenu));
        Assert.False(Films.IsRewardVideoAvilable);
        Assert.False(Watch(AdPlacement.MainMenu));
        var alert = Assert.Single(_game.ShownAlerts).Description;
        Assert.Equal("no_ads_availabe", alert.Text);
        Assert.StartsWith("23h", $"{alert.Parameter}");

        // A video that is only reported on the next day counts for that day.
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        // Open screens must learn about the new videos.
        var isOffered = false;
        Films.OnChanged.Add(() => isOffered = Films.IsRewardVideoAvilable);
        _clock.Now += TimeSpan.FromHours(25);
        _game.Root.serverTimer.ServerStartTimeInMilliSec += 25 * 3_600_000;
        _game.Host.RunFor(0.1f);
        Assert.True(isOffered);
        Assert.True(Watch(AdPlacement.MainMenu));
        Assert.Equal(7, _game.Root.runTimeInfoHandler.avilableRewardVideoAds);
    }

    [Fact]
    public void Without_a_connection_the_player_can_cancel_a_rewarded_video_or_try_again()
    {
        foreach (var button in (string[])[RVConstants.Cancel, RVConstants.Try_Again])
        {
            _gate.ClosesBefore = "HTTP";
            bool? isPaid = null;
            Films.ShowRewardVideo(AdPlacement.MainMenu, answer => isPaid = answer);
            _game.RunUntil(() => _game.ShownAlerts is not []);
            _gate.Open();
            Assert.Equal([RVConstants.Cancel, RVConstants.Try_Again],
                Assert.Single(_game.ShownAlerts).Buttons.Select(static button => button.Id));
            _game.Host.RunFor(0.5f);
            _game.Root.popupController.Object.Press(_game.Root.GetText(button));
            _game.Host.RunFor(1);
            if (button == RVConstants.Cancel) _game.RunUntil(() => isPaid is false);
            else _game.RunUntil(() => Screen is not null);
        }
    }

    [Fact]
    public void The_reward_is_given_even_if_the_connection_is_lost_during_the_video()
    {
        var coins = Session.HudInfo.coins;
        _gate.ClosesBefore = "processVideoAdRewards";
        Assert.True(Watch(AdPlacement.StoreCoins));
        Assert.Equal(coins + 100, Session.HudInfo.coins);
        _game.RunUntil(() => _gate.IsClosed);
        _game.Host.RunFor(10);
        Assert.Empty(_game.ShownAlerts);
        _gate.Open();
        Restart();
    }

    [Fact]
    public void Videos_play_by_themselves_only_if_the_configuration_enables_that()
    {
        var values = _game.Root.rgVDDataHolder.RGMasterValues;
        Films.ShowRewardedVideoAd(hasWon: false);
        Films.ShowInterstitialAd(AdPlacement.OnMatchMakeCancel);
        Assert.Null(Screen);

        (values.adOnGameOver, values.adOnGameWinCount, values.showAdOnScreenTransitions, values.minVisitCount, values.maxVisitCount) =
            (1, 3, 1, 1, 2);
        Assert.Equal([false, false, true, false], Enumerable.Range(0, 4).Select(_ => Plays(() => Films.ShowRewardedVideoAd(hasWon: true))));
        Assert.True(Plays(() => Films.ShowRewardedVideoAd(hasWon: false)));
        Assert.Equal([true, false, true, false],
            Enumerable.Range(0, 4).Select(_ => Plays(() => Films.ShowInterstitialAd(AdPlacement.OnSettingsClose, isPaced: true))));

        bool Plays(Action show)
        {
            show();
            _game.Host.Frame(0.01f);
            var isThere = Screen is not null;
            RVPopupCanvas.Of(_game.Host).DestroyPopup();
            _game.Host.RunFor(0.1f);
            return isThere;
        }
    }

    bool Watch(AdPlacement placement, int slot = 0, bool leaves = false) =>
        Watch(answer => Films.ShowRewardVideo(placement, answer, slot), leaves);

    /// <summary>Watches a video, and returns whether the player got the reward.</summary>
    bool Watch(Action<Action<bool>> ask, bool leaves = false)
    {
        RVPopupCanvas.Of(_game.Host).DestroyPopup();
        _game.Host.RunFor(0.1f);
        bool? isPaid = null;
        ask(answer => isPaid = answer);
        _game.RunUntil(() =>
        {
            if (Screen is { HasBegun: true, IsClosing: false } screen)
            {
                if (leaves) screen.OnClose();
                else _game.Host.RunFor(1);
                _clock.Now += TimeSpan.FromSeconds(1);
            }
            return isPaid is not null;
        });
        return isPaid is true;
    }

    /// <summary>Restarts the game, and checks that its data is the same as before.</summary>
    void Restart()
    {
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        var known = RewardBoxesTests.Describe(_game);
        _game.Dispose();
        _game = Begin();
        Assert.Equal(known, RewardBoxesTests.Describe(_game));
    }

    TestGame Begin()
    {
        var game = new TestGame(
            new(_gate.Address, _server.GameStateAddress.Replace(_server.Address, _gate.Address, StringComparison.Ordinal),
                _server.SigningKey), Path.Combine(_folder, "game"));
        game.Root.InitVDOperations();
        game.RunUntil(() => game.Root.runTimeInfoHandler.launchOperationsCompleted);
        game.Root.serverTimer.ServerStartTimeInMilliSec = _clock.Now.ToUnixTimeMilliseconds();
        return game;
    }
}
