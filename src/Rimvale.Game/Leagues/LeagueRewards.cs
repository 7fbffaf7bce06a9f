namespace Rimvale.Game;

/// <summary>The boxes that ended weeks have brought. The server is asked for them until it has answered, and they open when the player is at home.</summary>
public sealed class LeagueRewards(MainGameHandler game)
{
    readonly Queue<BoxRewardsAnimationModel> _boxes = new();

    /// <summary>The group in which the player is since the weeks ended whose boxes were asked for.</summary>
    string _claimedIn = "";

    /// <summary>The server hasn't told yet whether there is another one.</summary>
    public bool IsAsking { get; private set; }

    /// <summary>The box that waits to be opened. The player has what is in it.</summary>
    public BoxRewardsAnimationModel? Next => _boxes.TryPeek(out var box) ? box : null;

    /// <summary>Asks for the boxes of all weeks that ended, once for each group that began since.</summary>
    public void Claim()
    {
        if (IsAsking || _claimedIn == game.league.currentLeagueUniqueId) return;
        _claimedIn = game.league.currentLeagueUniqueId;
        Ask();
    }

    /// <summary>Opens the next box, if there is one.</summary>
    public BoxRewardsAnimationPanel? Open() => _boxes.TryDequeue(out var box) ? BoxRewardsAnimationPanel.Open(game, box) : null;

    /// <summary>Gives the player what is in a box, which they open later.</summary>
    public void Add(MatchRewards rewards) => _boxes.Enqueue(new(rewards.boxType, game.rewardBoxes.Give(rewards, "League Rewards"))
    {
        courtID = game.gameSessionManager.MaxUnlockedCourt?.ID ?? "",
        Reason = game.league.EndedWeek is { } week
            ? new Wording("league_prize", Parameter: Ordinal.Write(game.Host, week.place))
            : "league_prize_any",
    });

    void Ask()
    {
        IsAsking = true;
        game.serverGameState.UpdateGameState(new OpenBoxRequest(1, OpenBoxRequest.League), answer =>
        {
            IsAsking = false;
            if (SessionReader.ReadRewards(answer?.rewardDetails ?? "") is not { } rewards) return;
            Add(rewards);
            // Who was away may have missed more than one.
            Ask();
        });
    }
}
