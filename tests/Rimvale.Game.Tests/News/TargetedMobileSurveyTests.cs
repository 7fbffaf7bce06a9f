namespace Rimvale.Game.Tests;

public sealed class TargetedMobileSurveyTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Surveys_are_due_one_at_a_time_after_some_matches_or_days()
    {
        _game.Root.rgVDDataHolder.targetedMobileSurveysInfo =
            [new() { day = 2, minMatchesToBePlayed = 3 }, new() { day = 2, minMatchesToBePlayed = 9 }];
        var survey = _game.Root.survey;
        Assert.False(survey.TriggerSurvey());
        _game.Session.TutorialSessionData = TutorialProgress.All;
        for (var match = 0; match < 3; match++)
        {
            Assert.False(survey.TriggerSurvey());
            survey.UpdateNoOfMatchesPlayed();
        }
        Answer("No");

        // A week without the game counts as one day.
        foreach (var isDue in (bool[])[false, true])
        {
            _game.Root.serverTimer.ServerStartTimeInMilliSec += (long)TimeSpan.FromDays(7).TotalMilliseconds;
            Assert.Equal(isDue, survey.IsDue);
        }
        // The inbox has a button for the survey until it is answered.
        _game.Root.IntializeAllManagers();
        var inbox = _game.Root.OpenPanel(new InboxPanel());
        _game.Host.RunFor(1);
        Assert.Contains("Open", inbox.Object.Texts());
        Answer("No");
        Assert.False(survey.IsDue);
        Assert.DoesNotContain("Open", inbox.Object.Texts());

        void Answer(string button)
        {
            Assert.True(survey.TriggerSurvey());
            _game.Host.RunFor(1);
            _game.Root.Object.Press(button);
            _game.RunUntil(() => _game.ShownAlerts.Count == 0);
        }
    }
}
