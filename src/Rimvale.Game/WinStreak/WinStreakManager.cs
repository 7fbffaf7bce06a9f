namespace Rimvale.Game;

/// <summary>The player's win streak: the number of wins in a row, and their prizes.</summary>
public sealed class WinStreakManager(MainGameHandler game)
{
    /// <summary>Raised when the player has claimed a prize, or has decided whether to keep the wins of a lost streak.</summary>
    public Signal<Action> OnChanged { get; } = new();

    public IReadOnlyList<WinStreaksList> Steps => game.rgVDDataHolder.winStreakListInfo;

    public WINSTREAK_STATUS Status => (WINSTREAK_STATUS)game.rgVDDataHolder.RGMasterValues.winstreakStatus;

    /// <summary>The present state of the streak. If its period has ended, reading this property starts the next one.</summary>
    public WinStreakProgress Progress
    {
        get
        {
            var progress = game.gameSessionManager.SpecialStats;
            // The server starts new periods in the same way. If the player hasn't claimed a prize by then, the server keeps it for them.
            progress.ApplyDue(game.serverTimer.ServerTimeStamp, Steps);
            return progress;
        }
    }

    /// <summary>
    /// The number of wins in the streak, up to a full streak. While the streak is lost, it is 0. Reviving the streak restores the number.
    /// </summary>
    public int Wins => Progress.main_win_streak_lost ? 0 : Math.Min(Progress.main_win_streak_progress, Steps.Count);

    /// <summary>
    /// The number of wins that the player loses with the next match, unless they revive the streak before. 0 if there is no such danger.
    /// </summary>
    public int WinsInDanger => Progress.CanRevive ? Math.Min(Progress.main_win_streak_progress, Steps.Count) : 0;

    /// <summary>
    /// Whether there is nothing more to win until the next period: the player has claimed the last prize, or only steps without a prize are
    /// left.
    /// </summary>
    public bool IsOver => !Progress.main_win_streak_day_reward || Prize is null && NextPrize < 0;

    public WinStreaksList? Prize => Progress.FindPrize(Steps);

    /// <summary>The index of the next step that has a prize, or -1 if there is none.</summary>
    public int NextPrize => Enumerable.Range(Wins, Steps.Count - Wins).FirstOrDefault(step => Steps[step].HasReward, -1);

    /// <summary>Returns how many gems it costs to revive a lost streak.</summary>
    public int GetReviveCost() => Progress.GetReviveCost(Steps);

    /// <summary>Claims the prize that the player has reached, and shows it.</summary>
    /// <param name="answered">Called once with whether the prize was claimed.</param>
    public void Claim(Action<bool> answered) => game.serverGameState.SendAndWait(
        new OpenBoxRequest(1, OpenBoxRequest.WinStreak),
        answer =>
        {
            if (Prize is not null) Progress.Claim(Steps.Count);
            // If the period has just ended, the response has no rewards. The player then gets the prize in the main menu, from OwedRewards.
            if (SessionReader.ReadRewards(answer.rewardDetails) is { } rewards)
                RewardScreen.Give(game, rewards, "WinStreak", boxSource: "Winstreak");
            OnChanged.Listeners?.Invoke();
        },
        answered);

    /// <summary>Revives a lost streak for gems, or gives up its wins.</summary>
    /// <param name="areKept">Whether the player keeps the wins.</param>
    /// <param name="answered">
    /// Called once with whether that succeeded. If the player has too few gems, it fails, and the store offers some.
    /// </param>
    public void Revive(bool areKept, Action<bool> answered)
    {
        var cost = areKept ? GetReviveCost() : 0;
        if (!game.gameSessionManager.CanPayOrOpenStore(SG_COST_TYPE.CASH, cost))
        {
            answered(false);
            return;
        }
        game.serverGameState.SendAndWait(
            new ReviveStreakRequest(areKept, cost),
            answer =>
            {
                if (answer.cost > 0)
                    game.gameSessionManager.UpdateHUDValues(0, answer.cost, 0, isDeduction: true, "WinStreak",
                        $"Revive Cost Gems_{answer.cost}");
                if (Progress.CanRevive) Progress.Revive(areKept);
                // The period has ended meanwhile, and the streak's prize is among those that the player is owed.
                else game.OwedRewards.Refresh();
                OnChanged.Listeners?.Invoke();
            },
            answered,
            (SG_COST_TYPE.CASH, cost));
    }
}
