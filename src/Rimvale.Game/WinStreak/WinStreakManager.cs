namespace Rimvale.Game;

/// <summary>The player's win streak: how many wins there are, and what they bring.</summary>
public sealed class WinStreakManager(MainGameHandler game)
{
    /// <summary>The streak went on, ended or was claimed.</summary>
    public Signal<Action> OnChanged { get; } = new();

    public IReadOnlyList<WinStreaksList> Steps => game.rgVDDataHolder.winStreakListInfo;

    public WINSTREAK_STATUS Status => (WINSTREAK_STATUS)game.rgVDDataHolder.RGMasterValues.winstreakStatus;

    /// <summary>How far it is by now. When the period is over, the next one has begun.</summary>
    public WinStreakProgress Progress
    {
        get
        {
            var progress = game.gameSessionManager.SpecialStats;
            // The server does the same, and keeps the prize that nobody took.
            progress.ApplyDue(game.serverTimer.ServerTimeStamp, Steps);
            return progress;
        }
    }

    /// <summary>The wins that count, up to a full streak. After a defeat there are none, unless they are revived.</summary>
    public int Wins => Progress.main_win_streak_lost ? 0 : Math.Min(Progress.main_win_streak_progress, Steps.Count);

    /// <summary>The wins that the next match ends, unless the player keeps them first.</summary>
    public int WinsInDanger => Progress.CanRevive ? Math.Min(Progress.main_win_streak_progress, Steps.Count) : 0;

    /// <summary>Whether all prizes were taken, so that there is nothing to win until the next period.</summary>
    public bool IsOver => !Progress.main_win_streak_day_reward;

    public WinStreaksList? Prize => Progress.FindPrize(Steps);

    /// <summary>The place of the next step that brings something, from 0; -1 if none does.</summary>
    public int NextPrize => Enumerable.Range(Wins, Steps.Count - Wins).FirstOrDefault(step => Steps[step].HasReward, -1);

    /// <summary>The gems that keep the wins of a lost streak.</summary>
    public int GetReviveCost() => Progress.GetReviveCost(Steps);

    /// <summary>Gives the player the prize that they have reached, and shows it.</summary>
    /// <param name="answered">Hears once whether it was claimed.</param>
    public void Claim(Action<bool> answered) => game.serverGameState.SendAndWait(
        new OpenBoxRequest(1, OpenBoxRequest.WinStreak),
        answer =>
        {
            if (Prize is not null) Progress.Claim(Steps.Count);
            // If the period ended a moment before, the prize is among those that the player is owed.
            if (SessionReader.ReadRewards(answer.rewardDetails) is { } rewards)
                RewardScreen.Give(game, rewards, "WinStreak", boxSource: "Winstreak");
            OnChanged.Tell?.Invoke();
        },
        answered);

    /// <summary>Keeps the wins of a lost streak for gems, or lets them go.</summary>
    /// <param name="answered">Hears once whether it is done. If not, gems are short, of which the store tells the player, or there was no connection.</param>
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
                OnChanged.Tell?.Invoke();
            },
            answered);
    }
}
