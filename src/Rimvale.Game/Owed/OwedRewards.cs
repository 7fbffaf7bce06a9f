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

    public OwedRewards(MainGameHandler game)
    {
        _game = game;
        game.SessionParts.Register<OwedInfo>(owed =>
        {
            (Waiting, HasNews) = (owed.prizes, owed.prizes is not []);
            game.serverGameState.RefreshAt<OwedInfo>(owed.due is 0 ? null : owed.due);
        });
    }

    public IReadOnlyList<OwedPrize> Waiting { get; set; } = [];

    /// <summary>Whether the server has sent prizes since the panel was last shown. They can be the same as before.</summary>
    public bool HasNews { get; private set; }

    /// <summary>Asks the server for new prizes.</summary>
    public void Refresh() => _game.serverGameState.Refresh<OwedInfo>();

    /// <summary>Opens the panel with the waiting prizes.</summary>
    public OwedPanel Show()
    {
        HasNews = false;
        return _game.OpenPanel(new OwedPanel());
    }

    /// <summary>
    /// Claims all prizes. Open the boxes among them with <see cref="OpenBox"/> afterwards. The top bar isn't updated: it still shows the
    /// old amounts.
    /// </summary>
    /// <param name="answered">Called once, with whether the player has got prizes.</param>
    public void Claim(Action<bool> answered)
    {
        var hasMore = false;
        _game.serverGameState.SendAndWait(new TakeOwedRequest(), Take, isTaken =>
        {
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
        }
    }

    /// <summary>Opens the next claimed box, or returns null if there is none. The player already owns its contents.</summary>
    public BoxRewardsAnimationPanel? OpenBox() => _boxes.TryDequeue(out var box) ? BoxRewardsAnimationPanel.Open(_game, box) : null;
}
