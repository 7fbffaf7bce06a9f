using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

/// <summary>Tests of the store's screens, with a stub server that accepts purchases unless a test changes that.</summary>
public sealed class StoreScreensTests : IDisposable
{
    const string Harbour = "o24";

    static readonly RG_VDDataHolder Configuration =
        RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(Path.Combine(HostOptions.Headless.ContentFolder, "config")).ToArchive().Zip);

    readonly TestGame _game = new();
    readonly SimulatedInput _input;
    readonly SceneObject _screen;

    public StoreScreensTests()
    {
        _input = new(_game.Host);
        _game.Server.Answer = static question => (200, question.Body.Contains("onPurchaseItem")
            ? """{"data":{"onPurchaseItem":{"status":200,"validationResult":true,"version":1,"rewardDetails":"{\"coins\":500,\"cards\":\"\",\"balls\":\"\",\"boxType\":\"\"}"}}}"""
            : """{"data":{"update":{"status":200,"validationResult":true,"version":1}}}""");
        _game.Root.InstallConfiguration(RG_VDDataHolder.FromJson(Configuration.ToJson()));
        _game.Root.serverTimer.ServerStartTimeInMilliSec = new DateTimeOffset(2026, 6, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeMilliseconds();
        _game.Session.Rooms = [new() { room_id = "o22" }];
        _game.Session.SetMaxUnlockedCourt();
        (_game.Session.HudInfo.coins, _game.Session.HudInfo.cash) = (3, 100);
        _game.Root.IntializeAllManagers();
        _screen = _game.Host.Scenes.Persistent.Root.Screen("Screen").Object;
    }

    SceneObject Popups => RVPopupCanvas.Of(_game.Host).Object;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_store_tab_scrolls_to_its_shelf_and_scrolling_changes_the_current_tab()
    {
        var page = AddPage();
        Assert.Equal(VDConstants.STORE_OFFERS_CATEGORY, page.CurrentShelf);
        foreach (var (flap, shelf) in new[] { ("Coins", VDConstants.STORE_GEMS_CATEGORY), ("Boxes", VDConstants.STORE_BOXES_CATEGORY) })
        {
            page.Object.Find("Stall/Awning")!.Press(flap);
            _game.Host.RunFor(1.5f);
            Assert.Equal(shelf, page.CurrentShelf);
        }
        for (var i = 0; i < 2; i++) _game.Host.RunUntil(_input.Drag(0.3f, new(500, 300), new(1400, 300)));
        _game.Host.RunFor(1);
        Assert.Equal(VDConstants.STORE_OFFERS_CATEGORY, page.CurrentShelf);
        for (var i = 0; i < 12; i++) _game.Host.RunUntil(_input.Drag(0.2f, new(1600, 300), new(300, 300)));
        _game.Host.RunFor(1);
        Assert.Equal(VDConstants.STORE_GEMS_CATEGORY, page.CurrentShelf);
    }

    [Fact]
    public void The_bundle_shelf_disappears_with_the_last_bundle_and_returns_with_a_new_one()
    {
        var page = AddPage();
        Assert.Contains("Bundles", page.Object.Texts());
        ShelfOf(page, VDConstants.STORE_OFFERS_CATEGORY).Press("60");
        _game.RunUntil(() => _game.Session.HudInfo.coins == 503);
        _game.Host.RunFor(1);
        Assert.Equal(40, _game.Session.HudInfo.cash);
        Assert.DoesNotContain("Bundles", page.Object.Texts());
        Assert.Equal(VDConstants.STORE_DAILY_CARDS_CATEGORY, page.CurrentShelf);

        _game.Session.Rooms = [.. Configuration.itemListInfo.Take(3).Select(static court => new StageSessionInfo { room_id = court.ID })];
        _game.Root.Courts.MarkSeen(Harbour);
        _game.Host.RunFor(1);
        Assert.Equal(VDConstants.STORE_OFFERS_CATEGORY, page.CurrentShelf);
    }

    [Fact]
    public void An_offer_on_the_home_page_stays_while_it_has_the_keyboard_focus()
    {
        _game.Session.TutorialSessionData = TutorialProgress.All;
        var offers = _screen.Get<Area>().Part("Offers").Object.Add(new MainMenuStoreOffersController(_game.Root, static () => { }));
        var seconds = _game.Root.rgVDDataHolder.RGMasterValues.cycleOfferItemDelay;
        _game.Host.RunFor(1);
        var offer = offers.Object.FindBelow<Button>()!;
        _game.Host.Focus.Show(offer);
        _game.Host.RunFor(2 * seconds);
        Assert.True(offer.IsAlive());
        _game.Host.Focus.Set(null);
        _game.Host.RunFor(1);
        Assert.False(offer.IsAlive());
    }

    [Fact]
    public void The_stores_shelves_close_the_gap_that_a_bought_bundle_leaves()
    {
        _game.Session.Rooms = [.. Configuration.itemListInfo.Take(3).Select(static court => new StageSessionInfo { room_id = court.ID })];
        _game.Root.Courts.MarkSeen(Harbour);
        var page = AddPage();
        var (begin, _) = EdgesOf(VDConstants.STORE_OFFERS_CATEGORY);
        ShelfOf(page, VDConstants.STORE_OFFERS_CATEGORY).Press("60");
        _game.RunUntil(() => _game.Session.HudInfo.coins == 503);
        _game.Host.RunFor(1);
        var (left, right) = EdgesOf(VDConstants.STORE_OFFERS_CATEGORY);
        Assert.Equal(begin, left, 1f);
        Assert.InRange(EdgesOf(VDConstants.STORE_DAILY_CARDS_CATEGORY).Left - right, 20, 60);

        (float Left, float Right) EdgesOf(string category)
        {
            var shelf = ShelfOf(page, category).Get<Area>();
            return (shelf.Object.ToWorld(shelf.Min).X, shelf.Object.ToWorld(shelf.Max).X);
        }
    }

    [Fact]
    public void Deals_keep_their_places_when_a_purchase_raises_a_price()
    {
        StoreTile wind = new()
        {
            Category = VDConstants.STORE_DAILY_CARDS_CATEGORY, Code = "wind", RewardType = SG_REWARD_TYPE.COINS, Price = 20
        };
        var ball = wind with { Code = "ball", Price = 30 };
        var dearer = new StoreRow(wind.Category, [ball, wind with { Price = 40 }]);
        var shelf = StoreCategoryItem.Build(_screen.Get<Area>(), _game.Root, new(wind.Category, [wind, ball]));
        shelf.Show(dearer, keepsOrder: true);
        Assert.Equal(["wind", "ball"], shelf.Items.Select(static item => item.Tile.Code));
        shelf.Show(dearer);
        Assert.Equal(["ball", "wind"], shelf.Items.Select(static item => item.Tile.Code));
    }

    [Fact]
    public void The_badge_of_a_sale_grows_with_its_countdown()
    {
        const long TwelveDays = 12 * 24 * 3600;
        StoreTile ball = new()
        {
            Category = VDConstants.BALLS_CATEORY, Code = "lantern", RewardType = SG_REWARD_TYPE.COINS,
            End = _game.Root.serverTimer.ServerTimeStamp + TwelveDays
        };
        var shelf = StoreCategoryItem.Build(_screen.Get<Area>(), _game.Root, new(ball.Category, [ball]));
        var time = shelf.Object.FindBelow<TimeLeft>()!;
        var badge = time.Object.Parent!.Get<Area>();
        var (edges, before) = (badge.Width - time.Width, time.Width);
        _game.Host.RunFor(2);
        Assert.True(time.Width > before);
        Assert.Equal(edges, badge.Width - time.Width, 0.1f);
    }

    [Fact]
    public void Repeated_taps_and_back_presses_buy_a_bundle_only_once()
    {
        Popups.Get<RVPopupCanvas>().InstantiateGameobject(new StoreOfferBundleItemInfo(_game.Root.Managers!.storeManager.GetBundles()[0]));
        _game.Host.RunFor(1);
        Popups.Press("60");
        for (var i = 0; i < 4; i++)
        {
            _input.Strike(Key.Back);
            _game.Host.RunUntil(_input.Tap(new(1200, 292)));
            _game.Host.RunFor(0.2f);
        }
        _game.RunUntil(() => _game.Session.HudInfo.coins == 503);
        _game.Host.RunFor(2);
        Assert.Equal(40, _game.Session.HudInfo.cash);
        Assert.Null(Popups.FindBelow<StoreOfferBundleItemInfo>());
        Assert.Single(_game.Server.Questions, static question => question.Body.Contains("onPurchaseItem"));
    }

    [Fact]
    public void The_cards_of_a_bundle_without_a_box_are_shown_before_the_player_is_thanked()
    {
        _game.Server.Answer = static _ => (200, """{"data":{"it":{"status":200,"validationResult":true,"""
            + """ "rewardDetails":"{\"cards\":\"o50-10\",\"balls\":\"\",\"boxType\":\"\"}"}}}""");
        _game.Root.Managers!.storeManager.Buy(_game.Root.Managers.storeManager.GetBundles()[0]);
        _game.RunUntil(() => Popups.FindBelow<RewardsViewManager>() is not null);
        _game.Host.RunFor(3);
        Assert.Contains("Magnet", Popups.Texts());
        Assert.Empty(_game.ShownAlerts);
        Popups.FindBelow<RewardsViewManager>()!.OnClose();
        _game.RunUntil(() => _game.ShownAlerts.Count > 0);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Missing_coins_can_be_bought_and_arrive_even_if_the_panel_closes_first(bool goesBefore)
    {
        Assert.False(_game.Session.isCoinsAvailable("400"));
        _game.Host.RunFor(1);
        Popups.Press("20");
        _game.Host.RunFor(1);
        _game.Host.Scenes.Persistent.Root.Press("<sprite=0> 20");
        if (goesBefore) Popups.Get<RVPopupCanvas>().DestroyPopup();
        _game.RunUntil(() => _game.Session.HudInfo.coins == 503);
        Assert.Equal(80, _game.Session.HudInfo.cash);
        if (goesBefore) return;
        // The panel shows the new balance, and closes because the player has enough coins now.
        _game.RunUntil(() => Popups.Texts().Contains("503"));
        _game.RunUntil(() => Popups.FindBelow<StoreOutOfPanelInfo>() is null);
    }

    [Fact]
    public void If_a_rewarded_video_is_available_it_is_the_first_offer_for_missing_coins()
    {
        var store = _game.Root.Managers!.storeManager;
        _game.Session.SpecialStats.available_video_ads = 1;
        Assert.True(store.GetMissing(SG_COST_TYPE.COINS).First(static tile => tile.Left is null).NeedsVideo);
        (_game.Session.SpecialStats.available_video_ads, _game.Session.SpecialStats.video_reward_start_time) =
            (0, $"{_game.Root.serverTimer.ServerTimeStamp}");
        Assert.DoesNotContain(store.GetMissing(SG_COST_TYPE.COINS), static tile => tile.NeedsVideo);
    }

    [Fact]
    public void Deals_prefer_cards_that_can_still_be_upgraded()
    {
        var cards = Configuration.cardModelInfo.FindAll(static card =>
            card.roomUnlock.EndsWith("-o22", StringComparison.Ordinal) && card.cardTypeEnum == CARD_BALL_TYPE.COMMON);
        foreach (var card in cards)
            _game.Session.SessionCardDetails.Add(new() { card_id = card.CardID, level = card == cards[0] ? 1 : 99 });
        _game.Session.Rooms = [new() { room_id = "o22" }];
        for (var day = 0; day < 20; day++)
        {
            _game.Root.offers.Daily = new([]);
            var deal = _game.Root.Managers!.storeManager.GetRows().SelectMany(static row => row.Tiles)
                .FirstOrDefault(static tile =>
                    tile is { Category: VDConstants.STORE_DAILY_CARDS_CATEGORY, RewardType: SG_REWARD_TYPE.CARD, IsNew: false });
            if (deal is not null) Assert.Equal(cards[0].CardID, deal.ItemId);
        }
    }

    [Fact]
    public void A_refused_purchase_costs_nothing_shows_an_alert_and_can_be_retried()
    {
        var page = AddPage();
        // Wait until the server has received the deals of the day.
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        var sells = _game.Server.Answer;
        _game.Server.Answer = static _ => (200, """{"data":{"onPurchaseItem":{"status":200,"validationResult":false,"version":1}}}""");
        ShelfOf(page, VDConstants.STORE_BOXES_CATEGORY).Press("40");
        _game.RunUntil(() => _game.ShownAlerts.Count > 0);
        Assert.Equal("Alert_Your_purchase_was_not_successful", _game.ShownAlerts[0].AnalyticsId);
        Assert.Equal((3, 100), (_game.Session.HudInfo.coins, _game.Session.HudInfo.cash));
        _game.Root.ClearPopups();
        _game.Host.RunFor(1);
        _game.Server.Answer = sells;
        ShelfOf(page, VDConstants.STORE_BOXES_CATEGORY).Press("40");
        _game.RunUntil(() => _game.Session.HudInfo.cash == 60);
    }

    [Fact]
    public void A_tile_loses_the_keyboard_focus_if_it_sells_another_item_but_not_if_only_the_price_changes()
    {
        var items = Screens.Find<StoreCategoryItem>(ShelfOf(AddPage(), VDConstants.STORE_BOXES_CATEGORY)).Single().Items;
        var (item, deal) = (items[0], items[0].Tile);
        _game.Host.Focus.Show(item.Object.FindBelow<Button>()!);
        item.Show(deal with { Price = deal.Price + 10 });
        _game.Host.RunFor(0.1f);
        Assert.NotNull(_game.Host.Focus.Current);
        // The player has opened another screen from the tile in the meantime.
        var panel = _game.Host.Scenes.Persistent.Root.Screen("Panel", 1);
        panel.MainButton(Wording.Plain("Close"), static () => { });
        using (_game.Host.Focus.BeginScope(panel.Object))
        {
            item.Show(items[1].Tile with { Code = deal.Code });
            _game.Host.RunFor(0.1f);
        }
        Assert.Null(_game.Host.Focus.Current);
    }

    StoreController AddPage()
    {
        var page = _screen.Get<Area>().Part("Page", View.Size.X, View.Size.Y).Object.Add(new StoreController());
        _game.Host.RunUntil(page.Run(page.Build()));
        page.ShowPanel();
        _game.Host.RunFor(1);
        return page;
    }

    static SceneObject ShelfOf(StoreController page, string category) => page.Object.Find($"Stall/Scroll/Content/{category}")!;
}
