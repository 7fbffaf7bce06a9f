using Rimvale.Rules.Cards;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Rules.Tests.Catalogue;

public class ArchiveTests
{
    static readonly GameCatalogue Shipped = GameCatalogue.Load(Content.Config);

    public static RG_VDDataHolder Read(GameCatalogue catalogue) => RG_VDDataRefiner.RefineArchive(catalogue.ToArchive().Zip);

    static string Value(CardModel card, int level, string key) =>
        card.cardUpgradeModels[level].propertyData.Single(property => property.key == key).value;

    [Fact]
    public void Clients_get_the_same_values_as_the_catalogue()
    {
        var game = Read(Shipped);

        var market = game.itemListInfo[1];
        Assert.Equal(("o23", "Market Square"), (market.ID, market.Name));
        Assert.Equal((1, 60, "oc24-o2"), (market.roomIndex, market.gametimer, market.courtID));
        Assert.Equal((50, 24), (market.Cost[0].Coins, market.Cost[0].UnlockTrophies));
        Assert.True(market.coinsStartRange > 0 && market.coinsEndRange > market.coinsStartRange);

        var magnet = game.cardModelInfo.Single(card => card.CardID == "o50");
        Assert.Equal(("Magnet", 250), (magnet.CardName, magnet.unlockPoints));
        Assert.Equal((Cardbehaviour.Booster, CARD_BALL_TYPE.COMMON), (magnet.cardbehaviour, magnet.cardTypeEnum));
        Assert.Equal(15, magnet.cardUpgradeModels.Count);
        Assert.Equal((2, 25), (magnet.cardUpgradeModels[1].cardCount, magnet.cardUpgradeModels[1].coinsCost));
        Assert.Equal(("5", "6.5"), (Value(magnet, 0, "duration"), Value(magnet, 14, "duration")));
        Assert.Equal(("1", "1.15"), (Value(magnet, 0, "effectiveness"), Value(magnet, 14, "effectiveness")));
        var blimp = game.cardModelInfo.Single(card => card.type == CARD_TYPE.BLIMP);
        Assert.Equal("0.9,3.6", Value(blimp, 0, "effectiveness"));

        var lantern = game.ballsListInfo.Single(ball => ball.Name == "Lantern");
        Assert.Equal((28f, true, 20), (lantern.onePointerChance, lantern.isitemonsale, lantern.maxOfferValue));
        Assert.Equal(DateTimeOffset.Parse("2026-12-01Z").ToUnixTimeSeconds(), lantern.startTime);

        Assert.Equal(Shipped.QuestBuckets.Select(bucket => bucket.Id), game.questBucketDetails.Select(bucket => bucket.QuestBucketId));
        Assert.Equal(Shipped.Quests.Count, game.questBucketDetails.Sum(bucket => bucket.questMainDetails.Count));
        Assert.Equal(9, game.leaguesModel.leaguesInfo.Count);
        Assert.Equal(5, game.tournamentStreak!.tournamentModel.tournamentsData[0].rankwise_rawardList.Count - 1);
        Assert.Equal(Shipped.News.Count, game.newsInfos.Count);
        Assert.Equal((2, true), (game.RGMasterValues.bucketID, game.RGMasterValues.isSkillUnlockCardsMode));
        Assert.Equal("o301-3", game.RGMasterValues.GetTutorialBox(TutorialBoxType.FirstOpponent).cards);
    }

    [Fact]
    public void Clients_read_the_optional_values_that_the_shipped_catalogue_leaves_out()
    {
        var (begin, end) = (new DateTimeOffset(2027, 3, 1, 0, 0, 0, default), new DateTimeOffset(2027, 4, 1, 0, 0, 0, default));
        var career = Shipped.Quests.First(static quest => quest.Bucket.Id == "career");
        var game = Read(Shipped with
        {
            MasterValues = Shipped.MasterValues with
            {
                FirstOpponentPath = 1.5, PowerCardPath = 1.25, PowerCardBall = Shipped.MasterValues.FirstBall,
                LessonTest = 3, FollowedMatches = 7,
                FriendCoins = 90, BotsHaveFaces = false, PathAtOnce = true, Cheats = true, OfferTime = TimeSpan.FromSeconds(8),
                VideosForCalendar = false,
                VisitsPerVideo = new(2, 6), WinsPerVideo = 9,
            },
            Quests =
            [
                career with
                {
                    Start = begin, End = end, Pause = TimeSpan.FromDays(2),
                    CardRarity = Shipped.Cards.First(static card => card.Rarity.Id == "rare").Rarity,
                },
            ],
            Offers = [Shipped.Offers[0] with { Praise = "Best of all" }],
            Challenges = [Shipped.Challenges[0] with { Difficulty = CHALLENGE_MODETYPE.HARD }],
        });

        var values = game.RGMasterValues;
        Assert.Equal((1.5f, 1.25f, "o85", 3, 7), (
            values.firstOpponentArcLengthOverride, values.powerCardArcLengthOverride, values.powerCardTutorialBallId, values.FtueABTestID,
            values.postFTUEGamesCount));
        Assert.Equal((90, false, true, true, 8f), (
            values.Fb_friend_JoinCost, values.botChanges, values.immediateDrawArc, values.enableCheat, values.cycleOfferItemDelay));
        Assert.Equal((0, 2, 6, 9), (values.adDailyCalendar, values.minVisitCount, values.maxVisitCount, values.adOnGameWinCount));
        var quest = Assert.Single(game.questMainDetails);
        Assert.Equal((begin.ToUnixTimeSeconds(), end.ToUnixTimeSeconds(), 172_800), (quest.startDate, quest.endDate, quest.cooldown));
        var goal = Assert.Single(game.questGoalsInfo);
        Assert.Equal((QuestEventConditionType.CARDS, "oc5-o6"), (goal.Event_Condition1, goal.ConditionValue1));
        Assert.Equal("Best of all", Assert.Single(game.storeItemsHashTable[VDConstants.STORE_OFFERS_CATEGORY]).offerText);
        Assert.Equal(CHALLENGE_MODETYPE.HARD, Assert.Single(game.challengeMainConfigDetails).challengeMode);
    }

    [Fact]
    public void Every_bot_that_a_player_can_meet_has_a_profile_and_load_outs()
    {
        var game = Read(Shipped);

        Assert.All(game.matchMakingCriteriasModel, rung =>
            Assert.Contains(game.botProfiles, bot => bot.Bot_Profile_ID == rung.bot_profile));
        Assert.All(game.itemListInfo, court =>
        {
            var loadOuts = game.botCourtWiseData.Single(data => data.Id == court.ID).LoadOuts;
            Assert.All(game.botProfiles.SelectMany(bot => bot.Load_out_Id), id =>
                Assert.Contains(loadOuts, loadOut => loadOut.Load_out_Id == id));
        });
    }

    [Theory]
    [InlineData(2, 0, 2, "profile_easy1")]
    [InlineData(3, 2, -2, "profile_easy2")]
    [InlineData(40, 42, -2, "profile_easy2")]
    [InlineData(40, 42, 99, "profile_ace1")]
    public void New_players_get_easy_bots_and_others_get_bots_that_suit_their_streak(long won, long lost, long streak, string expected) =>
        Assert.Equal(
            expected,
            MatchMakingCriteriaModel.FindBot(Read(Shipped).matchMakingCriteriasModel,
                new() { matches_won = won, matches_lost = lost, actual_streak = streak }));

    [Fact]
    public void Equal_catalogues_give_equal_archives_and_changed_ones_get_a_new_version()
    {
        var first = Shipped.ToArchive();
        var again = GameCatalogue.Load(Content.Config).ToArchive();
        var changed = (Shipped with { News = [] }).ToArchive();

        Assert.Equal(first.Zip, again.Zip);
        Assert.Equal(first.Version, again.Version);
        Assert.NotEqual(first.Version, changed.Version);
    }
}
