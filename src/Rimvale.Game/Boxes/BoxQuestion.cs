namespace Rimvale.Game;

/// <summary>
/// The alert that asks what to do with the last match's box if all slots are full: open it now for gems, or leave it behind.
/// </summary>
static class BoxQuestion
{
    /// <param name="asker">The component that asks. If it is destroyed before the answer, the answer is ignored.</param>
    /// <param name="decided">Called when the player has opened the box and closed its screen, or has left the box behind.</param>
    /// <param name="undecided">Called if the box is neither opened nor left behind.</param>
    /// <param name="canWait">Whether the player can cancel to decide later. The caller must then ask again.</param>
    public static AlertContainer Ask(
        MainGameHandler game, Component asker, BoxesSessionInfo box, Action decided, Action? undecided = null, bool canWait = true)
    {
        var price = game.rewardBoxes.GetPrice(box);
        AlertButton[] answers = ["box_leave", "box_open_now"];
        var alert = new AlertContainer(new("Alert_Slots_Full", Parameter: price), canWait ? ["cancel", .. answers] : answers,
            asker.OnceWhileAlive<string>(answer =>
            {
                if (answer == "box_leave")
                {
                    game.rewardBoxes.GiveUpMatchBox();
                    decided();
                }
                else if (answer != "box_open_now" || !game.gameSessionManager.CanPayOrOpenStore(SG_COST_TYPE.CASH, price))
                    undecided?.Invoke();
                else Confirm();
            }));
        game.CreateAlert(alert);
        return alert;

        void Confirm() =>
            game.CreateAlert(new(new("Alert_Box_Purchase_Confirmation", Parameter: price), ["no", "yes"],
                asker.OnceWhileAlive<string>(answer =>
                {
                    if (answer != "yes" || !BoxRewardsAnimationPanel.Open(game, box, price, decided)) undecided?.Invoke();
                })));
    }
}
