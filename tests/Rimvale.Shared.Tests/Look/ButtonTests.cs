/*
 * Checks when a button accepts a press and how its text looks, on a headless host whose time
 * passes only when a test runs frames. Most tests put a button in the middle of _screen, where Tap
 * presses, and count its actions in _claimed. Pauses between taps are part of each test, since a
 * press can be refused for coming too soon.
 */
namespace Rimvale.Shared.Tests;

public sealed class ButtonTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));
    readonly Area _screen;
    readonly SimulatedInput _input;
    int _claimed;

    public ButtonTests()
    {
        _screen = _host.Scenes.Persistent.Root.Screen("Screen");
        _input = new(_host);
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_button_acts_at_once_and_ignores_a_hasty_second_press()
    {
        _screen.ConfirmButton(Plain("Claim"), () => _claimed++).At(0, 0);
        Tap();
        Assert.Equal(1, _claimed);
        Tap();
        _host.RunFor(0.1f);
        Tap();
        Assert.Equal(1, _claimed);
        // The third tap came about 0.1 seconds after the refused one. These further 0.3 seconds
        // are enough for the next tap to count.
        _host.RunFor(0.3f);
        Tap();
        Assert.Equal(2, _claimed);
    }

    [Fact]
    public void The_texts_of_buttons_with_the_same_parent_shrink_together()
    {
        void Nothing() { }
        var (row, other) = (_screen.Part("Row"), _screen.Part("Other"));
        Button[] buttons = [row.MainButton(Wording.Plain("Play"), Nothing), row.SecondaryButton(Wording.Plain("Sammelkarten"), Nothing),
            other.MainButton(Wording.Plain("Play"), Nothing)];
        _host.Frame(0.02f);
        var heights = Array.ConvertAll(buttons, static button => button.Object.FindBelow<Label>()!.Measure().Y);
        Assert.Equal(heights[1], heights[0], tolerance: 0.01f);
        // The long word shrinks both texts in its row, while the same "Play" under another parent
        // keeps its height.
        Assert.True(heights[0] < heights[2]);
    }

    [Fact]
    public void An_arrow_button_accepts_quick_presses()
    {
        _screen.SquareButton("icons/arrow-right", "secondary", () => _claimed++).At(0, 0).Repeats = true;
        Tap();
        Tap();
        Assert.Equal(2, _claimed);
    }

    [Fact]
    public void A_button_ignores_presses_until_the_screen_that_it_opened_closes()
    {
        Area? opened = null;
        _screen.MainButton(Plain("Open"), () =>
        {
            _claimed++;
            // The screen opens 0.2 seconds after the press, so the button has to link it to a
            // press that is already over. Five seconds later it still refuses, which a mere time
            // limit would not explain.
            _screen.Object.Get<Canvas>().After(0.2f, () => opened = _host.Scenes.Persistent.Root.Screen("Store"));
        }).At(0, 0);
        Tap();
        _host.RunFor(5);
        Tap();
        Assert.Equal(1, _claimed);

        opened!.Object.IsOn = false;
        _host.RunFor(0.1f);
        Tap();
        Assert.Equal(2, _claimed);
    }

    [Fact]
    public void A_button_works_again_after_its_action_failed()
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless) with { ThrowErrors = false });
        var button = host.Scenes.Persistent.Root.Screen("Screen").MainButton(Plain("Claim"), () =>
        {
            _claimed++;
            throw new InvalidOperationException("on purpose");
        });
        // No time passes between the two clicks, so a failed action must also lift the usual
        // pause.
        button.Click();
        button.Click();
        Assert.Equal(2, _claimed);
    }

    [Fact]
    public void A_button_shows_its_text_in_the_players_language()
    {
        var button = _screen.MainButton("try_again", static () => { }).Object.FindBelow<Label>()!;
        Assert.Equal("Try again", button.Text);
        LocalizationManager.Of(_host).LoadLanguage(LocalizationConst.PORTUGUESE);
        Assert.Equal("Tentar de novo", button.Text);
    }

    /// <summary>Presses for one frame, and releases in the next one.</summary>
    void Tap()
    {
        _input.Press(View.Size / 2);
        _host.Frame(1 / 60f);
        _input.Release();
        _host.Frame(1 / 60f);
    }
}
