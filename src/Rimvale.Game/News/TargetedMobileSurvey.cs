namespace Rimvale.Game;

/// <summary>
/// The surveys that ask players now and then what they think. Each is due after some matches or days, and is answered once.
/// </summary>
public sealed class TargetedMobileSurvey(MainGameHandler game)
{
    const int PER_DAY_TIME = 86400;

    const string Index = "surveyIndex";
    const string Matches = "noOfMatchesPlayed";
    const string Launch = "launchTimeStamp";
    const string Days = "noOfDaysFromLaunch";

    Settings Settings => game.Host.Settings;

    int Now => (int)game.serverTimer.ServerTimeStamp;

    /// <summary>Raised when the player has answered a survey.</summary>
    public Signal<Action> OnAnswered { get; } = new();

    SurveyDetails? Next => game.rgVDDataHolder.targetedMobileSurveysInfo?.ElementAtOrDefault(Settings.GetInt(Index));

    /// <summary>Whether a survey is due now.</summary>
    public bool IsDue
    {
        get
        {
            if (Next is not { } survey || !game.gameSessionManager.TutorialFinished(TutorialType.ALL)) return false;
            if (Settings.GetInt(Matches) >= survey.minMatchesToBePlayed) return true;
            CountDay();
            return Settings.GetInt(Days) >= survey.day;
        }
    }

    /// <summary>Counts a match that was played.</summary>
    public void UpdateNoOfMatchesPlayed() => Settings.Set(Matches, Settings.GetInt(Matches) + 1);

    /// <summary>Shows the next survey if it is due. Returns whether it is.</summary>
    public bool TriggerSurvey()
    {
        if (!IsDue) return false;
        DisplaySurveyPopup();
        return true;
    }

    /// <summary>
    /// Shows the next survey. Either answer completes it, and the back key counts as No. If the game closes it before
    /// that, it is shown again later.
    /// </summary>
    public void DisplaySurveyPopup()
    {
        if (Next is not { } survey) return;
        game.CreateAlert(new(RVConstants.Alert_Targeted_Survey, [RVConstants.No, RVConstants.Yes], answer =>
        {
            if (answer == RVConstants.Yes) game.OpenLink(survey.link);
            if (answer is RVConstants.Yes or RVConstants.No) End();
        })
        { Title = "survey", AnalyticsId = RVConstants.Alert_Survey_Popup });
    }

    /// <summary>
    /// Adds a day if at least one has passed since the last count. It never adds more than one, because days on which the game wasn't
    /// played don't count.
    /// </summary>
    void CountDay()
    {
        if (!Settings.Has(Launch)) Settings.Set(Launch, Now);
        // The saved time may be in the future if the clock was wrong then, so compare the absolute difference.
        if (Math.Abs((long)Now - Settings.GetInt(Launch)) < PER_DAY_TIME) return;
        Settings.Set(Days, Settings.GetInt(Days) + 1);
        Settings.Set(Launch, Now);
    }

    void End()
    {
        Settings.Set(Index, Settings.GetInt(Index) + 1);
        Settings.Set(Matches, 0);
        Settings.Set(Launch, Now);
        OnAnswered.Listeners?.Invoke();
    }
}
