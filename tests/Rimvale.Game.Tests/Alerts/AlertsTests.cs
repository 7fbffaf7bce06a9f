namespace Rimvale.Game.Tests;

public sealed class AlertsTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));
    readonly MainGameHandler _game;
    readonly SimulatedInput _input;
    readonly List<string> _answers = [];

    public AlertsTests()
    {
        _game = MainGameHandler.Open(_host, new("", "", ""));
        _input = new(_host);
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Alerts_are_shown_one_after_the_other_including_those_raised_by_an_answer()
    {
        using var match = _game.Holds.match.Take();
        Ask("Again?", ["try_again"], answer =>
        {
            _answers.Add(answer);
            Ask("Still?", ["try_again"]);
        });
        Ask("Leave?", ["no", "yes"]);
        Settle();
        Assert.Contains("Again?", Seen());
        Assert.DoesNotContain("Leave?", Seen());

        Press("Try again");
        Assert.Contains("Leave?", Seen());
        Press("Yes");
        Assert.Contains("Still?", Seen());
        Press("Try again");
        Assert.Equal(["try_again", "yes", "try_again"], _answers);
        Assert.Empty(Seen());
    }

    [Theory]
    [InlineData("", "close")]
    [InlineData("yes cancel no", "cancel")]
    [InlineData("yes no", "no")]
    [InlineData("yes ok", null)]
    public void The_back_key_closes_only_alerts_that_can_be_closed_without_saying_yes(string buttons, string? answer)
    {
        Ask("Well?", [.. buttons.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(static id => (AlertButton)id)]);
        Settle();
        _input.Strike(Key.Back);
        Settle();
        Assert.Equal(answer is null ? [] : [answer], _answers);
        if (answer is not null) return;

        Press("OK");
        Assert.False(_game.Holds.lockBackBtnAction.IsTaken);
    }

    [Fact]
    public void An_alert_with_a_single_word_has_the_usual_font_size()
    {
        Ask("Saved", []);
        Settle();
        var word = Screens.Find<Label>(_game.Object).Single(static label => label.Text == "Saved");
        Assert.Equal(word.Size, word.FindFittingSize());
    }

    [Fact]
    public void A_press_in_an_alert_counts_once_and_does_not_reach_the_screen_below()
    {
        var presses = 0;
        var below = _host.Scenes.Persistent.Root.Screen("Below");
        below.Part("All").Filling().MakeButton(() => presses++);
        using var wayBack = _game.AndroidNativeHandle.Subscribe("Below", () => presses++);
        Ask("Leave?", ["no", "yes"]);
        Settle();
        _game.Object.Press("Yes");
        _host.RunFor(0.1f);
        for (var x = 700; x < 1300; x += 120) _host.RunUntil(_input.Tap(new(x, 480)));
        _input.Strike(Key.Back);
        Settle();
        Assert.Equal(["yes"], _answers);
        Assert.Equal(0, presses);
        _input.Strike(Key.Back);
        Settle();
        Assert.Equal(1, presses);
    }

    [Fact]
    public void An_urgent_alert_replaces_all_others()
    {
        Ask("One");
        Ask("Two");
        Ask("Three");
        _game.CreateAlert(new(Plain("Now!"), ["ok"], _answers.Add) { priority = AlertContainer.Priority.High });
        Assert.Equal(["OnForceClose", "OnForceClose", "OnForceClose"], _answers);
        Settle();
        Assert.Contains("Now!", Seen());
    }

    [Fact]
    public void An_alert_that_has_become_pointless_while_it_waited_is_never_shown()
    {
        var isValid = true;
        Ask("One", ["ok"]);
        _game.CreateAlert(new(Plain("Two"), ["ok"], _answers.Add) { IsStillValid = () => isValid });
        Ask("Three", ["ok"]);
        _host.RunFor(1);
        isValid = false;
        _game.Object.Press("OK");
        _host.RunUntil(() =>
        {
            Assert.DoesNotContain("Two", Seen());
            return Seen().Contains("Three");
        });
        Assert.Equal(["ok", "OnForceClose"], _answers);
    }

    [Fact]
    public void A_button_that_opens_an_alert_ignores_presses_until_the_answer_has_been_handled()
    {
        var presses = 0;
        var button = _host.Scenes.Persistent.Root.Screen("Store").MainButton(Plain("Buy"), () =>
        {
            presses++;
            Ask("Buy?", ["yes"], _ => _game.After(2, () => { }));
        });
        button.Click();
        _host.RunFor(5);
        button.Click();
        Assert.Equal(1, presses);
        Press("Yes");
        _host.RunFor(1);
        button.Click();
        Assert.Equal(2, presses);
    }

    [Fact]
    public void Alerts_survive_a_change_of_scene_and_a_callback_that_fails()
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless) with { ThrowErrors = false });
        var game = MainGameHandler.Open(host, new("", "", ""));
        foreach (var name in (string[])["Menu", "Match"]) host.Scenes.Add(name, static _ => { });
        host.Scenes.Load("Menu");
        host.RunFor(1);
        game.CreateAlert(new(Plain("One"), ["ok"], static _ => throw new InvalidOperationException("on purpose")));
        game.CreateAlert(new(Plain("Two"), ["ok"], _answers.Add));
        host.Scenes.Load("Match");
        host.RunFor(1);
        game.Object.Press("OK");
        host.RunFor(2);
        game.Object.Press("OK");
        host.RunFor(2);
        Assert.Equal(["ok"], _answers);
    }

    [Fact]
    public void The_answer_to_an_alert_can_restart_the_game()
    {
        _game.gameSessionManager.DisplayPopUP_withButtons("Alert_SERVER_DOWN", "Maintenance Break", "reset");
        Ask("Never seen");
        Settle();
        Press("Load again");
        Assert.True(_game.IsDestroyed);
        Assert.Empty(MainGameHandler.Find(_host)!.popupController.Unanswered);
        Assert.Empty(_host.Scenes.Persistent.Root.Texts());
    }

    [Fact]
    public void An_alert_can_be_answered_with_the_keyboard_and_then_returns_the_focus()
    {
        var menu = _host.Scenes.Persistent.Root.Screen("Menu");
        menu.MainButton(Plain("Play"), static () => { }).At(-300, 0);
        var store = menu.MainButton(Plain("Store"), () => Ask("Leave?", ["no", "yes"])).At(300, 0);
        foreach (var key in (Key[])[Key.Tab, Key.Tab, Key.Enter, Key.Right, Key.Enter])
        {
            _input.Strike(key);
            Settle();
        }
        Assert.Equal(["yes"], _answers);
        Assert.Same(store, _host.Focus.Current);
    }

    void Ask(string question, IReadOnlyList<AlertButton>? buttons = null, Action<string>? callBack = null) =>
        _game.CreateAlert(new(Plain(question), buttons ?? [], callBack ?? _answers.Add));

    void Press(string button)
    {
        _game.Object.Press(button);
        Settle();
    }

    void Settle() => _host.RunFor(1.5f);

    IReadOnlyList<string> Seen() => _game.Object.Texts();
}
