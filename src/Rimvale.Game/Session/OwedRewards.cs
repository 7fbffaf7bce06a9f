namespace Rimvale.Game;

/// <summary>Fetches what the player was given while they weren't there to take it. They have it without further ado.</summary>
public sealed class OwedRewards
{
    /// <summary>The real seconds that the server may take to let the day end.</summary>
    const float ServersDelay = 3;

    readonly MainGameHandler _game;

    public OwedRewards(MainGameHandler game)
    {
        _game = game;
        game.sessionParts.Take<OwedInfo>(Take);
    }

    /// <summary>Looks whether there is something, since a day is over.</summary>
    public void Refresh()
    {
        _game.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.RealSeconds(ServersDelay);
            _game.serverGameState.Refresh<OwedInfo>();
        }
    }

    void Take(OwedInfo owed)
    {
        if (owed.rewards is "") return;
        _game.serverGameState.UpdateGameState(
            new TakeOwedRequest(),
            answer =>
            {
                if (SessionReader.ReadRewards(answer!.rewardDetails) is { } rewards) _game.gameSessionManager.TakeRewards(rewards, "owed");
            },
            isAwaited: false);
    }
}
