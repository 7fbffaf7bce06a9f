/*
 * Sets up a scene for trying out by hand how panels and alerts stack, with one MainGameHandler
 * behind all its buttons. Open gets that handler from SamplePlayer, and Build hands it to the
 * button actions and to AddAlerts. The action that AddAlerts returns serves two buttons: "All"
 * runs it at once, and "Match" runs it after a delay, when another scene has been loaded. Each
 * PilePanel opens the next one with a number that is one higher.
 */
using Rimvale.Match;

namespace Rimvale;

/// <summary>
/// A screen with buttons that open panels on top of each other, and alerts above them. Press the back key to see which one it closes.
/// </summary>
static class AlertsScreen
{
    const string LongText =
        "The ferry to the island leaves before the match is over. If you take it, the match counts as lost, and Otto keeps your place at the fence until Sunday.";

    public static void Open(Host host)
    {
        var game = SamplePlayer.Open(host);
        host.Scenes.Add("Alerts", scene => Build(scene, game));
        host.Scenes.Load("Alerts");
        // The "Match" button loads this scene by its name, so register it before that button can
        // be pressed.
        GameScene.Register(host, static () => new DummyMetaGameAdapter());
    }

    static void Build(Scene scene, MainGameHandler game)
    {
        PlayScreens.AddValley(scene);
        var screen = scene.Root.Screen("Alerts");
        screen.MainButton(Plain("Panels"), () => game.OpenPanel(new PilePanel(1))).AtBottom(40);
        var ask = AddAlerts(screen, game);
        screen.SecondaryButton(Plain("Wait"), () =>
        {
            var spinner = RVPopupCanvas.Of(scene.Root.Host).EnableLoadingSpinner();
            // Only this delayed Dispose ends the spinner.
            game.After(2, spinner.Dispose);
        }).AtBottom(40, -232);
        screen.SecondaryButton(Plain("Match"), () =>
        {
            scene.Root.Host.Scenes.Load(GameScene.Name);
            game.After(8, ask);
        }).AtBottom(40, 232);
    }

    /// <summary>Adds a button for each alert. Returns an action that raises all of them at once, except the urgent one.</summary>
    static Action AddAlerts(IUIParent on, MainGameHandler game)
    {
        (string Name, AlertContainer Alert)[] alerts =
        [
            ("No signal", new(RVConstants.Alert_No_internet, [RVConstants.Try_Again], Tell)),
            ("A price", new(Plain("Buy 3,000 coins?"), [RVConstants.No, new(RVConstants.Yes, Plain("100"), "icons/gem")], Tell)),
            ("A choice", new(Plain(LongText), [new("stay", Plain("Stay")), new(RVConstants.Quit, Plain("Leave"))], Tell)),
            ("A notice", new(Plain("The rest of the valley opens soon."), [], Tell)),
            ("Urgent", new(RVConstants.Alert_SERVER_DOWN, [RVConstants.RELOAD], Tell)
            {
                Title = RVConstants.Server_Down_Title, priority = AlertContainer.Priority.High,
            }),
        ];
        var row = on.Row().Sized(1800, 96).AtBottom(160);
        row.Along = Align.Center;
        // The alerts are built once, so each press passes the same AlertContainer again, as does
        // AskAll. State kept in one would carry over to its next use.
        foreach (var (name, alert) in alerts) row.SecondaryButton(Plain(name), () => game.CreateAlert(alert));
        row.SecondaryButton(Plain("All"), AskAll);
        return AskAll;

        void AskAll()
        {
            // The range takes indices 0 to 3, so the urgent alert has to stay last. Another
            // ordinary alert needs a larger range as well.
            foreach (var (_, alert) in alerts[..4]) game.CreateAlert(alert);
        }

        void Tell(string answer) => on.Toast(Plain($"\"{answer}\""));
    }

    /// <summary>A panel with buttons that open the next one, above it or instead of it.</summary>
    sealed class PilePanel(int number) : VaziRiza
    {
        public override string panelName => $"Panel {number}";

        public override bool dismissPopupWithoutsideTouch => true;

        protected override void OnCreated()
        {
            // Each panel is shifted by 64 and -48 from the one before, so that the edges of a pile
            // stay visible: panel 1 is at (-64, 108), panel 2 at (0, 60) and panel 3 at (64, 12).
            var panel = this.Panel(Plain(panelName), 800, 400, OnClose).At(64 * (number - 2), 60 - 48 * (number - 2));
            panel.Words(Plain(number == 1 ? "There is no panel below." : $"Panel {number - 1} is below.")).At(0, 40);
            panel.SecondaryButton(Plain("Above"), () => game.OpenPanel(new PilePanel(number + 1))).AtBottom(40, -240);
            panel.SecondaryButton(Plain("Instead"), Replace).AtBottom(40);
            panel.DangerButton(Plain("Ask"), () =>
                game.CreateAlert(new(Plain("Go back to the start?"), [RVConstants.No, RVConstants.Yes], Answer)))
                .AtBottom(40, 240);
        }

        void Replace()
        {
            // Hide comes first, so that the next panel takes this one's place in the pile rather
            // than lying on it.
            Hide();
            game.OpenPanel(new PilePanel(number + 1));
        }

        void Answer(string answer)
        {
            // The answer is compared with the constant that the button was made from. Any other
            // answer leaves the pile open.
            if (answer == RVConstants.Yes) game.AndroidNativeHandle.CloseAllPopups();
        }
    }
}
