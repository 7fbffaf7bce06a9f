namespace Rimvale.Game;

/// <summary>
/// The boxes that the player has won in the league's past weeks. The game requests them until the server responds, and opens them when the
/// player is at home.
/// </summary>
public sealed class LeagueRewards(MainGameHandler game)
{
    readonly Queue<BoxRewardsAnimationModel> _boxes = new();

    /// <summary>The id of the player's group when the boxes were last requested.</summary>
    string _claimedIn = "";

    IPending? _request;

    /// <summary>Whether a request for a box is still waiting for its response.</summary>
    public bool IsAsking => _request is { IsDone: false };

    /// <summary>The next box to open, or null. The player already has its contents.</summary>
    public BoxRewardsAnimationModel? Next => _boxes.TryPeek(out var box) ? box : null;

    /// <summary>Requests the boxes for all past weeks. Does so only once for each new group.</summary>
    public void Claim()
    {
        if (IsAsking || _claimedIn == game.league.currentLeagueUniqueId) return;
        _claimedIn = game.league.currentLeagueUniqueId;
        Ask();
    }

    /// <summary>Opens the next box, if there is one.</summary>
    public BoxRewardsAnimationPanel? Open() => _boxes.TryDequeue(out var box) ? BoxRewardsAnimationPanel.Open(game, box) : null;

    /// <summary>Gives the player the contents of a box, and keeps the box to be opened later.</summary>
    public void Add(MatchRewards rewards) => _boxes.Enqueue(new(rewards.boxType, game.rewardBoxes.Give(rewards, "League Rewards"))
    {
        courtID = game.gameSessionManager.MaxUnlockedCourt?.ID ?? "",
        Reason = game.league.EndedWeek is { } week
            ? new Wording("league_prize", Parameter: Ordinal.Write(game.Host, week.place))
            : "league_prize_any",
    });

    void Ask() => _request = game.serverGameState.UpdateGameState(new OpenBoxRequest(1, OpenBoxRequest.League), answer =>
    {
        if (SessionReader.ReadRewards(answer.rewardDetails) is not { } rewards) return;
        Add(rewards);
        // Request the next box: a player who was away may have won several.
        Ask();
    });
}
