namespace Rimvale.Game.Tests;

public sealed class ResponseWaitTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_player_who_leaves_can_press_the_same_button_again()
    {
        var (presses, left) = (0, 0);
        var screen = _game.Host.Scenes.Persistent.Root.Screen("Gifts");
        screen.ConfirmButton(Wording.Plain("Accept"), () =>
        {
            presses++;
            // The response never arrives.
            _game.Host.CurrentAction!.Await(_game.Root.Run(Never()));
            _ = new ResponseWait(_game.Root, () => left++);
        });
        for (var press = 1; press <= 2; press++)
        {
            screen.Object.Press("Accept");
            _game.Host.RunFor(3);
            Assert.Equal((press, true, 0), (presses, _game.Root.Holds.TouchLock.IsTaken, _game.ShownAlerts.Count));
            _game.Host.RunFor(2);
            _game.Root.popupController.Object.Press("Cancel");
            _game.Host.RunFor(1);
            Assert.Equal((press, false, 0), (left, _game.Root.Holds.TouchLock.IsTaken, _game.ShownAlerts.Count));
        }

        static IEnumerator<Wait> Never()
        {
            yield return Wait.Until(static () => false);
        }
    }

    [Theory]
    [InlineData("Cancel", "left")]
    [InlineData("Try again", "try again")]
    public void A_request_that_fails_while_the_player_is_asked_whether_to_wait_does_not_ask_again(string button, string answer)
    {
        List<string> answers = [];
        var wait = new ResponseWait(_game.Root, () => answers.Add("left the wait"));
        _game.Host.RunFor(5);
        var panel = Assert.Single(FindPanels());
        wait.Dispose();
        _game.Root.AskToTryAgain(() => answers.Add("try again"), () => answers.Add("left"));
        _game.Host.RunFor(1);
        Assert.Same(panel, Assert.Single(FindPanels()));
        _game.Root.popupController.Object.Press(button);
        _game.Host.RunFor(2);
        Assert.Equal([answer], answers);
        Assert.Empty(FindPanels());

        IEnumerable<PopupController> FindPanels() => Screens.Find<PopupController>(_game.Root.popupController.Object);
    }
}
