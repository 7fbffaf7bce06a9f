using System.Text.Json;

namespace Rimvale.Game;

/// <summary>
/// The prizes that the player is owed, for example because they didn't claim them in time. They wait until the player takes them in the
/// main menu. The game requests new prizes whenever the player returns to the menu, because a match may have earned something in an event
/// that ended before the match did. The server also sends the next time at which prizes may be added, for example because a quest ends, and
/// the game requests them then.
/// </summary>
public sealed class OwedRewards
{
    readonly MainGameHandler _game;
    readonly Queue<BoxRewardsAnimationModel> _boxes = new();
    bool _hasNewPrizes;

    public OwedRewards(MainGameHandler game)
    {
        _game = game;
        game.SessionParts.Register<OwedInfo>(owed =>
        {
            (Waiting, _hasNewPrizes) = (owed.prizes, owed.prizes is not []);
            game.serverGameState.RefreshAt<OwedInfo>(owed.due is 0 ? null : owed.due);
        });
    }

    public IReadOnlyList<OwedPrize> Waiting { get; set; } = [];

    /// <summary>
    /// Whether the server has sent prizes since the panel was last shown, which can be the same as before, or whether there are claimed
    /// boxes to open.
    /// </summary>
    public bool HasNews => _hasNewPrizes || _boxes.Count > 0;

    /// <summary>Asks the server for new prizes.</summary>
    public void Refresh() => _game.serverGameState.Refresh<OwedInfo>();

    /// <summary>Opens the panel with the waiting prizes.</summary>
    public OwedPanel Show()
    {
        _hasNewPrizes = false;
        return _game.OpenPanel(new OwedPanel());
    }

    /// <summary>
    /// Claims all prizes. Open the boxes among them with <see cref="OpenBox"/> afterwards. The top bar isn't updated: it still shows the
    /// old amounts.
    /// </summary>
    /// <param name="answered">Called once, with whether the player has got prizes.</param>
    public void Claim(Action<bool> answered)
    {
        var (isWaiting, hasMore) = (true, false);
        _game.serverGameState.SendAndWait(new TakeOwedRequest(), Take, isTaken =>
        {
            isWaiting = false;
            if (isTaken && hasMore) Claim(_ => answered(true));
            else answered(isTaken);
        });

        void Take(OwedTaken answer)
        {
            var taken = JsonSerializer.Deserialize<List<MatchRewards>>(answer.rewards)!;
            // If there are very many prizes, the server gives them in several responses. An empty response means that the player has taken
            // them on another machine.
            Waiting = taken is [] ? [] : [.. Waiting.Skip(taken.Count)];
            hasMore = Waiting is not [];
            foreach (var rewards in taken)
            {
                if (rewards.boxType is "") _game.gameSessionManager.AddRewards(rewards, "owed", isNotRequiredToUpdateUI: true);
                else
                    _boxes.Enqueue(new(rewards.boxType, _game.rewardBoxes.Give(rewards, "Owed"))
                    {
                        courtID = _game.Courts.Highest?.ID ?? ""
                    });
            }
            // If the player has stopped waiting, the panel is closed and won't update the top bar.
            if (!isWaiting) _game.gameSessionManager.UpdateHUDUI();
        }
    }

    /// <summary>Opens the next claimed box, or returns null if there is none. The player already owns its contents.</summary>
    public BoxRewardsAnimationPanel? OpenBox() => _boxes.TryDequeue(out var box) ? BoxRewardsAnimationPanel.Open(_game, box) : null;
}
