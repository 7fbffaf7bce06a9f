using System.Text.Json.Nodes;
using static Rimvale.Shared.RVAnalytics;

namespace Rimvale.Game.Tests;

public sealed class MetaAnalyticsManagerTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    MetaAnalyticsManager Analytics => _game.Root.metaAnalyticsManager;

    [Fact]
    public void Each_analytics_event_is_logged_with_its_fields()
    {
        Analytics.TriggerCurrencySinkEvent(Event.PelloraCurrencySource, RimvaleCurrencyType.Hard, 5, "box", "shoe", "free", count: 0);
        Analytics.TriggerCurrencySinkEvent(Event.Quest, RimvaleCurrencyType.Hard, 5, "box", "shoe", "free", count: 1);
        Analytics.TriggerPelloraBoxOpenEvent(new()
        {
            box_type = "Shoe", box_source = "Match", unlock_time = "3600", unlock_time_left = "60", unlock_cost = "2",
            slot = "1", num_empty_slots = "3",
            hard_currency_received = "4", soft_currency_received = "120", challenge_points_spent = 8,
            cardsReceived = "o14,o15", ballsReceived = "o82",
        });
        Analytics.TriggerMessageRead("news", "n1", "12");
        Analytics.TriggerMessageEngage("news", "n1", "buy");
        Analytics.TriggerFTUEMessageShownEvent(("step", 3));
        Analytics.TriggerFTUEStageStart(TutorialType.BOT_GAME);
        Analytics.TriggerFTUEStageEnd(TutorialType.SCORING_TIMER, shots: null);
        var shots = new ShotStatistics();
        shots.ShotResult(zone: 1, made: true, clean: true);
        shots.ShotResult(zone: 3, made: false, clean: false);
        Analytics.TriggerFTUEStageEnd(TutorialType.POWER_CARD, shots);
        Assert.Equal(
            [
                "PelloraCurrencySource type=Hard amount=5 name=box details=shoe modal_type=free",
                "PelloraBoxOpen box_type=Shoe box_source=Match unlock_time=3600 unlock_time_left=60 unlock_cost=2 slot=1 num_empty_slots=3 "
                + "currency_received=gems_4 coins_120 challenge_points_spent=8 cards_balls_received=cards_o14,o15 balls_o82",
                "PelloraMessageRead type=news id=n1 time_read=12",
                "PelloraMessageEngage type=news id=n1 option_id=buy",
                "PelloraFtueMessageShow step=3",
                "PelloraFtueStageStart step=main_menu_into_gameplay_flow",
                "PelloraFtueStageEnd step=",
                "PelloraFtueStageEnd step=power_card_use total_shots=2 shots_made=1 clean_shots_made=1",
            ],
            _game.Events);
    }

    [Theory]
    [InlineData(QuestCatagory.DAILY, 3, false, "type=Daily Quest name=SCORE 5 POINTS status=In Progress claim_status=In Progress")]
    [InlineData(QuestCatagory.DAILY, 5, false, "type=Daily Quest name=SCORE 5 POINTS status=Completed claim_status=Ready To Claim")]
    [InlineData(QuestCatagory.ACHIEVEMENT, 5, true, "type=All Time Quest name=SCORE 5 POINTS status=Completed claim_status=Claimed")]
    public void Analytics_events_about_quests_contain_the_quests_status(
        QuestCatagory category, int progress, bool isClaimed, string expected)
    {
        Analytics.TriggerQuestEvent(new()
        {
            quest_id = "q1", Details = new() { questName = "Score {0} points" }, Bucket = new() { Category = category },
            progress = progress, goal = 5, claim_status = isClaimed,
        });
        Assert.Equal([$"Quest id=q1 {expected}"], _game.Events);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    [InlineData(21, true)]
    [InlineData(22, false)]
    public void Additional_analytics_events_are_logged_for_the_first_matches_after_the_lessons(int matchesPlayed, bool expected)
    {
        _game.Root.InstallConfiguration(new() { RGMasterValues = new() { postFTUEGamesCount = 20 } });
        _game.Root.IntializeAllManagers();
        _game.Session.UserProfile.stats.matches_won = matchesPlayed;
        Analytics.TriggerPostFTUEGamePlayAnalytics(PANEL_TYPE.MainMenu, onLaunch: true);
        Analytics.TriggerPostFTUEGamePlayAnalytics(PANEL_TYPE.VsScreen, onLaunch: false);
        Analytics.TriggerPostFTUEGamePlayAnalytics(PANEL_TYPE.VsScreen, onLaunch: false);
        Analytics.TriggerPostFTUEGameStartEvent();
        string[] events =
        [
            $"MainMenuToGamePlay game_number={matchesPlayed - 1} screen_name=MainMenu visit_count=1 on_launch=True",
            $"MainMenuToGamePlay game_number={matchesPlayed - 1} screen_name=VsScreen visit_count=1",
            $"MainMenuToGamePlay game_number={matchesPlayed - 1} screen_name=VsScreen visit_count=2",
            $"PostFTUE_GameStart game_number={matchesPlayed - 1} games_won={matchesPlayed - 2} selected_ball_id= ball_name= court_name=",
        ];
        Assert.Equal(expected ? events : [], _game.Events);
    }

    [Fact]
    public void The_analytics_file_contains_each_event_of_a_match_once_even_after_a_reload()
    {
        MainGameHandler game = null!;
        using var match = new SimulatedMatch(duration: 20, connect: (host, parameters) =>
        {
            var nobody = new ServerSettings("http://127.0.0.1:9", "http://127.0.0.1:9/graphql", "none");
            MainGameHandler.Open(host, nobody).ReloadGame();
            game = MainGameHandler.Find(host)!;
            game.InstallConfiguration(new() { RGMasterValues = new() { postFTUEGamesCount = 20 } });
            game.IntializeAllManagers();
            game.gameSessionManager.UserProfile.stats = new() { matches_won = 3, matches_lost = 1 };
            game.gameSessionManager.userLocalDB.vdID = "ann";
            game.match = new(parameters) { Court = new() { Name = "Dock" } };
            return new Adapter(parameters, game);
        }) { Clumsiness = 0.1f };
        var shots = new int[4];
        var hits = new int[4];
        match.Driver.gameEventManager.OnBallResolved.Add((ball, result) =>
        {
            if (ball.enemyBall) return;
            shots[ball.baseScore]++;
            if (result.didScore) hits[ball.baseScore]++;
        });
        match.RunUntilDecided();

        var file = match.Host.Files.Player.PathOf(FileName);
        Assert.True(SpinWait.SpinUntil(() => File.Exists(file) && File.ReadLines(file).Count() >= 9, TimeSpan.FromMinutes(1)));
        var entries = File.ReadLines(file).Select(static line => JsonNode.Parse(line)!).ToList();
        Assert.Equal(
            [
                "SessionStart analytics", "SessionStart analytics", "PostFTUE_GameStart both", "PelloraPlayStart both",
                "PostFTUE_GameEnd analytics", "PostFTUE_GameEnd engagement", "PelloraPlayEnd both", "GameEndedEvent analytics",
                "GameEndedEvent engagement",
            ],
            entries.Select(static entry =>
                $"{entry["event"]} {(entry["analytics"] is null ? "engagement" : entry["engagement"] is null ? "analytics" : "both")}"));

        var byZone = entries[5]["engagement"]!;
        Assert.All([1, 2, 3], zone => Assert.Equal(
            ($"{shots[zone]}", $"{hits[zone]}"), ((string?)byZone[$"shots_{zone}_point"], (string?)byZone[$"shots_made_{zone}_point"])));
        var end = entries[6]["engagement"]!;
        Assert.Equal(
            ("ann", "Dock", $"{match.State.gameResult}", $"{shots.Sum()}", $"{hits.Sum()}", "4"),
            ((string?)end["user_id"], (string?)end["court"], (string?)end["result"], (string?)end["total_shots"],
                (string?)end["shots_made"],
                (string?)end["matches_played"]));
        Assert.Equal($"{match.State.LocalPlayerState.score}", (string?)entries[7]["analytics"]!["playerScore"]);
    }

    sealed class Adapter(GameStartParameters parameters, MainGameHandler game)
        : DummyMetaGameAdapter(parameters, analytics: game.metaAnalyticsManager)
    {
        public override WagerGateWayInfo? GetCurrentChallengeInfo() => game.gameSessionManager.challengeInfo;
    }
}
