namespace Rimvale.Game.Tests;

public sealed class GameSessionManagerTests : IDisposable
{
    readonly TestGame _game = new();

    public GameSessionManagerTests()
    {
        _game.Root.InstallConfiguration(new()
        {
            itemListInfo = [Court("o22", 0), Court("o23", 50), Court("o24", 80)],
            cardModelInfo =
            [
                new()
                {
                    CardID = "o14", cardNameForAnalytics = "Ufo", cardCattagoryType = "oc5-o5", roomUnlock = "oc6-o22",
                    cardUpgradeModels = [new(), new() { cardCount = 10, coinsCost = 400 }, new() { cardCount = 20, coinsCost = 900 }],
                },
            ],
            ballsListInfo = [new() { BallID = "o82", type = "oc4-o38" }],
        });
        Session.Rooms = [new() { room_id = "o22" }];
        _game.Root.IntializeAllManagers();
    }

    public void Dispose() => _game.Dispose();

    GameSessionManager Session => _game.Session;

    [Fact]
    public void Currencies_never_fall_below_zero()
    {
        Session.HudInfo.coins = 30;
        Session.HudInfo.trophies = 30;
        Session.UpdateHUDValues(50, 0, 20, isDeduction: true, "shop", "hat");
        Assert.Equal((0, 10), (Session.HudInfo.coins, Session.HudInfo.trophies));
        Assert.Equal(["SPEND_CURRENCY CURRENCIES 50 oc2-o1"], _game.QuestNews);
        Assert.Equal(["PelloraCurrencySink type=Soft amount=50 name=shop details=hat modal_type= count=1"], _game.Events);
    }

    [Fact]
    public void Trophies_open_one_court_at_a_time()
    {
        Session.SetMaxUnlockedCourt();
        Assert.Equal("o22", Session.MaxUnlockedCourt!.ID);

        Session.UpdateHUDValues(0, 0, 100, isDeduction: false);
        Assert.Equal("o23", Session.MaxUnlockedCourt.ID);
        Assert.Equal(["GET_CROWNS CURRENCIES 100", "UNLOCK_COURT NONE 1 oc6-o23"], _game.QuestNews);

        Session.SetMaxUnlockedCourt();
        Session.SetMaxUnlockedCourt();
        Assert.Equal(("o24", 3), (Session.MaxUnlockedCourt.ID, Session.Rooms.Count));
    }

    [Fact]
    public void The_store_offers_coins_or_gems_that_the_player_lacks()
    {
        Session.HudInfo.coins = 100;
        Assert.True(Session.isCoinsAvailable("100"));
        Assert.False(Session.isCoinsAvailable("101"));
        Assert.False(Session.isCashAvailable("1", skipAlert: true));
        Assert.False(Session.isCashAvailable("1"));
        Assert.Equal(["NEED MORE COINS?", "NEED MORE GEMS?"],
            _game.Host.Scenes.Persistent.Root.Texts().Select(static text => text.ToUpperInvariant()).Where(static text =>
                text.StartsWith("NEED", StringComparison.Ordinal)));
    }

    [Fact]
    public void The_first_copies_unlock_a_card_or_ball()
    {
        Session.UpdateCardDetails(new("o14", 3));
        Session.UpdateCardDetails(new("o14", 2));
        Session.UpdateBallDetails(new("o82", 4));
        Session.UpdateBallDetails(new("o82", -10));
        Assert.Equal((5, 1, 0, 1), (
            Session.GetCardCount("o14"), Session.GetCardLevel("o14"), Session.GetBallCardCount("o82"),
            Session.GetBallUpgradedLevelNumberWithId("o82")));
        Assert.Equal(
        [
            "UNLOCK_ITEM CARDS 1 oc1-o14 oc5-o5", "COLLECT_CARD CARDS 3 oc1-o14 oc5-o5", "COLLECT_CARD CARDS 2 oc1-o14 oc5-o5",
            "UNLOCK_ITEM BALLS 1 oc3-o82 oc4-o38", "COLLECT_BALL BALLS 4 oc3-o82 oc4-o38", "COLLECT_BALL BALLS -10 oc3-o82 oc4-o38",
        ], _game.QuestNews);
        Assert.Equal((1, true), (_game.Root.collection.NewCards, Session.IsBallOrCardUnlockedRecently("o82", isCard: false)));
    }

    [Theory]
    [InlineData(10, 500, 1, CardUpgradeEvent.OnUpgradeSuccess, 2, 0, 100)]
    [InlineData(9, 500, 1, CardUpgradeEvent.OnUpgradeClick, 1, 9, 500)]
    [InlineData(10, 300, 1, null, 1, 10, 300)]
    [InlineData(99, 9999, 3, null, 3, 99, 9999)]
    public void Upgrading_a_card_uses_up_copies_and_coins(
        int copies, int coins, int level, CardUpgradeEvent? outcome, int newLevel, int copiesLeft, int coinsLeft)
    {
        Session.SessionCardDetails = [new() { card_id = "o14", cards_count = copies, level = level }];
        Session.HudInfo.coins = coins;
        Assert.Equal(outcome == CardUpgradeEvent.OnUpgradeSuccess, Session.IsCardReadyToUpgrade("o14"));

        var heard = new List<CardUpgradeEvent>();
        _game.Root.CardUpgrades.UpgradeCard("o14", heard.Add);
        Assert.Equal(outcome is { } told ? [told] : [], heard);
        Assert.Equal((newLevel, copiesLeft, coinsLeft), (Session.GetCardLevel("o14"), Session.GetCardCount("o14"), Session.HudInfo.coins));
        if (outcome != CardUpgradeEvent.OnUpgradeSuccess) return;

        Assert.Contains("UPGRADE_CARD CARDS 1 oc1-o14 oc5-o5", _game.QuestNews);
        Assert.Contains(
            "PelloraCardUpgrade card_name=Ufo card_level=1 upgrade_count=10 card_count=0 soft_currency_cost=400 hard_currency_cost=0",
            _game.Events);
        _game.RunUntil(() => _game.Server.Questions.Count > 0);
        Assert.Contains("{upgradeCardLevel(type:1,entity_id:14){status,validationResult,version}}", _game.Server.Questions[0].Body);
    }

    [Fact]
    public void A_social_account_does_not_replace_a_name_that_the_player_chose()
    {
        Session.SetProfileName("Ann", isFromFBSync: true);
        Session.userLocalDB.isProfileNameModified = true;
        Session.SetProfileName("Bob", isFromFBSync: true);
        Assert.Equal("Ann", Session.ProfileName);

        Session.UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.PROFILE_NAME);
        _game.RunUntil(() => _game.Server.Questions.Count > 0);
        Assert.Contains("""{updateUserProfile(facebook_id:\u0022 \u0022){status,validationResult,version}}""",
            _game.Server.Questions[0].Body);
    }

    static WagerGateWayInfo Court(string id, int trophies) => new()
    {
        ID = id, roomCatagoriCode = "oc6", roomIndex = int.Parse(id[1..]), Cost = [new() { UnlockTrophies = trophies }],
    };
}
