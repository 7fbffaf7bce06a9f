namespace Rimvale.Game;

/// <summary>Asks players now and then what they think. Each survey is due after some matches or days, and answered once.</summary>
public sealed class TargetedMobileSurvey(MainGameHandler game)
{
    const int PER_DAY_TIME = 86400;

    const string Index = "surveyIndex";
    const string Matches = "noOfMatchesPlayed";
    const string Launch = "launchTimeStamp";
    const string Days = "noOfDaysFromLaunch";

    Settings Settings => game.Host.Settings;

    int Now => (int)game.serverTimer.ServerTimeStamp;

    SurveyDetails? Next => game.rgVDDataHolder.targetedMobileSurveysInfo?.ElementAtOrDefault(Settings.GetInt(Index));

    /// <summary>Whether there is one to answer now.</summary>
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

    /// <summary>Asks, if one is due. Answers whether it is.</summary>
    public bool TriggerSurvey()
    {
        if (!IsDue) return false;
        DisplaySurveyPopup();
        return true;
    }

    /// <summary>Asks. After either answer the survey is done; closed in any other way, it is asked for again later.</summary>
    public void DisplaySurveyPopup()
    {
        if (Next is not { } survey) return;
        game.CreateAlert(new(RVConstants.Alert_Targeted_Survey, [RVConstants.No, RVConstants.Yes], answer =>
        {
            if (answer == RVConstants.Yes) game.RVNativeHelper.OpenLink(survey.link);
            if (answer is RVConstants.Yes or RVConstants.No) End();
        })
        { Title = "survey", AnalyticsId = RVConstants.Alert_Survey_Popup });
    }

    /// <summary>Counts one more day at most, for who comes back after a week has played on one of them.</summary>
    void CountDay()
    {
        if (!Settings.Has(Launch)) Settings.Set(Launch, Now);
        // A time that lies ahead was written while the clock was wrong.
        if (Math.Abs((long)Now - Settings.GetInt(Launch)) < PER_DAY_TIME) return;
        Settings.Set(Days, Settings.GetInt(Days) + 1);
        Settings.Set(Launch, Now);
    }

    void End()
    {
        Settings.Set(Index, Settings.GetInt(Index) + 1);
        Settings.Set(Matches, 0);
        Settings.Set(Launch, Now);
    }
}
