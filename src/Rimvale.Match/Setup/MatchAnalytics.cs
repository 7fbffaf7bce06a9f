using static Rimvale.Shared.RVAnalytics;

namespace Rimvale.Match;

/// <summary>
/// The analytics of a match, with data about the player. This base class is for stand-alone matches, in which the player is unknown.
/// </summary>
public class MatchAnalytics(RVAnalytics log)
{
    protected RVAnalytics Log => log;

    public virtual string UserId => "";

    /// <summary>The number of matches that the player has played, minus one; -1 if there were none.</summary>
    public virtual long GameNumber => -1;

    /// <summary>Whether the player is still being guided through the first steps of the game.</summary>
    public virtual bool IsInFirstSteps => false;

    public void LogEvent(Event what, params IEnumerable<(string Key, object? Value)> data) => log.LogEvent(what, data);

    public void LogEvent(Event what, AnalyticsType type, params IEnumerable<(string Key, object? Value)> data) =>
        log.LogEvent(what, type, data);

    /// <summary>Reports the start of a match, if it is one of the player's first.</summary>
    public virtual void TriggerPostFTUEGameStartEvent()
    {
    }

    /// <summary>
    /// Reports the result of the match, and how the throws from each zone went. If the player is known, only their first matches are
    /// reported.
    /// </summary>
    public virtual void TriggerPostFTUEGameEndEvent(string matchResult, ShotStatistics shots) =>
        log.LogEvent(Event.PostFTUE_GameEnd, [("match_result", matchResult), .. ShotsByZone(shots), .. CleanShotsByZone(shots)]);

    /// <summary>Reports that the player begins one of the first steps of the game.</summary>
    public void TriggerFTUEStageStart(TutorialType tutorialType) =>
        log.LogEvent(Event.PelloraFtueStageStart, ("step", GetFTUEStepName(tutorialType)));

    public static string GetFTUEStepName(TutorialType tutorialType) => tutorialType switch
    {
        TutorialType.SLINGSHOT => "sling_shot",
        TutorialType.FIRST_OPPONENT => "first_opponent",
        TutorialType.POWER_CARD => "power_card_use",
        TutorialType.POST_MATCH => "first_opponent_win_screen",
        TutorialType.OPEN_SHOE_BOX => "gatcha_box",
        TutorialType.BOT_GAME => "main_menu_into_gameplay_flow",
        _ => "",
    };

    protected static (string, object?)[] ShotsByZone(ShotStatistics shots) =>
    [
        ("shots_1_point", shots.oneShots), ("shots_made_1_point", shots.oneShotsMade),
        ("shots_2_point", shots.twoShots), ("shots_made_2_point", shots.twoShotsMade),
        ("shots_3_point", shots.threeShots), ("shots_made_3_point", shots.threeShotsMade),
        ("clean_shots_made", shots.numCleanShots),
    ];

    protected static (string, object?)[] CleanShotsByZone(ShotStatistics shots) =>
    [
        ("clean_shots_1_point", shots.oneCleanShots), ("clean_shots_2_point", shots.twoCleanShots),
        ("clean_shots_3_point", shots.threeCleanShots),
    ];
}
