using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

public sealed class MenuPartsTests : IDisposable
{
    static readonly RG_VDDataHolder Configuration =
        RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(Path.Combine(HostOptions.Headless.ContentFolder, "config")).ToArchive().Zip);

    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));
    readonly MainGameHandler _game;
    readonly MainCanvas _canvas;

    public MenuPartsTests()
    {
        _game = MainGameHandler.Open(_host, new("", "", ""));
        _game.InstallConfiguration(Configuration);
        _game.IntializeAllManagers();
        _canvas = MainCanvas.Build(_host.Scenes.Persistent.Root);
    }

    GameSessionManager Session => _game.gameSessionManager;

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData(-0.2f, 1f, 0f, 0f, 0f, 0f)]
    [InlineData(0.6f, 0f, 0f, 0.6f, 0.4f, 0f)]
    [InlineData(1.3f, 0f, 0f, 0f, 0f, 1f)]
    public void The_menus_navigation_rail_highlights_the_buttons_next_to_the_scroll_position(float place, params float[] lifted)
    {
        var rail = _canvas.Part("Rail").Object.Add(new SideMenu());
        rail.SetSliderValue(place);
        var seen = Enum.GetValues<MENU_SCREEN>().Select(screen => 1 - rail.BadgeOf(screen).Object.Scale.X).ToArray();
        Assert.All(seen.Zip(lifted), static pair => Assert.Equal(pair.Second, pair.First, 0.001f));
    }

    [Fact]
    public void After_a_match_the_top_bar_counts_to_the_new_amounts_once_the_menu_has_loaded()
    {
        Session.HudInfo.coins = 1000;
        AddHud().Object.Destroy();
        Session.HudInfo.coins = 1500;
        var hud = AddHud();
        _host.RunFor(1);
        Assert.Contains($"{1000:N0}", hud.Object.Texts());

        _game.sceneSwitcher.OnFinishLoadingCallBack.Listeners?.Invoke();
        _host.RunFor(1);
        Assert.Contains($"{1500:N0}", hud.Object.Texts());
    }

    [Fact]
    public void The_top_bar_counts_to_new_amounts_even_if_they_change_while_it_counts()
    {
        Session.HudInfo.coins = 1000;
        var hud = AddHud();
        Assert.Contains($"{1000:N0}", hud.Object.Texts());

        Session.UpdateHUDValues(5000, 0, 0, isDeduction: false);
        _host.RunFor(0.1f);
        Assert.DoesNotContain(hud.Object.Texts(), text => text == $"{1000:N0}" || text == $"{6000:N0}");
        Session.UpdateHUDValues(2500, 0, 0, isDeduction: true);
        _host.RunFor(1);
        Assert.Contains($"{3500:N0}", hud.Object.Texts());

        // Coins that fly to the bar are only counted when they arrive.
        Session.UpdateHUDValues(100, 0, 0, isDeduction: false, isNotRequiredToUpdateUI: true);
        hud.AnimateCurrency(SG_REWARD_TYPE.COINS, Vector2.Zero);
        _host.RunFor(0.5f);
        Assert.Contains($"{3500:N0}", hud.Object.Texts());
        _host.RunFor(2);
        Assert.Contains($"{3600:N0}", hud.Object.Texts());
    }

    [Fact]
    public void The_players_picture_replaces_the_ball_icon_in_the_top_bar_once_loaded()
    {
        var network = new Network(_game);
        _game.fbManager = network;
        Session.UserProfile.facebook_id = "ann";
        var hud = AddHud();
        var ball = hud.Object.Find("Profile/Face")!.Children.Single(static it => it.Name == "portraits/ball");
        Assert.True(ball.IsActiveInHierarchy);
        network.Answer!(_host.Art["portraits/mila"]);
        Assert.False(ball.IsActiveInHierarchy);

        // If a later request fails, the picture stays.
        Session.UpdateProfileNameAndPic();
        network.Answer(null);
        Assert.False(ball.IsActiveInHierarchy);
    }

    [Fact]
    public void Badges_count_new_and_upgradable_cards_and_unread_news()
    {
        var cards = Configuration.cardModelInfo;
        var hud = AddHud();
        var rail = _canvas.Part("Rail").Object.Add(new SideMenu());
        _canvas.Object.Add(new InGameNotificationManager(_game, rail, hud));
        var collection = rail.BadgeOf(MENU_SCREEN.COLLECTION);
        Session.UpdateBallDetails(new(Configuration.ballsListInfo[1].BallID, 1));
        Assert.Equal(0, collection.Count);

        foreach (var card in cards.Take(2)) Session.UpdateCardDetails(new(card.CardID, 1));
        Assert.Equal(2, collection.Count);
        // A new card that can be upgraded counts twice, but only once the player has enough coins.
        Session.UpdateCardDetails(new(cards[0].CardID, 50));
        Assert.Equal(2, collection.Count);
        Session.UpdateHUDValues(1_000_000, 0, 0, isDeduction: false);
        Assert.Equal(3, collection.Count);

        Session.removeCardNotificationFromList(cards[0].CardID, isCard: true);
        Assert.Equal(2, collection.Count);
        Assert.Equal((false, true),
            (Session.IsBallOrCardUnlockedRecently(cards[0].CardID, true), Session.IsBallOrCardUnlockedRecently(cards[1].CardID, true)));

        Assert.Equal(1, rail.BadgeOf(MENU_SCREEN.STORE).Count);
        foreach (var deal in _game.offers.Daily.dailyrewards) deal.purchase_count = 100;
        Session.UpdateHUDValues(1, 0, 0, isDeduction: false);
        Assert.Equal(0, rail.BadgeOf(MENU_SCREEN.STORE).Count);

        var mail = hud.Object.FindBelow<NoticeBadge>()!;
        Assert.Equal(Configuration.newsInfos.Count, mail.Count);
        _game.Managers!.newsManager.MarkRead(Configuration.newsInfos[0]);
        Assert.Equal(Configuration.newsInfos.Count - 1, mail.Count);
    }

    [Fact]
    public void Every_card_ball_league_and_court_in_the_configuration_has_a_picture()
    {
        var pictures = _game.commonCardResourceManager;
        Assert.All(Configuration.cardModelInfo, card => Assert.NotNull(pictures.GetCardImage(card.CardID)));
        Assert.All(Configuration.ballsListInfo, ball => Assert.Contains(BallLook.All, look => look.Id == ball.BallID));
        Assert.All(Configuration.leaguesModel!.leaguesInfo, league => Assert.NotNull(pictures.GetLeagueIconSprite(league.League_Id)));
        Assert.All(Configuration.itemListInfo, room => Assert.True(_game.menuResourceManagement.IsRoomEnabled(room.ID)));

        Assert.Null(pictures.GetCardImage("o0"));
        Assert.Null(pictures.GetBallIconImage(""));
        Assert.Same(pictures.GetBallIconImage("o85"), pictures.GetBallIconImage("tutorialball"));
        Assert.Null(pictures.GetLeagueIconSprite(""));
        Assert.Equal(WagerGateWayAssets.ComingSoon, _game.menuResourceManagement.GetWagerGateWayAsset("o0").spriteId);
    }

    RVHud AddHud() => _canvas.Part("TopBar").Object.Add(new RVHud(_game));

    sealed class Network(MainGameHandler game) : FBManager(game)
    {
        public Action<Picture?>? Answer { get; private set; }

        public override void RemoveAndUpdateNewProfilePic(string id, Action<Picture?> callback, bool IsSkipLoggedIn) => Answer = callback;
    }
}
