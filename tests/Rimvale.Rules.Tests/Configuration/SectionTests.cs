/*
 * Tests section by section what the refined holder contains: courts, balls, cards, master values,
 * boxes, bots, events, aiming, quests, the store and news. Tests of plain values look at the
 * shared Holder and depend on the contents and order of the sample GameInfo.json. Tests of
 * variants change a SampleConfiguration of their own and read that, which leaves the shared one as
 * it was. Changing the sample file therefore means going through the expected values here.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Xunit;

namespace Rimvale.Rules.Tests;

public class SectionTests
{
    /// <summary>
    /// Shared with other test classes, so tests must not change it.
    /// </summary>
    static readonly RG_VDDataHolder Holder = SampleConfiguration.Holder;

    [Fact]
    public void Courts_are_read_with_their_fees_and_prizes()
    {
        var (first, second) = (Holder.itemListInfo[0], Holder.itemListInfo[1]);

        Assert.Equal((0, 1), (first.roomIndex, second.roomIndex));
        Assert.Equal((100, 900, 1, 9), (first.coinsStartRange, first.coinsEndRange, first.gemsStargeRange, first.gemsEndRange));
        // The gym bag has one table, which is used for the second court too.
        Assert.Equal((300, 900), (second.coinsStartRange, second.coinsEndRange));
        Assert.Equal(50, first.Cost[0].Coins);
        Assert.Equal((20, 15, 400, 90),
            (first.rewards[0].WinTrophys, first.rewards[0].loseTrophys, first.rewards[0].MaxTrophys, first.rewards[0].Coins));
    }

    /// <summary>
    /// The index is the number in the file less 1, so "3" gives 2. Text that isn't a number isn't
    /// an error but ends up as -1, while a missing key gives 0 for this court.
    /// </summary>
    [Theory]
    [InlineData("3", 2)]
    [InlineData("x", -1)]
    [InlineData(null, 0)]
    public void The_index_of_a_court_counts_from_1_in_the_configuration_file(string? text, int expected)
    {
        var sample = new SampleConfiguration();
        // Removed first so that the null case really tests a missing key.
        sample.Entity("oc6").Remove("roomIndex");
        if (text is not null)
            sample.Entity("oc6")["roomIndex"] = text;

        Assert.Equal(expected, sample.Read().itemListInfo[0].roomIndex);
    }

    [Fact]
    public void Balls_are_read_with_the_court_that_unlocks_them_their_sale_and_their_stats()
    {
        var ball = Holder.ballsListInfo[1];

        Assert.Equal(("oc6-o23", CARD_BALL_TYPE.EPIC), (ball.roomUnlock, ball.ballTypeEnum));
        // Exact comparison of floats works here, because a decimal text and the same literal in
        // code are rounded to the same float.
        Assert.Equal((50f, 0.33f, 0.33f), (ball.onePointerChance, ball.twoPointerChance, ball.threePointerChance));
        Assert.Equal((1700000000L, 1700086400L), (ball.startTime, ball.endTime));
        Assert.Equal(10, ball.maxOfferValue);
        Assert.Equal((SG_COST_TYPE.CASH, 20), (ball.PurchaseCostBallAvailable[1].costType, ball.PurchaseCostBallAvailable[1].cost));
        // The icon follows from the property's key. A key without an icon, such as Glow, stays in
        // the list with NONE.
        Assert.Equal(
            [("3_Point_Zone_Spawn", "3", STATSICONS.THREE_POINT_RANGE), ("Spawn_Speed", "5", STATSICONS.BALL_RESPAWN_SPEED),
                ("Glow", "0", STATSICONS.NONE)],
            ball.propertyList.Select(property => (property.key, property.infoValue, property.statsIcons)));
    }

    [Fact]
    public void Cards_are_read_with_the_court_that_unlocks_them_and_their_levels()
    {
        var card = Holder.cardModelInfo[1];

        // The second court unlocks o1, which must not be mistaken for o12.
        Assert.Equal(("oc6-o22", "oc6-o23"), (card.roomUnlock, Holder.cardModelInfo[2].roomUnlock));
        // Each pair is one level's coins and copies. The first level costs nothing.
        Assert.Equal([(0, 0), (100, 4), (0, 8)], card.cardUpgradeModels.Select(level => (level.coinsCost, level.cardCount)));
        Assert.Equal(
            ["duration", "1stUseCooldown", "CasterCleanShotMod", "effectivenesspercentage", "effectivenesstext"],
            card.cardUpgradeModels[0].propertyData.Select(property => property.key));
        // Index 3 is effectivenesspercentage, whose infoValue may be a word and not a number, so
        // code that shows it can't simply parse it.
        Assert.Equal("good", card.cardUpgradeModels[0].propertyData[3].infoValue);
        Assert.Equal("0", card.cardUpgradeModels[1].propertyData[0].value);
        Assert.Equal(["o14", "o1"], card.cardCancelIds!);
        // A card that cancels no others has null here, not an empty list, so callers must check
        // for it.
        Assert.Null(Holder.cardModelInfo[0].cardCancelIds);
        // This card's table has only one row, so there is no upgrade.
        Assert.Empty(Holder.cardModelInfo[2].cardUpgradeModels);
    }

    [Fact]
    public void Decks_are_read_with_the_courts_that_unlock_their_slots()
    {
        var deck = Assert.Single(Holder.deckInfo);
        // Slots keep their order: the first court unlocks three and the second court the other
        // three.
        Assert.Equal(["oc6-o22", "oc6-o22", "oc6-o22", "oc6-o23", "oc6-o23", "oc6-o23"], deck.slotsData.Select(slot => slot.roomID));
    }

    /// <summary>
    /// These defaults apply to absent keys only. A key that is there but empty can give something
    /// else: the cooldown is 8 here, but 0 for the empty text in the next test.
    /// </summary>
    [Fact]
    public void Missing_values_in_the_master_configuration_get_their_defaults()
    {
        var values = Holder.RGMasterValues;

        Assert.Equal((500, 20), (values.Coins, values.Gems));
        Assert.Equal([("o14", 2), ("o12", 1)], values.defaultCards.Select(card => (card.card_id, card.cards_count)));
        Assert.Equal(("o001", 2), (values.spcialBoxType, values.specialBoxMaxCount));
        Assert.Equal((8, 86400, 20, 3, -1, 5f), (
            values.maxAdsPerDay, values.adCountResetTime, values.postFTUEGamesCount, values.adOnGameWinCount, values.adDailyCalendar,
            values.cycleOfferItemDelay));
        Assert.Equal((1, 3, 10, 7, 30, 30, "o204", 8), (
            values.minVisitCount, values.maxVisitCount, values.firstOpponent, values.firstOpponentBotCap, values.powerCardPlayerScore,
            values.powerCardBotScore, values.PowercardUse, values.ftuePowerCardCooldown));
        Assert.Equal((true, true, 0), (values.isVsFriendsEnabled, values.isSkillUnlockCardsMode, values.bucketID));
    }

    [Fact]
    public void Switches_and_lists_in_the_master_configuration_have_special_formats()
    {
        var sample = new SampleConfiguration();
        // The formats differ by key, so no general rule for switches works: "true" turns VsFriends
        // off and "false" leaves immediateDrawArc on. A single "5" isn't a range of visits and
        // gives 0 for both ends, not the defaults 1 and 3. The number 1 for showVideoAds gives 0.
        foreach (var (key, value) in new (string, JsonNode)[]
        {
            ("FTUEPowerCardCooldown", ""), ("VsFriends", "true"), ("immediateDrawArc", "false"), ("showAdAfterScreenVisits", "5"),
            ("PowercardUse", "20,15"), ("showVideoAds", 1), ("FTUEBox1", "10-20#5#0#0#3600"),
        })
            sample.MasterValues[key] = value;

        var values = sample.Read().RGMasterValues;

        Assert.Equal(0, values.ftuePowerCardCooldown);
        Assert.Equal((false, true), (values.isVsFriendsEnabled, values.immediateDrawArc));
        Assert.Equal((0, 0), (values.minVisitCount, values.maxVisitCount));
        // The pair "20,15" is split into the scores of player and bot, and PowercardUse itself
        // then becomes o208 instead of the o204 that a missing key gives.
        Assert.Equal((20, 15, "o208"), (values.powerCardPlayerScore, values.powerCardBotScore, values.PowercardUse));
        Assert.Equal(0, values.showVideoAds);
        // The first part, 10-20, is the range of coins. The cost of speeding up isn't in the text
        // but is worked out: 1 for this box, and 0 for the short one in
        // Tutorial_boxes_are_read_with_their_cards.
        Assert.Equal((10, 20, 1), (
            values.GetTutorialBox(TutorialBoxType.FirstOpponent).coinsStart, values.GetTutorialBox(TutorialBoxType.FirstOpponent).coinsEnd,
            values.GetTutorialBox(TutorialBoxType.FirstOpponent).speedupCost));
        // The read above succeeded, so a bad box text is found only when the box is asked for, and
        // then as a FormatException. Callers can't count on ConfigurationException here.
        Assert.Throws<FormatException>(() => values.GetTutorialBox(TutorialBoxType.PowerCard));
    }

    /// <summary>
    /// Unlike the switches above, these stop the whole read. 2147483648 is one more than an int can
    /// hold, and DefaultCards has an id without a count.
    /// </summary>
    [Theory]
    [InlineData("SocialLoginReward", "10#5#0")]
    [InlineData("videoAdResetDuration", "2147483648")]
    [InlineData("DefaultCards", "o5")]
    [InlineData("Freebox", "o001")]
    public void Invalid_values_in_the_master_configuration_are_rejected(string key, string value)
    {
        var sample = new SampleConfiguration();
        sample.MasterValues[key] = value;

        Assert.Equal($"masterValues.{key}", Assert.Throws<ConfigurationException>(sample.Read).Key);
    }

    [Fact]
    public void Tutorial_boxes_are_read_with_their_cards()
    {
        // The parts are separated by #. A single 5 for the gems is both start and end. Cards lose
        // their group code and what follows the $, and their counts add up: 2 and 1 make 3. With
        // six parts the last one, 90, is the duration, not the 60 before it.
        var box = RGMasterValues.GetTutorialBox("10-20#5#oc1-o12-2,oc5-o6-1$1,1-2,0,0#0#60#90");

        Assert.Equal((5, 5, 90, 0), (box.gemsStart, box.gemsEnd, box.unlockDuration, box.speedupCost));
        Assert.Equal(("o12-2,o6-1", 3, "", 0), (box.cards, box.cardsCount, box.balls, box.ballsCount));
    }

    /// <summary>
    /// The chance is 1 divided by the size of the range, max - min + 1, as a rounded percentage.
    /// From 100 to 200 that is 1/101, about 1%; from 50 to 50 it is 1/1; from 2.5 to 4 it is 1/2.5,
    /// which is 40%. The space at the end belongs to the text.
    /// </summary>
    [Theory]
    [InlineData("100,200", "100", "200", "1% ")]
    [InlineData("50,50", "50", "50", "100% ")]
    [InlineData("2.5,4", "2.5", "4", "40% ")]
    public void Boxes_show_their_range_of_coins_and_the_chance_of_the_maximum(string count, string min, string max, string chance)
    {
        RewardBoxType box = new()
        {
            code = "o1", rewardsTable = [new() { rewardTabelList = [new() { rewardType = "oc2-o1", rewardCount = count }] }]
        };

        var info = Vd_RewardBoxInfo.GetCourtRewardBoxInfoFromVD([box], "o1", 7)!;

        // The box has a row for coins only, so the range of gems is null and not 0.
        Assert.Equal((min, max, chance, null), (info.coinsStartRange, info.coinsEndRange, info.chanceForMaxCoins, info.gemsEndRange));
        // An unknown box gives null rather than an exception.
        Assert.Null(Vd_RewardBoxInfo.GetCourtRewardBoxInfoFromVD([box], "o2", 0));
    }

    [Fact]
    public void Bots_are_read_with_their_load_outs()
    {
        var bot = Assert.Single(Holder.botProfiles);
        Assert.Equal(("bot_a", 1.2f, 0f), (bot.Bot_Profile_ID, bot.Min_Throw_Time, bot.Max_Throw_Time));
        Assert.Equal(["3", "4"], bot.Load_out_Id);
        Assert.Equal(["o22", "o23"], Holder.botCourtWiseData[0].LoadOuts[0].court_range);
        // The second rule comes out with a streak of 0 and no bot profile, so users of the list
        // must expect a null profile.
        Assert.Equal([(3, "bot_a"), (0, null)], Holder.matchMakingCriteriasModel.Select(rule => (rule.win_streak, rule.bot_profile)));
    }

    [Fact]
    public void The_hoop_and_zones_of_a_court_are_read_from_other_configuration_groups()
    {
        var (own, plain) = (Holder.coursInfo[0], Holder.coursInfo[1]);

        // The court's hoop is an inactive entity, which is used all the same.
        Assert.Equal((true, 0.9f, 0.7f, 0.5f), (own.useSpecificCourtParameters, own.HoopScale, own.backBoardBounciness, own.rimBounciness));
        Assert.Equal((true, 5f, "o8"), (own.useSpecificPointRanges, own.x3_max, own.spawnWeightsId));
        // This court has neither hoop nor zones of its own: both flags are false and the scale is
        // 1.
        Assert.Equal((false, false, 1f), (plain.useSpecificCourtParameters, plain.useSpecificPointRanges, plain.HoopScale));

        var sample = new SampleConfiguration();
        // The reference is a qualified code, group oc31 and item o5, and the court takes its
        // x1_min of -2 from there.
        sample.Entity("oc24")["pointrangeid"] = "oc31-o5";
        Assert.Equal(-2, sample.Read().coursInfo[0].x1_min);
        sample.Groups.RemoveAll(group => (string)group!["code"]! == "oc32");
        // The same sample is read again without oc32. The error names the court's key that refers
        // to the group, since that is what can't be resolved.
        Assert.Equal("courtparameterid", Assert.Throws<ConfigurationException>(sample.Read).Key);
    }

    [Fact]
    public void Events_run_from_their_first_day_to_the_end_of_their_last_day()
    {
        var streak = Assert.Single(Holder.streakEventsInfo);
        Assert.Equal(RGGameType.SpecialEvent_RegularStreak, streak.gameType);
        // The end is midnight UTC after the last day, so that whole day still belongs to the
        // event.
        Assert.Equal(
            (new DateTimeOffset(2021, 3, 1, 0, 0, 0, TimeSpan.Zero), new DateTimeOffset(2021, 4, 1, 0, 0, 0, TimeSpan.Zero)),
            (DateTimeOffset.FromUnixTimeSeconds(streak.startUTCTimeStamp), DateTimeOffset.FromUnixTimeSeconds(streak.endUTCTimeStamp)));
        Assert.Equal([2, 0], streak.zones);
        Assert.Equal([new(2, StreakRewardType.Box, 1, "oc23-o002")], streak.mileStones);
        // Texts aren't trimmed and empty ones are kept: " Win" has its leading space and the last
        // entry is "".
        Assert.Equal(["Score", " Win", ""], streak.ruleTexts!);
    }

    /// <summary>
    /// Dates are day, month and year. "1,3" has no year, and the second month has no 31st day. Such
    /// events vanish without an exception, whereas a missing date key stops the read, as
    /// ReadingTests checks.
    /// </summary>
    [Theory]
    [InlineData("eventType", "5")]
    [InlineData("eventStartTime", "1,3")]
    [InlineData("eventEndTime", "31,2,2021")]
    public void Events_with_an_unknown_kind_or_an_invalid_date_are_left_out(string key, string value)
    {
        var sample = new SampleConfiguration();
        sample.Entity("oc12")[key] = value;

        Assert.Empty(sample.Read().streakEventsInfo);
    }

    [Fact]
    public void Each_card_of_a_challenge_has_a_level_and_each_reward_a_count()
    {
        var rules = Assert.Single(Holder.singlePlayerRulesModels);

        Assert.Equal((-1f, "o82", 2, 8f), (rules.duration, rules.ballOverride, rules.ballOverrideLevel, rules.timePerBall));
        Assert.Equal(["o14", "o12"], rules.sequences[0].cards);
        // Levels match the cards by position: o14 has level 3 and o12 has level 5. The two lists
        // must stay equally long and in the same order.
        Assert.Equal([3, 5], rules.sequences[0].cardLevels);
        Assert.Equal("o8", rules.sequences[0].spawnWeightsId);
        // A sequence without cards has an empty list, not null, so it can be looped over directly.
        Assert.Empty(rules.sequences[1].cards);
        Assert.Equal([new("oc23-o001", 1), new("oc2-o1", 500)], rules.mileStones[0].completionRewards);
        Assert.Equal([2, -1], rules.pointMultipliers);
    }

    [Fact]
    public void The_tournament_runs_as_long_as_its_rounds()
    {
        // The difference is 32400 seconds, nine hours, which is the length of the rounds.
        Assert.Equal((1700000000L, 1700032400L), (Holder.tournamentStreak!.startUTCTimeStamp, Holder.tournamentStreak.endUTCTimeStamp));

        var sample = new SampleConfiguration();
        sample.Entity("oc15")["eventdata"] = new JsonArray();
        var without = sample.Read().tournamentStreak!;
        // With no rounds the start can't come from them, so the entity's own start time is used,
        // read as UTC.
        Assert.Equal(new(2021, 3, 1, 10, 0, 0, TimeSpan.Zero), DateTimeOffset.FromUnixTimeSeconds(without.startUTCTimeStamp));
        Assert.Equal(0, without.TournamentRounds.fr_et);
    }

    [Fact]
    public void Missing_aim_settings_get_other_defaults_than_a_new_AimConfig_has()
    {
        // A missing setting gets the reader's default, so look there for these values and not at
        // the initial values in AimConfig.
        var aim = Holder.aimConfig!;
        Assert.Equal((false, true, 0.33f, 1.75f, 1f, 38f), (
            aim.usePowerBar, aim.showForceArrow, aim.aimAssistWaitTime, aim.minVelocityMagnitude,
            aim.dragReticleScale, aim.maxVelocityLimit));
        Assert.Equal(new Vector2(-3, 7), aim.startUpVelocity);

        var guide = Assert.Single(Holder.aimGuideConfig);
        Assert.Equal(("oc36-o330", 0.2f, 3, true), (
            guide.code, guide.checkMarkSensitivity, guide.numMissedForSlingShotInstructions, guide.showTutorialHand));
    }

    [Fact]
    public void Vibration_patterns_are_read_for_each_kind_of_basket()
    {
        var haptics = Holder.hapticsConfigModel!;
        // The two-pointer differs from both others, so mixing it up with either of them would
        // fail.
        Assert.Equal((true, HapticsMode.ImpactHeavy, HapticsMode.None, HapticsMode.ImpactHeavy), (
            haptics.hapticsStatus, haptics.onePointer, haptics.twoPointer, haptics.threePointer));
    }

    [Fact]
    public void Bundles_for_this_platform_are_sorted_by_priority() =>
        Assert.Equal(["court2", "court1"], Holder.bundleAssetsList.Select(bundle => bundle.type));

    /// <summary>
    /// The last list replaces the earlier ones. If they were joined, Assert.Single would fail.
    /// </summary>
    [Fact]
    public void If_there_are_several_lists_of_surveys_the_last_one_is_used() =>
        Assert.Equal(3, Assert.Single(Holder.targetedMobileSurveysInfo!).day);

    [Fact]
    public void Quest_buckets_offer_at_most_the_quests_that_they_have()
    {
        var bucket = Assert.Single(Holder.questBucketDetails);

        Assert.Equal(["q1", "q2", "q3"], bucket.questMainDetails.Select(quest => quest.QuestId));
        Assert.Equal((3, 2), (bucket.questsPerDay, bucket.questCap));
        // Rewards are held per court. Looking at both index 0 and index 9 catches a list that is
        // shifted, and a list with fewer than ten entries throws.
        Assert.Equal(("oc2-o1-50", "oc2-o1-500"), (bucket.questMainDetails[0].Court_Reward[0], bucket.questMainDetails[0].Court_Reward[9]));
        Assert.Equal((3, 30), (Holder.questGoalsInfo[0].Court_Value[0], Holder.questGoalsInfo[0].Court_Value[9]));
    }

    [Fact]
    public void Challenges_are_read_and_calendar_months_are_sorted()
    {
        var challenge = Assert.Single(Holder.challengeMainConfigDetails);
        Assert.Equal(12, challenge.objectId);
        Assert.Equal("Shoot <b> 5 balls </b> against Lower Ceiling and Bounce shoot.", challenge.challengeRulesText);
        // Months follow the calendar; sorted by name, February would come first.
        Assert.Equal(["January", "February"], Holder.dailyCalendarInfos.Select(month => month.month));
        Assert.Equal([100, 5], Holder.dailyCalendarInfos[0].rewardInfos.Select(reward => reward.rewardCount));
    }

    [Fact]
    public void The_store_lists_items_offers_and_deals()
    {
        var store = Holder.storeItemsHashTable;

        // Compares the order of the sections as well, so code that builds the store must add them
        // in this order.
        Assert.Equal(["oc14", "oc22", "oc21", "oc19", "oc3", "oc20"], store.Keys);
        Assert.Equal(["o2", "o3", "o1"], store["oc14"].Select(offer => offer.objectCode));
        Assert.Equal(["10", "2"], store["oc14"][0].storeOffersInfo!.Select(line => line.id));
        Assert.Equal([100, 500], store["oc19"][0].StoreInfo!.Select(item => item.Amount));
        Assert.Equal([(SG_REWARD_TYPE.BOX, "o001"), (SG_REWARD_TYPE.BOX, "o002")],
            store["oc21"][0].StoreInfo!.Select(item => (item.rewardType, item.packRewardObjectCode!)));
        Assert.Equal("o82", Assert.Single(store["oc3"][0].StoreInfo!).packRewardObjectCode);
        // A deal without a range of chances has null there, and one without an id has an empty
        // text, so rewardIndexID isn't a usable key for each deal.
        Assert.Equal(
            [("r1", null), ("r3", new(95, 98)), ("", new(0, 97)), ("r2", null)],
            store["oc22"][0].dailyRewards!.Select(deal => (deal.rewardIndexID, deal.rangeChance)));
    }

    [Fact]
    public void The_newest_news_comes_first_and_each_item_has_the_right_kind()
    {
        // The announcement whose offers are null must be skipped without an error. The offers are
        // listed oldest first, so the expected order proves that they are sorted.
        const string Text = """
            { "announcements": [ { "offers": null }, { "offers": [
                { "id": "1", "offerTitle": "Old", "description": "", "fromDate": "2025-01-30", "ipadImage": [] },
                { "id": "2", "offerTitle": "New", "description": "Read me", "fromDate": "2025-01-31", "ipadImage": [] },
                { "id": "3", "offerTitle": "Newest", "description": "Look", "fromDate": "2025-02-01", "ipadImage": ["a/1.png", "a/2.png"] } ] } ] }
            """;

        var news = RG_VDDataRefiner.RefineGameInfo(new SampleConfiguration().Root.ToJsonString(), Text).newsInfos;

        Assert.Equal(["3", "2", "1"], news.Select(item => item.id));
        // An image decides the kind even if there is a description, then comes the text; with
        // neither, the kind is NONE.
        Assert.Equal([NewsType.IMAGE, NewsType.TEXT, NewsType.NONE], news.Select(item => item.alertType));
        Assert.Equal("a/1.png,a/2.png", news[0].ipadImage);
        // A DateTime without a kind is taken as local time, so news starts at local midnight,
        // unlike the events above, which use UTC.
        Assert.Equal(new DateTimeOffset(new DateTime(2025, 2, 1)).ToUnixTimeSeconds(), news[0].startTime);
    }
}
