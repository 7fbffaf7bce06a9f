namespace Rimvale.Game.Tests;

/// <summary>Tests of the lessons that a new player gets in their first ten minutes, with the whole game and a real server.</summary>
public sealed class FirstRunTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void The_lessons_lead_from_the_first_throw_through_a_match_with_cards_to_the_menu()
    {
        string had;
        using (var game = new WholeGame(_folder, isNew: true))
        {
            Follow(game, TutorialType.SLINGSHOT);
            Follow(game, TutorialType.FIRST_OPPONENT);
            Follow(game, TutorialType.POST_MATCH);
            Follow(game, TutorialType.OPEN_SHOE_BOX);
            Follow(game, TutorialType.BOT_GAME);
            Follow(game, TutorialType.POWER_CARD);
            had = Describe(game);
            Follow(game, TutorialType.POWER_CARD, () => game.Scene == "MainMenu");
            Assert.False(game.Host.KeepsScreenOn);
        }
        using var next = new WholeGame(_folder, isNew: true);
        next.RunToMenu();
        // Some lessons only start later.
        Assert.Equal((false, true), (next.Root.IsLessonPending(TutorialType.ALL), next.Root.IsLessonPending(TutorialType.FIRST_PVP)));
        Assert.Equal(had, Describe(next));
        Assert.Contains("2 wins, 2 in a row", had);
        Assert.Contains("1 cards played", had);
        Assert.Contains($"daily-win 2, win-10 2, crowned {2 * next.Root.rgVDDataHolder.itemListInfo[0].rewards[0].WinTrophys}", had);
    }

    [Fact]
    public void The_next_lesson_follows_after_a_restart_even_if_the_last_result_never_reached_the_server()
    {
        var had = "";
        foreach (var lesson in (TutorialType[])
            [TutorialType.SLINGSHOT, TutorialType.FIRST_OPPONENT, TutorialType.OPEN_SHOE_BOX,
                TutorialType.BOT_GAME, TutorialType.POWER_CARD])
        {
            using var game = new WholeGame(_folder, isNew: true);
            game.RunUntil(() => game.Root?.tutorialManager is { currentTutorialType: not TutorialType.NONE });
            if (had != "") Assert.Equal((lesson, had), (game.Root.tutorialManager!.currentTutorialType, Describe(game)));
            game.Gate.ClosesBefore = "updateTutorialStepsInfoD";
            Follow(game, lesson);
            had = Describe(game);
        }
    }

    static bool HidesWords(Host host, TapHand hand)
    {
        if (host.Find<CoachBoard>() is not { IsShown: true } coach) return false;
        var size = host.Art["match/hand"].Size;
        var away = Vector2.Abs(hand.Place + new Vector2(size.X, -size.Y) / 2 - coach.Object.Position);
        return away.X < (size.X + coach.Size.X) / 2 && away.Y < (size.Y + coach.Size.Y) / 2;
    }

    static string Describe(WholeGame game)
    {
        var session = game.Root.gameSessionManager;
        var (has, stats) = (session.HudInfo, session.UserProfile.stats);
        return $"""
            {has.coins} coins, {has.cash} gems, {has.trophies} trophies, {stats.matches_won} wins, {stats.continuous_games_won} in a row
            {stats.total_booster_cards_used} cards played
            {string.Join(' ', session.SessionCardDetails.Select(static card => $"{card.card_id}-{card.cards_count}").Order())}
            {string.Join(' ', session.SessionBallsDetails.Select(static ball => $"{ball.ball_id}-{ball.balls_count}").Order())}
            {string.Join(' ', session.RewardBoxes.regular.Select(static box => $"{box.slot_number}:{box.box_type}"))}
            {string.Join(", ", game.Root.quests.GetLocalUserQuests().Where(static quest => quest.progress > 0 && !quest.quest_id.Contains("day-")).Select(static quest => $"{quest.quest_id} {quest.progress}"))}
            """;
    }

    /// <summary>
    /// Plays a lesson to its end, or until a condition is met: taps where the hand points, throws when there is a ball, and otherwise taps
    /// to continue.
    /// </summary>
    static void Follow(WholeGame game, TutorialType lesson, Func<bool>? isDone = null)
    {
        GameManager? match = null;
        SimulatedPlayer? player = null;
        List<TapHand> hands = [];
        var last = 0.0;
        game.RunUntil(() =>
        {
            if (game.Host.Find<GameManager>() is { tutorialDriver: not null } other && other != match)
                (match, player) = (other, new(other, Skill.Expert, new(1)));
            hands.Clear();
            foreach (var scene in game.Host.Scenes.Open) scene.Root.CollectBelow(hands);
            var shown = hands.Find(static hand => hand.IsShown);
            if (shown is null && match is { IsActiveInHierarchy: true, worldSimulation.ball: not null, gsm.playerInputEnabled: true })
                player!.Play();
            else if (game.Host.Clock.RealNow - last > 1)
            {
                if (shown is not null) Assert.False(HidesWords(game.Host, shown), $"In {lesson}, the hand covers the coach's text.");
                // If no hand points anywhere in a menu lesson, press Enter instead of tapping. It continues the lesson even if a screen has
                // opened meanwhile.
                if (shown is null && game.Host.Find<TutorialUI>() is not null) new SimulatedInput(game.Host).Strike(Key.Enter);
                else game.Host.RunUntil(new SimulatedInput(game.Host).Tap((shown?.Place ?? new(0, -420)) + View.Size / 2));
                last = game.Host.Clock.RealNow;
            }
            return isDone?.Invoke() ?? game.Root?.gameSessionManager.TutorialFinished(lesson) == true;
        });
    }
}
