using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>Tests of the store with a real server, over several starts of the game.</summary>
public sealed class StoreManagerTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;
    readonly RewardBoxesTests.SetClock _clock = new();
    GameServer? _server;
    Gate? _gate;

    public void Dispose()
    {
        _gate?.Dispose();
        _server?.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Theory]
    [InlineData(10_000_000, 1_000_000)]
    [InlineData(500, 60)]
    public void All_affordable_items_can_be_bought_and_purchases_survive_a_restart(int coins, int gems)
    {
        StartServer(coins, gems);
        var known = "";
        Run(game =>
        {
            // Two wins open the courts Market Square and Harbour, which have bundles of their own.
            for (var match = 0; match < 2; match++)
            {
                RewardBoxesTests.Play(game, _clock, hasWon: true);
                game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
            }
            foreach (var court in game.Session.Rooms) game.Root.Courts.MarkSeen(court.room_id);
            var store = game.Root.Managers!.storeManager;
            var rows = store.GetRows();
            Assert.Equal(["oc14", "oc22", "oc21", "oc3", "oc20"], rows.Select(static row => row.Category));
            Assert.Equal(["o2", "o4", "o3", "o1"], rows[0].Tiles.Select(static tile => tile.Code));
            Assert.Equal(4, rows[1].Tiles.Count);

            foreach (var tile in rows.SelectMany(static row => row.Tiles)
                .Where(static tile => tile is { NeedsVideo: false, Category: not "oc3" }).ToList())
            {
                var now = store.GetRows().SelectMany(static row => row.Tiles)
                    .Single(now => (now.Category, now.Code) == (tile.Category, tile.Code));
                var before = RewardBoxesTests.Describe(game);
                Assert.Equal(!now.IsTooDear, Buy(game, now));
                if (now.IsTooDear) Assert.Equal(before, RewardBoxesTests.Describe(game));
                else Assert.NotEqual(before, RewardBoxesTests.Describe(game));
            }
            if (coins > 500) Assert.Equal("oc22", store.GetRows()[0].Category);
            known = Describe(game);
        });
        Run(game => Assert.Equal(known, Describe(game)));
    }

    [Fact]
    public void A_deals_price_rises_until_it_is_sold_out_and_a_free_deal_can_be_claimed_once()
    {
        StartServer(10_000_000, 1_000_000);
        Run(game =>
        {
            var store = game.Root.Managers!.storeManager;
            foreach (var code in GetDeals(game).Select(static deal => deal.Code).ToList())
            {
                var row = game.Root.rgVDDataHolder.storeItemsHashTable["oc22"][0].dailyRewards!.Find(row => row.rewardIndexID == code)!;
                var (prices, seen) = (new List<int>(), GetDeals(game).Single(deal => deal.Code == code));
                while (GetDeals(game).Single(deal => deal.Code == code) is { IsSoldOut: false } deal)
                {
                    prices.Add(deal.Price);
                    Assert.True(Buy(game, deal));
                }
                Assert.Equal(Enumerable.Range(0, row.IsGift ? 1 : row.Limit).Select(row.GetCost), prices);
                Assert.False(Buy(game, seen));
            }
        });
    }

    [Fact]
    public void The_stores_deals_change_every_24_hours_after_the_installation()
    {
        StartServer(500, 60);
        var deals = "";
        // Daylight saving time ends in the next night, so this day has 25 hours in some time zones. The store's day must still have 24.
        _clock.Now = new(2027, 10, 30, 12, 0, 0, TimeSpan.Zero);
        Run(game => deals = Write(game));
        _clock.Now += TimeSpan.FromHours(23.9);
        Run(game =>
        {
            Assert.Equal(deals, Write(game));
            var changes = 0;
            game.Root.Managers!.storeManager.OnChanged.Add(() => changes++);
            _clock.Now += TimeSpan.FromHours(0.2);
            game.Root.serverTimer.ServerStartTimeInMilliSec = _clock.Now.ToUnixTimeMilliseconds();
            game.RunUntil(() => changes > 0);
            Assert.NotEqual(deals, Write(game));
            deals = Write(game);
            game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
        });
        // Simulate that the clock was a little ahead when the deals were picked.
        var now = _clock.Now;
        _clock.Now = new(2027, 10, 31, 11, 59, 58, TimeSpan.Zero);
        Run(game => Assert.Equal(deals, Write(game)));
        _clock.Now = now;
        _clock.Now += TimeSpan.FromHours(23.5);
        Run(game => Assert.Equal(deals, Write(game)));

        static string Write(TestGame game) =>
            $"{game.Root.offers.Daily.day} {string.Join(' ', GetDeals(game).Select(static deal => $"{deal.Code} {deal.ItemId} {deal.Price}"))}";
    }

    [Fact]
    public void A_gift_that_was_taken_in_the_days_last_moment_does_not_count_for_the_next_day()
    {
        StartServer(500, 60);
        Run(game =>
        {
            var (gift, offers) = (GetDeals(game)[0], game.Root.offers);
            game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
            bool? isTaken = null;
            game.Root.Managers!.storeManager.Buy(gift, answer => isTaken = answer);
            game.RunUntil(() => game.Root.Outbox.Waiting.Count > 0);
            // The new day has the same gift.
            offers.Daily = new([new() { category_id = gift.Code, entity_id = offers.Daily.dailyrewards[^1].entity_id }])
            {
                day = offers.Daily.day + 1
            };
            game.RunUntil(() => isTaken is not null);
            Assert.Equal((true, 0, false), (isTaken, offers.Daily.dailyrewards[0].purchase_count, offers.Daily.dailyrewards[0].is_claimed));
        });
    }

    [Fact]
    public void A_bundles_countdown_starts_after_the_lessons_and_it_can_be_bought_until_its_last_second()
    {
        StartServer(500, 60);
        Run(game =>
        {
            var store = game.Root.Managers!.storeManager;
            game.Session.TutorialSessionData = new();
            store.GetRows();
            Set(_clock.Now + TimeSpan.FromDays(9));
            game.Session.TutorialSessionData = TutorialProgress.All;
            var bundle = store.GetBundles().Single(static bundle => bundle.Code == "o1");

            Set(DateTimeOffset.FromUnixTimeSeconds(bundle.End - 1));
            store.ShowDetails(bundle);
            game.Host.RunFor(0.5f);
            var popups = RVPopupCanvas.Of(game.Host).Object;
            popups.Press("60");
            game.Host.RunFor(1);
            // The time runs out while the gems fly into the box.
            Set(DateTimeOffset.FromUnixTimeSeconds(bundle.End + 1));
            store.GetRows();
            game.RunUntil(() => game.Session.HudInfo.cash < 60);
            Assert.DoesNotContain(store.GetBundles(), static bundle => bundle.Code == "o1");

            void Set(DateTimeOffset time)
            {
                _clock.Now = time;
                game.Root.serverTimer.ServerStartTimeInMilliSec = time.ToUnixTimeMilliseconds();
            }
        });
    }

    [Fact]
    public void A_second_tap_and_a_lost_connection_cause_only_one_purchase()
    {
        StartServer(500, 60);
        var known = "";
        Run(game =>
        {
            var store = game.Root.Managers!.storeManager;
            var box = store.GetRows().Single(static row => row.Category == "oc21").Tiles[0];
            game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
            var answers = new List<bool>();
            store.Buy(box, answers.Add);
            store.Buy(box, answers.Add);
            Assert.Equal([false], answers);
            game.RunUntil(() => game.Root.Outbox.Waiting.Count > 0);
            _gate!.ClosesBefore = "HTTP";
            game.RunUntil(() => game.Root.Outbox.DeliveryFailure is not null || answers.Count > 1);
            _gate.Open();
            game.Root.Outbox.TryAgain();
            game.RunUntil(() => answers.Count > 1);
            Assert.Equal([false, true], answers);
            known = Describe(game);
        });
        Run(game => Assert.Equal(known, Describe(game)));
    }

    [Fact]
    public void Buying_a_box_in_its_details_panel_closes_the_panel()
    {
        StartServer(500, 60);
        Run(game =>
        {
            var store = game.Root.Managers!.storeManager;
            store.ShowDetails(store.GetRows().Single(static row => row.Category == "oc21").Tiles[0]);
            game.Host.RunFor(1);
            var popups = RVPopupCanvas.Of(game.Host).Object;
            popups.Press("Open now");
            game.RunUntil(() => game.Session.HudInfo.cash < 60 && popups.FindBelow<BoxInfoUIHandler>() is null);
            Assert.NotNull(popups.FindBelow<BoxRewardsAnimationPanel>());
            Assert.Single(game.QuestNews, "OPEN_BOX BOX_TYPE 1 oc23-o278");
        });
    }

    static List<StoreTile> GetDeals(TestGame game) =>
        [.. game.Root.Managers!.storeManager.GetRows().Single(static row => row.Category == "oc22").Tiles];

    /// <summary>Buys an item, confirms the purchase if asked to, and closes all panels and alerts that it opens.</summary>
    internal static bool Buy(TestGame game, StoreTile tile)
    {
        bool? isBought = null;
        game.Root.Managers!.storeManager.Buy(tile, answer => isBought = answer);
        if (game.ShownAlerts is [{ AnalyticsId: "Alert_Coins_Purchase_Confirmation" }])
        {
            game.Host.RunFor(1);
            game.Host.Scenes.Persistent.Root.Press($"<sprite=0> {tile.Price}");
        }
        game.RunUntil(() => isBought is not null);
        RVPopupCanvas.Of(game.Host).DestroyPopup();
        while (game.ShownAlerts.Count > 0)
        {
            game.Root.ClearPopups();
            game.Host.RunFor(1);
        }
        return isBought!.Value;
    }

    static string Describe(TestGame game) => string.Join('\n', [
        RewardBoxesTests.Describe(game),
        .. game.Root.offers.Daily.dailyrewards.Select(static deal => $"{deal}"),
        .. game.Root.Managers!.storeManager.GetBundles().Select(static bundle => bundle.Code),
    ]);

    /// <summary>Starts a server whose new players have these coins and gems, and open the court Harbour with only 2 trophies.</summary>
    void StartServer(int coins, int gems)
    {
        ContentCopy.Make(HostOptions.Headless.ContentFolder, Path.Combine(_folder, "content"));
        var config = Path.Combine(_folder, "content", "config");
        Change("master-values.json", """ "coins": 500, "gems": 20,""", $""" "coins": {coins}, "gems": {gems},""");
        Change("courts.json", "\"trophies\": 24,", "\"trophies\": 1,");
        Change("courts.json", "\"trophies\": 90,", "\"trophies\": 2,");
        _server = GameServer.Start(new()
        {
            Data = Path.Combine(_folder, "server", "players.db"), Content = Path.Combine(_folder, "content"),
            Clock = _clock, SkipsLessons = true,
        });
        _gate = new(_server.Address);

        void Change(string file, string from, string to)
        {
            var text = File.ReadAllText(Path.Combine(config, file));
            Assert.Contains(from, text);
            File.WriteAllText(Path.Combine(config, file), text.Replace(from, to, StringComparison.Ordinal));
        }
    }

    void Run(Action<TestGame> play)
    {
        using var game = new TestGame(
            new(_gate!.Address, _server!.GameStateAddress.Replace(_server.Address, _gate.Address, StringComparison.Ordinal),
                _server.SigningKey), Path.Combine(_folder, "game"));
        game.Root.InitVDOperations();
        game.RunUntil(() => game.Root.runTimeInfoHandler.launchOperationsCompleted);
        game.Root.serverTimer.ServerStartTimeInMilliSec = _clock.Now.ToUnixTimeMilliseconds();
        play(game);
        game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
    }
}
