namespace Rimvale.Game;

/// <summary>
/// A match of a special event. Each prize is reported to the server as soon as the player reaches it, so that it isn't lost if the game is
/// closed during the match.
/// </summary>
sealed class SpecialEventMatch(MainGameHandler game, RGStreak streak) : ISoloMatch
{
    int _steps;

    EventRun Run => game.events.Run;

    public void MovedOn(int steps, int points)
    {
        game.specialEventsManager!.NoteSteps(steps);
        while (Run.prizes < streak.mileStones.Count && steps >= streak.mileStones[Run.prizes].milestoneNumber)
        {
            Run.prizes++;
            game.serverGameState.UpdateGameState(new EventStreakRequest(Run.match_id));
        }
    }

    public void Ended(bool hasWon, int steps, int points)
    {
        (_steps, Run.is_over) = (steps, true);
        game.serverGameState.UpdateGameState(
            new EventResultRequest(Run.match_id, hasWon ? EventResultRequest.Won : EventResultRequest.Lost, streak.code!));
    }

    public void ShowResults() => new SpecialEventGameOverScene(streak, game.specialEventsManager!.SceneryOf(streak), _steps).Open(game);
}
