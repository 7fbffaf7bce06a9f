/*
 * Turns a game's report on a lesson into progress and rewards. Update passes a reported step to
 * Finish, which settles its costs and rewards. Without a step, it records the failure that
 * FindFailed reads from the request, unless that lesson is already finished.
 */
namespace Rimvale.Server;

/// <summary>The lessons of new players: their progress and rewards.</summary>
static class Lessons
{
    [GameStateQuery]
    static UpdateResult Update(RequestContext context, Player player, LessonRequest request)
    {
        if (request.tutorial_step is { } step) Finish(context, player, (TutorialType)step);
        else if (FindFailed(request) is var failed && !player.tutorial.IsFinished(failed)) player.tutorial.Fail(failed);
        return new();
    }

    static void Finish(RequestContext context, Player player, TutorialType lesson)
    {
        // This lesson only deducts a price, and only while the player has a box that counts as the
        // first one. It returns before the lesson could be marked as finished or rewarded.
        if (lesson == TutorialType.BOX_SPEEDUP)
        {
            var game = context.Game.RGMasterValues;
            if (player.regularBoxes.Exists(box => LessonBoxes.IsFirst(game, box)))
                player.profile.scores.Change(0, LessonBoxes.GetPrice(game), 0, isDeduction: true);
            return;
        }
        // A repeated report ends here, so the rewards below aren't given twice.
        if (player.tutorial.IsFinished(lesson)) return;

        player.tutorial.Finish(lesson);
        var (coins, trophies) = LessonWin.RecordResult(
            lesson, context.Game, player.profile.stats, player.specialStats, player.rooms[0]);
        player.profile.scores.Change(coins, 0, trophies, isDeduction: false);
        if (coins > 0) player.deeds.Add(QuestEventType.WIN_GAME);
        player.deeds.Add(QuestEventType.GET_CROWNS, trophies);
        if (lesson == TutorialType.POWER_CARD) MatchRewards.Of(LessonBoxes.MakePowerCard(context.Game)).GiveTo(player);
    }

    /// <summary>
    /// If several failures are set, the first in this order counts.
    /// </summary>
    static TutorialType FindFailed(LessonRequest request) => request switch
    {
        { scoringTimerFails: not null } => TutorialType.SCORING_TIMER,
        { firstOpponentFails: not null } => TutorialType.FIRST_OPPONENT,
        { powerCardFails: not null } => TutorialType.POWER_CARD,
        _ => throw new RequestException("The request contains neither a finished nor a failed lesson."),
    };
}
