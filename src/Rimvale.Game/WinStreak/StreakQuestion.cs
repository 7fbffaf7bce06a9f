namespace Rimvale.Game;

/// <summary>The alert that asks whether to keep the wins of a lost streak, because the next match would end it.</summary>
static class StreakQuestion
{
    const string LetGo = "streak_let_go";

    /// <param name="asker">The component that asks. If it is destroyed before the answer, the answer is ignored.</param>
    /// <param name="decided">Called when the player has kept the wins or given them up.</param>
    /// <param name="undecided">Called if neither has happened, for example because the player has too few gems.</param>
    public static void Ask(MainGameHandler game, Component asker, Action decided, Action? undecided)
    {
        var (wins, cost) = (game.winStreak.WinsInDanger, game.winStreak.GetReviveCost());
        game.CreateAlert(new(cost == 0 ? new("streak_keep", Parameter: wins) : new("Alert_Revive_Streak", Parameter: cost),
            [RVConstants.Cancel, LetGo, new(RVConstants.Yes, "streak_keep_it")],
            asker.OnceWhileAlive<string>(answer =>
            {
                if (answer is LetGo or RVConstants.Yes) game.winStreak.Revive(areKept: answer == RVConstants.Yes, Continue);
                else undecided?.Invoke();
            }))
        { Title = "streak" });

        void Continue(bool isDecided) => (isDecided ? decided : undecided)?.Invoke();
    }
}
