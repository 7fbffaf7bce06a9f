namespace Rimvale.Match.Tests;

/// <summary>Tests of tutorial scripts, and of what they can change about a match.</summary>
public sealed class ScriptedMatchTests : IDisposable
{
    static readonly TutorialStep Begin = Step(1, 2, RGTutorialStepGoal.GameBeginTimer);

    readonly List<string> _events = [];
    readonly List<int> _ended = [];
    SimulatedMatch _match = null!;

    GamePlayTutorialDriver Script => _match.Driver.tutorialDriver!;

    public void Dispose() => _match.Dispose();

    [Fact]
    public void A_tutorial_step_about_throwing_lasts_until_the_player_scores()
    {
        Open(TutorialType.SLINGSHOT, Step(1, 2, RGTutorialStepGoal.TapToContinue), Throw(2, 3), Throw(3, 0));
        _match.RunFor(5);
        Assert.Equal((1, null), (Script.currentStep!.id, _match.Driver.worldSimulation.ball));
        Assert.Equal(0, _match.Host.Clock.Scale.Value);

        Tap();
        _match.RunUntil(() => _match.Driver.worldSimulation.ball is not null);
        _match.Driver.BallThrowGestureCompleted(new(-1, 3));
        _match.RunUntil(() => _match.Driver.worldSimulation.ball is null);
        _match.RunUntil(() => _match.State.ballState == BallState.Ready);
        Assert.Equal([1], _ended);

        _match.Clumsiness = 0;
        _match.RunUntil(() => Script.currentStep is null);
        Assert.Equal([1, 2, 3], _ended);
    }

    [Fact]
    public void The_tutorial_script_starts_the_match_after_a_countdown_and_ends_it_at_the_winning_score()
    {
        Open(TutorialType.FIRST_OPPONENT, Begin, Step(2, -1, RGTutorialStepGoal.BeatBot));
        _match.RunFor(0.8f);
        Assert.False(_match.State.didBeginGame);
        _match.RunUntil(() => _match.State.didBeginGame);

        _match.RunFor(5);
        _match.State.LocalPlayerState.score = 9;
        Assert.False(_match.State.IsTimeUp());
        _match.State.LocalPlayerState.score = 10;
        _match.RunUntil(_match.State.DidGameEnd);
        Assert.Equal((GameResult.Won, 2), (_match.State.gameResult, _ended[^1]));
    }

    [Fact]
    public void A_defeat_leads_to_the_alternative_tutorial_step()
    {
        Open(
            TutorialType.SCORING_TIMER, Begin, Step(2, -1, RGTutorialStepGoal.ScoreChallenge) with { alternativeStepID = 3 },
            Step(3, 0, RGTutorialStepGoal.TapToContinue));
        _match.RunUntil(() => _match.State.didBeginGame);
        Assert.True(Script.TimeUpWithLocalScore(-1));
        Assert.Equal(3, Script.currentStep!.id);
    }

    [Fact]
    public void A_defeat_does_not_end_a_tutorial_match_as_won()
    {
        Open(TutorialType.FIRST_OPPONENT, Begin, Step(2, -1, RGTutorialStepGoal.BeatBot));
        _match.RunUntil(() => _match.State.didBeginGame);
        Assert.True(Script.TimeUpWithLocalScore(-1));
        Assert.False(_match.State.DidGameEnd());
    }

    [Fact]
    public void A_waiting_tutorial_step_does_not_end_the_step_after_it()
    {
        Open(TutorialType.SLINGSHOT,
            Step(1, 2, RGTutorialStepGoal.WaitTime) with { gpa = new() { stepGoal = RGTutorialStepGoal.WaitTime, time = 3 } },
            Step(2, 0, RGTutorialStepGoal.TapToContinue));
        _match.RunFor(3);
        Assert.Equal(1, Script.currentStep!.id);
        _match.RunFor(5);
        Assert.Equal(2, Script.currentStep!.id);
    }

    [Fact]
    public void Tutorial_steps_about_cards_are_skipped_if_there_are_no_cards()
    {
        Open(
            TutorialType.POWER_CARD, static lesson => lesson with { localCardIDs = [], enemyCardIDs = [] }, Begin,
            Step(2, 3, RGTutorialStepGoal.SkillUnlockCard), Step(3, 4, RGTutorialStepGoal.ActivateCard),
            Step(4, 5, RGTutorialStepGoal.OpponentPlayCard),
            Step(5, 6, RGTutorialStepGoal.WaitForOpponentCardDeactivate), Step(6, 0, RGTutorialStepGoal.BeatBot));
        _match.RunUntil(() => _match.State.didBeginGame);
        Assert.Equal((6, false), (Script.currentStep!.id, _match.Host.Clock.Scale.Value == 0));
    }

    [Fact]
    public void A_tutorial_match_cannot_be_won_before_the_step_to_beat_the_bot()
    {
        Open(TutorialType.POWER_CARD, Begin, Step(2, 3, RGTutorialStepGoal.TapToContinue), Step(3, 0, RGTutorialStepGoal.BeatBot));
        _match.RunUntil(() => _match.State.didBeginGame);
        _match.State.LocalPlayerState.score = 100;
        _match.RunFor(3);
        Assert.False(_match.State.IsTimeUp());
        Tap();
        _match.RunUntil(() => Script.currentStep is null);
    }

    [Fact]
    public void The_first_clean_shot_pauses_the_match_until_the_player_continues()
    {
        Open(TutorialType.FIRST_OPPONENT, Begin, Step(2, -1, RGTutorialStepGoal.BeatBot));
        _match.RunUntil(() => _match.State.didBeginGame);
        _match.Clumsiness = 0;
        _match.RunUntil(() => _match.Host.Clock.Scale.Value == 0);
        var thrown = _match.Driver.GetShotStatistics().NumShots;
        _match.RunFor(5);
        Assert.Equal((thrown, false), (_match.Driver.GetShotStatistics().NumShots, _match.State.playerInputEnabled));
        // A key works like a tap.
        new SimulatedInput(_match.Host).Strike(Key.Space);
        _match.RunFor(0.1f);
        Assert.True(_match.Host.Clock.Scale.Value > 0 && _match.State.playerInputEnabled);
        _match.RunUntil(_match.State.DidGameEnd, atMost: 120);
    }

    [Fact]
    public void The_tutorial_script_sets_the_players_cards_and_limits_the_bots_score()
    {
        Open(TutorialType.FIRST_OPPONENT, lesson => lesson with
        {
            localCardIDs = [RimvaleGameConstants.dummyCardId2], forceLocalPlayerCardCooldown = 4,
            approximateBotScore = 3, hardLimitBotScore = 3,
            botScorePerSecond = -1,
        }, Begin, Step(2, -1, RGTutorialStepGoal.BeatBot));
        _match.RunFor(0.1f);
        var card = Assert.Single(_match.Driver.gameStartParameters.localPlayerCardDatas);
        Assert.Equal((CARD_TYPE.UFO, "1", 4f), (card.cT, card.uCID, card.cooldownDuration));

        _match.RunUntil(() => _match.State.didBeginGame);
        var begin = _match.State.GetPlayTime();
        _match.RunUntil(() => _match.State.GetPlayTime() > begin + 100, atMost: 110);
        Assert.InRange(_match.State.EnemyPlayerState.score, 1, 3);
    }

    [Fact]
    public void Analytics_report_each_throw_and_when_the_player_leaves()
    {
        Open(TutorialType.SLINGSHOT, Throw(1, 1));
        _match.Clumsiness = 0;
        _match.RunUntil(() => _match.Driver.GetShotStatistics().NumShots == 2);
        // Leaving right after a pause is reported only once.
        _match.Host.Pause();
        _match.Host.Resume();
        _match.Host.Quit();

        var shots = _events[(_events.IndexOf("PelloraFtueStageStart step=sling_shot") + 1)..^1];
        Assert.All(shots, static shot => Assert.Equal("SlingShot zone=2 made=True", shot));
        Assert.StartsWith("FTUEInterrupt step=sling_shot shots_attempted=2 shots_made=2 play_time=", _events[^1]);
    }

    [Fact]
    public void A_lesson_keeps_pointing_at_the_clock_when_the_window_changes_its_shape()
    {
        Open(TutorialType.FIRST_OPPONENT, Step(1, -1, RGTutorialStepGoal.TapToContinue) with
        {
            keyIdentifier = "ftue_cleanshot",
            gpa = new() { stepGoal = RGTutorialStepGoal.TapToContinue, showItem = RGTutorialShowItem.ShowTimer },
        });
        _match.RunFor(1);
        var (hole, arrow) = Gaps();
        _match.Host.View.Fit(1280, 1280);
        _match.RunFor(1);
        Assert.Equal((hole, arrow), Gaps());

        // The distances from the clock to the bright area and to the arrow.
        (Vector2, Vector2) Gaps()
        {
            var (root, clock) = (_match.Host.Scenes.Open[0].Root, _match.Driver.hudManager.tugOfWarBar!.timer.Face.WorldPosition);
            return (Gap("DarkLayer/Window"), Gap("Arrow"));

            Vector2 Gap(string name)
            {
                var gap = root.Find($"Tutorial/Overlay/{name}")!.WorldPosition - clock;
                return new(MathF.Round(gap.X, 2), MathF.Round(gap.Y, 2));
            }
        }
    }

    static TutorialStep Step(int id, int next, RGTutorialStepGoal goal) =>
        new() { id = id, nextStepID = next, gpa = new() { stepGoal = goal } };

    static TutorialStep Throw(int id, int next) => Step(id, next, RGTutorialStepGoal.MakeShot) with
    {
        objectPosition = new(0.5f, 0), gpa = new() { stepGoal = RGTutorialStepGoal.MakeShot, pointZone = 2 },
    };

    void Open(TutorialType type, params TutorialStep[] steps) => Open(type, static lesson => lesson, steps);

    void Open(TutorialType type, Func<RGGamePlayTutorial, RGGamePlayTutorial> change, params TutorialStep[] steps) =>
        _match = new(connect: (_, parameters) =>
        {
            parameters.gamePlayTutorial = change(RGGamePlayTutorial.Init(type, steps, new()));
            return new School(parameters, new Pupil(_events), _ended);
        });

    void Tap()
    {
        var input = new SimulatedInput(_match.Host);
        // Tap in a corner, because a tap anywhere must continue the tutorial.
        input.Press(Vector2.One);
        _match.RunFor(0.1f);
        input.Release();
        _match.RunFor(0.1f);
    }

    sealed class School(GameStartParameters parameters, MatchAnalytics analytics, List<int> ended)
        : DummyMetaGameAdapter(parameters, analytics: analytics)
    {
        bool _knowsCleanShots;

        public override bool TryBeginCleanShotLesson() => !_knowsCleanShots && (_knowsCleanShots = true);

        public override TutorialStep? TutorialStepCompleted(
            TutorialType tutorial, TutorialStep step, IReadOnlyList<TutorialStep> steps, bool isSuccess)
        {
            ended.Add(step.id);
            return base.TutorialStepCompleted(tutorial, step, steps, isSuccess);
        }
    }

    sealed class Pupil(List<string> events) : MatchAnalytics(new RecordedAnalytics(events))
    {
        public override bool IsInFirstSteps => true;
    }
}
