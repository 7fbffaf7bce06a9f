using static Rimvale.Shared.RVAnalytics;

namespace Rimvale.Match;

/// <summary>
/// Where a match's analytics go, and what they tell of the player. This one is for a match that runs by itself: nobody knows the player.
/// </summary>
public class MatchAnalytics(RVAnalytics log)
{
    protected RVAnalytics Log => log;

    public virtual string UserId => "";

    /// <summary>The matches that the player has played, less one; -1 when there was none.</summary>
    public virtual long GameNumber => -1;

    /// <summary>Whether the player is still led through the first steps of the game.</summary>
    public virtual bool IsInFirstSteps => false;

    public void LogEvent(Event what, params IEnumerable<(string Key, object? Value)> data) => log.LogEvent(what, data);

    public void LogEvent(Event what, AnalyticsType type, params IEnumerable<(string Key, object? Value)> data) =>
        log.LogEvent(what, type, data);

    /// <summary>A match begins that may be one of the player's first.</summary>
    public virtual void TriggerPostFTUEGameStartEvent()
    {
    }

    /// <summary>The match is over. This tells how the throws from each zone went.</summary>
    public virtual void TriggerPostFTUEGameEndEvent(string matchResult, ShotStatistics shots) =>
        log.LogEvent(Event.PostFTUE_GameEnd, [("match_result", matchResult), .. ShotsByZone(shots), .. CleanShotsByZone(shots)]);

    /// <summary>One of the first steps begins.</summary>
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
