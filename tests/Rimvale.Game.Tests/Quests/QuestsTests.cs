using static Rimvale.Rules.QuestEventConditionType;
using static Rimvale.Rules.QuestEventType;

namespace Rimvale.Game.Tests;

public sealed class QuestsTests : IDisposable
{
    readonly ServedGame _served = new();

    public void Dispose() => _served.Dispose();

    RVQuestDataManager Quests => _served.Root.quests;

    QuestTaskHandler Handler => _served.Root.questTaskHandler;

    [Theory]
    [InlineData("cards of a kind", CARDS, "oc1-o50", COLLECT_CARD, CARDS, "oc1-o50", "oc5-o6", 3)]
    [InlineData("another card", CARDS, "oc1-o50", COLLECT_CARD, CARDS, "oc1-o51", "oc5-o6", 0)]
    [InlineData("cards of a rarity", CARDS, "oc5-o6", COLLECT_CARD, CARDS, "oc1-o50", "oc5-o6", 3)]
    [InlineData("any cards", CARDS, "", COLLECT_CARD, CARDS, "", "", 3)]
    [InlineData("anything", QuestEventConditionType.NONE, "", COLLECT_CARD, CARDS, "oc1-o50", "oc5-o6", 3)]
    [InlineData("another condition", BALLS, "", COLLECT_CARD, CARDS, "oc1-o50", "oc5-o6", 0)]
    [InlineData("another event", QuestEventConditionType.NONE, "", COLLECT_BALL, BALLS, "oc3-o82", "", 0)]
    public void Quests_count_only_the_events_that_they_ask_for(
        string _, QuestEventConditionType condition, string thing, QuestEventType happened, QuestEventConditionType about,
        string id, string rarity, int counted)
    {
        var quest = Add(COLLECT_CARD, condition, thing);
        Handler.UpdateQuest(happened, about, 3, id, rarity);
        Assert.Equal(counted, quest.progress);
        // The progress never exceeds the quest's goal.
        Handler.UpdateQuest(happened, about, 1000, id, rarity);
        Assert.Equal(counted == 0 ? 0 : quest.goal, quest.progress);
    }

    [Fact]
    public void Quests_count_all_events_in_quick_succession_and_keep_their_progress_after_a_restart()
    {
        _served.Do(WIN_GAME, 3);
        _served.Do(COMPLETE_GAMES, 4);
        Handler.UpdateQuest(WIN_GAME, BALLS, 1);
        // The server hasn't responded to the first update yet.
        Handler.UpdateQuest(WIN_GAME, BALLS, 1);
        Handler.UpdateQuest(WIN_GAME, BALLS, 1);
        // The quest "win-10" also counts the player's two wins in the lessons.
        Assert.Equal((2, 5), (Find("daily-win").progress, Find("win-10").progress));
        Handler.UpdateQuest(COMPLETE_GAMES, BALLS, 4);
        // The quest "friday-all" asks to finish the five other daily quests.
        Assert.Equal((2, 5), (Find("friday-all").progress, Find("friday-all").goal));

        _served.Leave();
        Assert.Equal((2, 5, 2), (Find("daily-win").progress, Find("win-10").progress, Find("friday-all").progress));
    }

    [Fact]
    public void The_main_menu_shows_a_daily_quest_unless_the_player_chooses_another_one()
    {
        // On a player's second day, the permanent quests are older than the daily ones, so they come first in the list.
        ((List<UserQuests>)Quests.GetLocalUserQuests()).Sort(static (one, other) => one.end_time.CompareTo(other.end_time));
        Assert.Equal(QuestCatagory.DAILY, Quests.Tracked!.Category);
        Quests.Track(Find("win-10"));
        Assert.Equal("win-10", Quests.Tracked!.quest_id);
    }

    [Fact]
    public void Opening_a_box_counts_for_quests_about_boxes_and_about_the_cards_in_it()
    {
        var (cards, boxes) = (Add(COLLECT_CARD, CARDS, ""), Add(OPEN_BOX, BOX_TYPE, "oc23-o277"));
        _served.Root.rewardBoxes.Give(new() { boxType = "o277", cards = "o50-1,o43-1,o14-1" }, "test");
        Assert.Equal((3, 1), (cards.progress, boxes.progress));
    }

    [Fact]
    public void Opening_a_box_from_a_quest_is_reported_to_quests_and_analytics()
    {
        RewardScreen.Give(_served.Root, new() { boxType = "o277", cards = "o50-1" }, "quest_claim", boxSource: "Quest");
        Assert.Single(_served.Game.QuestNews, "OPEN_BOX BOX_TYPE 1 oc23-o277");
        Assert.Single(_served.Game.Events, static told =>
            told.StartsWith("PelloraBoxOpen", StringComparison.Ordinal) && told.Contains("box_source=Quest"));
    }

    [Fact]
    public void Cards_and_baskets_in_a_match_count_for_the_quests_about_them()
    {
        var (all, magnets, broken, far) = (Add(PLAY_CARD, QuestEventConditionType.NONE, ""), Add(PLAY_CARD, CARDS, "oc1-o50"),
            Add(CARD_BREAKER, CARDS, "oc1-o50"), Add(SCORE_POINT, POINT_RANGE, "3"));
        var match = new MatchQuests(_served.Root);
        match.CountCard(PLAY_CARD, "o50");
        match.CountCard(PLAY_CARD, "o50");
        match.CountCard(PLAY_CARD, "o43");
        // Breaking a card doesn't count as playing it.
        match.CountCard(CARD_BREAKER, "o50");
        foreach (var zone in (int[])[1, 3, 3]) match.CountBasket(zone);
        var sent = _served.Root.Outbox.Count;
        var moves = match.Report(hasWon: true, coins: 50, "o85");
        Assert.All(moves, static move => Assert.Equal(move.Quest.quest_id == "win-10" ? 2 : 0, move.Before));
        Assert.Equal([3, 2, 1, 2], [all.progress, magnets.progress, broken.progress, far.progress]);
        Assert.Equal(1, _served.Root.Outbox.Count - sent);
    }

    [Fact]
    public void The_keyboard_focus_begins_at_the_first_reward_that_can_be_claimed()
    {
        Handler.UpdateQuest(COMPLETE_GAMES, BALLS, 2);
        var board = _served.Root.OpenPanel(new QuestPopupHandler());
        _served.Game.Host.RunFor(3);
        new SimulatedInput(_served.Game.Host).Strike(Key.Tab);
        _served.Game.Host.RunFor(0.1f);
        Assert.NotNull(board.FirstClaim);
        Assert.Same(board.FirstClaim, _served.Game.Host.Focus.Current);
    }

    [Fact]
    public void The_first_matches_count_for_all_quests_although_a_new_player_sees_only_one_quest()
    {
        _served.Change("json_set(state, '$.tutorial.quests', json('false'))");
        _served.Root.tutorialManager = _served.Root.Object.Add(new TutorialManager(_served.Root));
        for (var i = 0; i < 2; i++) _served.Play(hasWon: true);
        Assert.Equal([RVQuestDataManager.First], Quests.Daily.Select(static quest => quest.quest_id));
        Assert.Equal((2, 2, 4), (Find(RVQuestDataManager.First).progress, Find("daily-win").progress, Find("win-10").progress));
    }

    [Fact]
    public void All_quests_appear_after_the_first_claim_even_if_the_game_closes_before_the_server_responds()
    {
        _served.Change("json_set(state, '$.tutorial.quests', json('false'))");
        for (var i = 0; i < 2; i++) _served.Play(hasWon: true);
        Assert.Single(Quests.Daily);
        var quest = Find(RVQuestDataManager.First);
        _served.Root.serverGameState.UpdateGameState(new ClaimQuestRequest(quest.quest_id, quest.end_time));
        _served.Leave();
        Assert.True(Quests.Daily.Count() > 1);
    }

    [Fact]
    public void All_quest_names_fit_on_the_results_screen_at_full_size_in_every_language()
    {
        var texts = LocalizationManager.Of(_served.Root.Host);
        var screen = _served.Root.Host.Scenes.Persistent.Root.Screen("Names");
        foreach (var language in LocalizationConst.Languages)
        {
            texts.LoadLanguage(language);
            foreach (var details in _served.Root.rgVDDataHolder.questMainDetails)
            {
                var quest = new UserQuests
                {
                    goal = 30, Details = new() { questName = texts.Find($"quest_{details.QuestId}") ?? details.questName }
                };
                var name = screen.Part(details.QuestId).Object.Add(new MatchQuestsTile([new(quest, 0)])).Object.FindBelow<Label>()!;
                Assert.True(name.FindFittingSize() > name.Size - 0.1f, $"\"{name.Text}\" doesn't fit at full size.");
            }
        }
    }

    [Fact]
    public void A_claimed_quest_gives_its_reward_once_and_is_replaced_by_the_next()
    {
        var coins = _served.Game.Session.HudInfo.coins;
        _served.Do(WIN_GAME, 12);
        Handler.UpdateQuest(WIN_GAME, BALLS, 12);
        var quest = Find("win-10");
        Assert.True(_served.Game.Ask<bool>(answered => Quests.Claim(quest, answered)));
        Assert.Equal(coins + 200, _served.Game.Session.HudInfo.coins);
        Assert.True(_served.Game.Ask<bool>(answered => Quests.Claim(quest, answered)));
        Assert.Equal(coins + 200, _served.Game.Session.HudInfo.coins);

        _served.Game.RunUntil(() => Quests.GetLocalUserQuests().Any(static quest => quest.quest_id == "win-50"));
        Assert.DoesNotContain(Quests.AllTime, static quest => quest.quest_id == "win-10");
        Assert.Equal(10, Find("win-50").progress);
    }

    [Fact]
    public void Players_who_have_unlocked_challenges_can_earn_tickets_with_daily_quests()
    {
        _served.Change("""json_set(state, '$.rooms', json('[{"room_id":"o22"},{"room_id":"o23"},{"room_id":"o24"}]'))""");
        for (var day = 0; day < 7 && FindTicket() is null; day++)
        {
            _served.Pass(TimeSpan.FromDays(1));
            _served.Leave();
        }
        var quest = FindTicket()!;
        _served.Do(quest.Details.eventType, 1000);
        Handler.UpdateQuest(quest.Details.eventType, quest.Condition.Event_Condition1, 1000, quest.Condition.ConditionValue1);
        Assert.True(_served.Game.Ask<bool>(answered => Quests.Claim(quest, answered)));
        Assert.Equal(1, _served.Game.Session.SpecialStats.challenge_tickets);
        _served.Leave();
        Assert.Equal(1, _served.Game.Session.SpecialStats.challenge_tickets);

        UserQuests? FindTicket() =>
            Quests.Daily.FirstOrDefault(static quest => quest.reward_id.StartsWith(VDConstants.TICKETS_CATEGORY, StringComparison.Ordinal));
    }

    UserQuests Find(string id) => Quests.GetLocalUserQuests().Single(quest => quest.quest_id == id);

    /// <summary>Adds a quest that the server doesn't know.</summary>
    UserQuests Add(QuestEventType type, QuestEventConditionType condition, string thing)
    {
        var quest = new UserQuests
        {
            quest_id = $"{Guid.NewGuid()}", goal = 10, Details = new() { eventType = type },
            Condition = new() { Event_Condition1 = condition, ConditionValue1 = thing },
        };
        ((List<UserQuests>)Quests.GetLocalUserQuests()).Add(quest);
        return quest;
    }
}
