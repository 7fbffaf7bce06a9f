using System.Text.Json;

namespace Rimvale.Game;

/// <summary>
/// The prizes that the player earned while away. They wait until the player sees them at home. The server says when something ends next
/// that may add prizes, and the game asks again then. It also asks whenever the player comes home, because a match may have earned
/// something in an event that ended before the match did. So no feature has to ask when it ends.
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

    /// <summary>Whether the player hasn't been told of it yet.</summary>
    public bool HasNews { get; private set; }

    /// <summary>Asks the server whether there is something new.</summary>
    public void Refresh() => _game.serverGameState.Refresh<OwedInfo>();

    /// <summary>Shows the player what waits.</summary>
    public OwedPanel Show()
    {
        HasNews = false;
        return _game.OpenPanel(new OwedPanel());
    }

    /// <summary>Gives the player all of it. The boxes are to be opened then, and the top bar shows the old amounts.</summary>
    /// <param name="answered">Hears once whether they have it.</param>
    public void Claim(Action<bool> answered) => _game.serverGameState.SendAndWait(
        new TakeOwedRequest(),
        answer =>
        {
            Waiting = [];
            foreach (var rewards in JsonSerializer.Deserialize<List<MatchRewards>>(answer.rewards)!)
            {
                if (rewards.boxType is "") _game.gameSessionManager.AddRewards(rewards, "owed", isNotRequiredToUpdateUI: true);
                else
                    _boxes.Enqueue(new(rewards.boxType, _game.rewardBoxes.Give(rewards, "Owed"))
                    {
                        courtID = _game.Courts.Highest?.ID ?? ""
                    });
            }
        },
        answered);

    /// <summary>Opens the next box, if there is one. The player has what is in it.</summary>
    public BoxRewardsAnimationPanel? OpenBox() => _boxes.TryDequeue(out var box) ? BoxRewardsAnimationPanel.Open(_game, box) : null;
}
