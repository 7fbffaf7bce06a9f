namespace Rimvale.Game;

/// <summary>All slots are full: the player opens the last match's box now for gems, or leaves it behind.</summary>
static class BoxQuestion
{
    /// <param name="asker">Who asks. Nothing comes of an answer after its end.</param>
    /// <param name="decided">Called when the box is open, or left.</param>
    /// <param name="undecided">Called when the player wants neither.</param>
    /// <param name="canWait">Whether the player may put it off. Who asks comes back to it then.</param>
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
