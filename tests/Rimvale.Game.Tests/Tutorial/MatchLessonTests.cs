namespace Rimvale.Game.Tests.Tutorial;

/// <summary>Tests of the lessons that are matches, with the steps that ship with the game and a simulated player.</summary>
public sealed class MatchLessonTests
{
    [Theory]
    [InlineData(TutorialType.SLINGSHOT, true)]
    [InlineData(TutorialType.SLINGSHOT, false)]
    [InlineData(TutorialType.SCORING_TIMER, true)]
    [InlineData(TutorialType.SCORING_TIMER, false)]
    [InlineData(TutorialType.FIRST_OPPONENT, true)]
    [InlineData(TutorialType.FIRST_OPPONENT, false)]
    [InlineData(TutorialType.POWER_CARD, true)]
    [InlineData(TutorialType.POWER_CARD, false)]
    public void Lessons_can_be_finished_after_a_long_pause_and_despite_random_taps(TutorialType lesson, bool isTugOfWar)
    {
        var values = ShippedCards.Configuration.RGMasterValues with { bucketID = isTugOfWar ? 2 : 1, isSkillUnlockCardsMode = isTugOfWar };
        var file = Path.Combine(HostOptions.Headless.ContentFolder, "DataFiles", isTugOfWar ? "Tutorial_TugOfWar.json" : "Tutorial.json");
        var steps = TutorialData.Read(File.ReadAllBytes(file))[lesson];
        School school = null!;
        using var match = new SimulatedMatch(connect: (_, parameters) =>
        {
            parameters.cardsDisabled = false;
            parameters.gamePlayTutorial = RGGamePlayTutorial.Init(lesson, steps, values);
            return school = new(parameters, values);
        });
        match.RunFor(0.1f);
        if (match.Driver.hudManager.tugOfWarBar is { IsActiveInHierarchy: true } bar) Assert.Equal(500, bar.GetCurrentScore());
        match.RunFor(60);
        Assert.Equal(0, match.State.LocalPlayerState.score);

        match.SimulatedPlayer = new(match.Driver, Skill.Ordinary, new(1));
        var fingers = new SimulatedInput(match.Host, finger: 1);
        var random = new Random(2);
        for (var taps = 0; match.Driver.tutorialDriver!.currentStep is not null; taps++)
        {
            Assert.True(taps < 600, $"The step {match.Driver.tutorialDriver.currentStep.text} doesn't end.");
            var card = match.Driver.hudManager.rightCardHolder.Cards.FirstOrDefault();
            fingers.Tap(card is not null && taps % 10 == 0
                ? match.Driver.cameraController.camera.ToScreen(card.Object.WorldPosition)
                : new Vector2(random.NextSingle(), random.NextSingle()) * View.Size);
            match.RunFor(0.5f);
        }

        Assert.Equal(steps.Select(static step => step.id), school.Ended);
        Assert.Equal(lesson == TutorialType.POWER_CARD ? 1 : 0, school.Boxes);
        Assert.Equal(steps[^1].nextStepID < 0 ? GameResult.Won : GameResult.Undetermined, match.State.gameResult);
    }

    sealed class School(GameStartParameters parameters, RGMasterValues values)
        : DummyMetaGameAdapter(parameters, static () => ShippedCards.Configuration)
    {
        public List<int> Ended { get; } = [];

        public int Boxes { get; private set; }

        public override RGMasterValues GetMasterValues() => values;

        public override TutorialStep? TutorialStepCompleted(TutorialType tutorial, TutorialStep step,
            IReadOnlyList<TutorialStep> steps, bool isSuccess)
        {
            Assert.True(isSuccess);
            Ended.Add(step.id);
            return base.TutorialStepCompleted(tutorial, step, steps, isSuccess);
        }

        public override void OpenTutorialBox(Action closed)
        {
            Boxes++;
            closed();
        }
    }
}
