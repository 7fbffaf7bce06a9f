/*
 * Tests the controls, scrolling and keyboard focus of the user interface with simulated input on a
 * headless host. xUnit creates a new instance for each test case, so the host, the screen and
 * _heard start fresh. A test builds controls whose callbacks write to _heard or a local counter,
 * sends taps, drags or keys, lets simulated time pass and compares the result. The helper Strike
 * leaves a pause before each key, while _input.Strike sends a key with no time around it, and the
 * tests about hasty presses depend on that difference.
 */
using System.Runtime.CompilerServices;

namespace Rimvale.Shared.Tests;

public sealed class ControlsTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));
    readonly Area _screen;
    readonly SimulatedInput _input;
    /// <summary>
    /// What the callbacks have reported, in order. Tests compare the whole list, so an unwanted
    /// extra call fails them just like a missing one.
    /// </summary>
    readonly List<string> _heard = [];

    public ControlsTests()
    {
        _screen = _host.Scenes.Persistent.Root.Screen("Screen");
        _input = new SimulatedInput(_host);
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_button_clicks_only_while_it_is_enabled()
    {
        var button = _screen.MainButton(Plain("Play"), () => _heard.Add("click")).At(100, 50);
        Tap(100, 50);
        button.IsEnabled = false;
        Tap(100, 50);
        Assert.Equal(["click"], _heard);
    }

    [Fact]
    public void A_chip_widens_for_a_long_amount_and_moves_the_chip_beside_it()
    {
        var coins = _screen.Chip("icons/coin", "", 274).AtTopLeft(1000, 32);
        var gems = _screen.Chip("icons/gem", "", 212, () => { }).AtTopLeft(1312, 32);
        // This link makes the coin chip follow the left edge of the gem chip. The gem chip keeps
        // its right edge and widens to the left, so without the link it would grow into its
        // neighbour.
        gems.Left = coins;
        var (right, gap) = (EdgesOf(gems).Right, EdgesOf(gems).Left - EdgesOf(coins).Right);
        foreach (var amount in new[] { 380, 1_000, 1_250_000 })
        {
            gems.CountTo(amount);
            _host.RunFor(1);
            // The largest size that fits must reach the label's normal size. A chip that shrank
            // its text instead of widening would fail here.
            Assert.True(gems.Label.FindFittingSize() > gems.Label.Size - 0.1f, $"{amount} isn't shown at the full font size.");
        }
        Assert.Equal(right, EdgesOf(gems).Right, 0.5f);
        Assert.Equal(gap, EdgesOf(gems).Left - EdgesOf(coins).Right, 0.5f);

        static (float Left, float Right) EdgesOf(Chip chip)
        {
            var area = chip.Object.Get<Area>();
            return (chip.Object.ToWorld(area.Min).X, chip.Object.ToWorld(area.Max).X);
        }
    }

    [Fact]
    public void Controls_can_be_set_with_and_without_raising_Changed()
    {
        var toggle = _screen.Switch(false, isOn => _heard.Add($"switch {isOn}")).At(0, 200);
        var slider = _screen.Slider(400, 0, value => _heard.Add($"slider {value:0.00}")).At(0, 0);
        toggle.SetQuietly(true);
        slider.SetQuietly(0.3f);
        Assert.Empty(_heard);

        // The switch is already on from the quiet change, so turning it off is a real change. The
        // slider limits 2 to 1.00, and a tap on its middle then gives 0.50.
        toggle.IsChecked = false;
        slider.Value = 2;
        Tap(0, 200);
        Tap(0, 0);
        Assert.Equal(["switch False", "slider 1.00", "switch True", "slider 0.50"], _heard);
    }

    [Fact]
    public void One_tab_is_always_selected()
    {
        var tabs = _screen.Tabs(600, page => _heard.Add($"page {page}"), Plain("One"), Plain("Two"), Plain("Three")).At(0, 0);
        Tap(0, 0);
        // The second tap hits the tab that is already selected. It must neither clear the
        // selection nor report the page again.
        Tap(0, 0);
        // The three tabs share a width of 600, so the middle one reaches from -100 to 100 and 250
        // lies on the third.
        Tap(250, 0);
        Assert.Equal(["page 1", "page 2"], _heard);
        Assert.Equal("Three", tabs.Checked!.Object.Name);
    }

    [Fact]
    public void A_double_click_does_the_same_as_a_single_click()
    {
        var music = _screen.Switch(true, _ => { }).At(-300, 0);
        var field = _screen.Field(200, Plain("Name")).At(0, 0);
        _screen.MainButton(Plain("Write"), () => _host.Focus.Set(field)).At(300, 0);
        var bought = 0;
        _screen.MainButton(Plain("Buy"), () => bought++).At(0, 300);
        // Each spot gets two clicks a quarter of a second apart. If the second one counted, there
        // would be two purchases and the music would be on again. The field must also keep the
        // focus that the first click on "Write" gave it.
        foreach (var spot in (Vector2[])[new(0, 300), new(-300, 0), new(300, 0)])
            for (var click = 0; click < 2; click++)
            {
                Tap(spot.X, spot.Y);
                _host.RunFor(0.25f);
            }
        Assert.Equal((1, false, field), (bought, music.IsChecked, _host.Focus.Current));
    }

    [Fact]
    public void A_text_field_accepts_typed_text_up_to_its_limit()
    {
        var field = _screen.Field(400, Plain("Name"), limit: 8).At(0, 0);
        field.Text = "Mila";
        field.Ended += text => _heard.Add(text);

        Tap(0, 0);
        _input.Type("replaced by the next text");
        // Control+A selects the whole text, so the next typed character replaces it.
        _input.Press(Key.Control);
        _input.Strike(Key.A);
        _input.Release(Key.Control);
        // The line break is dropped, which leaves six characters: three letters, a space, the
        // emoji and the exclamation mark. Home and Delete then remove the "Z", so five remain.
        _input.Type("Zoë 👩‍🚀\n!");
        _input.Strike(Key.Home);
        _input.Strike(Key.Delete);
        // The limit of eight leaves room for three more characters, so only "Chl" of the pasted
        // text goes in at the caret, before "oë".
        _host.Input.Clipboard.Text = "Chl long";
        _input.Press(Key.Control);
        _input.Strike(Key.V);
        _input.Release(Key.Control);
        _input.Strike(Key.Enter);
        // Enter has ended the input, so this text must not reach the field.
        _input.Type("too late");
        _host.RunFor(0.1f);

        // The astronaut emoji counts as one character and is never split.
        Assert.Equal(["Chloë 👩‍🚀!"], _heard);
        Assert.Equal("Chloë 👩‍🚀!", field.Text);
    }

    [Fact]
    public void An_input_methods_unfinished_text_is_shown_at_the_caret_and_gets_all_keys()
    {
        var field = _screen.Field(400, Plain("Name")).At(0, 0);
        field.Text = "私はです";
        field.Entered += _heard.Add;
        _host.Focus.Set(field);
        // An empty selection at index 2 puts the caret between "私は" and "です".
        field.Select(2, 2);

        _input.Compose("にほんじん");
        _host.RunFor(0.1f);
        // While a text is being composed, these keys belong to the input method. The field must
        // not delete, move its caret, finish or lose the focus, and its Text stays without the
        // unfinished part that only the label shows.
        foreach (var key in (Key[])[Key.Backspace, Key.Left, Key.Enter, Key.Back]) _input.Strike(key);
        _host.RunFor(0.1f);
        Assert.Equal(("私はにほんじんです", "私はです", field), (field.Label.Text, field.Text, _host.Focus.Current));

        // The typed text takes the place of the composed one. From now on Enter belongs to the
        // field again and raises Entered, once.
        _input.Type("日本人");
        _input.Strike(Key.Enter);
        _host.RunFor(0.1f);
        Assert.Equal(["私は日本人です"], _heard);
        Assert.Equal("私は日本人です", field.Label.Text);
    }

    [Fact]
    public void The_caret_of_a_text_field_moves_as_the_arrows_point_in_any_script()
    {
        var field = _screen.Field(400, Plain("Name")).At(0, 0);
        field.Text = "אבג";
        // The left end of the text is the end of a Hebrew word.
        Tap(-170, 0);
        _input.Type("ד");
        // The word runs from right to left, so each Right lowers the caret's index: from 4 to 3
        // and then to 2. The next letter therefore lands after the second one.
        _input.Strike(Key.Right);
        _input.Strike(Key.Right);
        _input.Type("ה");
        _host.RunFor(0.1f);
        Assert.Equal("אבהגד", field.Text);

        // Home goes to the logical beginning, which is the right end here. Left with Shift then
        // selects towards the end of the word.
        _input.Strike(Key.Home);
        _input.Press(Key.Shift);
        _input.Strike(Key.Left);
        _input.Strike(Key.Left);
        _input.Release(Key.Shift);
        _host.RunFor(0.1f);
        Assert.Equal("אב", field.SelectedText);
        // Without Shift, Left only collapses the selection to its left side, at index 2. If it
        // also moved one step on, the new letter would come after "ה" instead of before it.
        _input.Strike(Key.Left);
        _input.Type("ו");
        _host.RunFor(0.1f);
        Assert.Equal("אבוהגד", field.Text);
    }

    [Fact]
    public void A_text_that_is_longer_than_its_field_shows_the_caret_or_else_its_beginning()
    {
        var field = _screen.Field(200, Plain("Name")).At(0, 0);
        // One word runs from left to right and the other from right to left, so the label has to
        // shift in opposite directions. That is why the distance below is compared without its
        // sign.
        foreach (var word in (string[])["long ", "ארוך "])
        {
            field.Text = string.Concat(Enumerable.Repeat(word, 20));
            var atRest = field.Label.Object.Position.X;
            _host.Focus.Set(field);
            _input.Strike(Key.End);
            _host.RunFor(0.1f);
            Assert.True(MathF.Abs(field.Label.Object.Position.X - atRest) > 300);
            Assert.InRange(field.Caret.Object.Position.X, -75, 75);

            // Twenty words of five characters make 100, so 90 deletions leave exactly two words.
            for (var i = 0; i < 90; i++) _input.Strike(Key.Backspace);
            _host.RunFor(0.1f);
            Assert.Equal(word + word, field.Text);
            // Without the focus, the field shows the beginning of its text again, which the next
            // round needs for its position at rest.
            _host.Focus.Set(null);
        }
    }

    [Theory]
    [InlineData(60, true)]
    [InlineData(70, false)]
    [InlineData(110, false)]
    [InlineData(120, true)]
    public void A_drag_in_the_direction_of_the_pages_turns_the_page_and_does_not_move_its_list(float angle, bool movesList)
    {
        // The pages lie below each other and their lists scroll sideways. A drag at 90 degrees
        // would point straight along the pages, so 70 and 110 turn the page while 60 and 120 are
        // left to the list.
        var pages = _screen.Scroll(800, 600, hasBar: false);
        var column = pages.Column(0);
        var lists = new List<ScrollView>();
        for (var i = 0; i < 3; i++)
        {
            var list = column.Part($"Page {i}", 800, 600).SideScroll(700, 200);
            list.Content.SetSize(new(3000, 200));
            // This is how a list finds the view that gets the drags which don't run in its own
            // direction.
            list.OuterScrollView = pages;
            lists.Add(list);
        }
        var book = pages.Object.Add(new PageView(pages));
        book.SelectionStarted += page => _heard.Add($"from {page}");
        book.PageChanged += page => _heard.Add($"over {page}");
        book.SelectionEnded += page => _heard.Add($"on {page}");
        // From the middle, the list has room both for the drag to the right at 60 degrees and for
        // the one to the left at 120.
        lists[0].NormalizedPosition = new(0.5f, 0);
        var before = lists[0].NormalizedPosition;

        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle));
        _host.RunUntil(_input.Drag(0.4f, At(0, -100), At(0, -100) + new Vector2(cos, sin) * 380), atMost: 2);
        _host.RunFor(1);

        // Exactly one of the two may react: either the list has moved and the pages have reported
        // nothing, or the list is where it was and the page has turned once.
        Assert.Equal(movesList, lists[0].NormalizedPosition != before);
        Assert.Equal(movesList ? [] : ["from 0", "over 1", "on 1"], _heard);
    }

    [Fact]
    public void A_list_of_ten_thousand_entries_needs_only_a_few_rows()
    {
        var scroll = _screen.Scroll(400, 500, hasBar: false);
        // The function builds a row once and returns the action that fills it with an entry. Rows
        // are used again for other entries, so whatever depends on the entry belongs in that
        // action.
        var list = scroll.List(100, 0, static row =>
        {
            var text = row.Text("").Filling();
            return entry => text.Text = $"{entry}";
        });
        list.Count = 10_000;
        // The view is checked at the top, in the middle, at the bottom and at a place that isn't a
        // round fraction, in jumps that leave no row in its old place.
        foreach (var part in new[] { 1, 0.5f, 0, 0.2505f })
        {
            scroll.NormalizedPosition = new(0, part);
            _host.RunFor(0.1f);
            var rows = scroll.Content.Object.Children.Where(row => row.IsOn).ToList();
            // Five rows of 100 fill the height of 500. A few more may be on for entries that are
            // partly visible at the edges.
            Assert.InRange(rows.Count, 6, 9);
            foreach (var row in rows)
            {
                var area = row.Get<Area>();
                // The distance from the top of the content, divided by the row height of 100, must
                // give the number that the row shows. A row that was moved but not filled again,
                // or the reverse, fails here.
                var top = scroll.Content.Max.Y - (row.Position.Y + area.Max.Y);
                Assert.Equal(MathF.Round(top / 100), float.Parse(row.FindBelow<Label>()!.Text), 0);
            }
            var middle = _host.Pointers.HitTest(Vector2.Zero);
            Assert.NotNull(middle);
        }

        // The count drops while the list is scrolled far down, so the view has to come back to the
        // two entries and switch the other rows off.
        list.Count = 2;
        _host.RunFor(0.1f);
        Assert.Equal(2, scroll.Content.Object.Children.Count(row => row.IsOn));
    }

    [Fact]
    public void An_area_widens_with_its_text_up_to_a_limit_and_then_grows_in_height()
    {
        var area = _screen.Part("Bubble");
        var label = area.Text("Hi");
        area.Object.Add(new FitText { Label = label, Padding = new(20, 10), MaxWidth = 300 });
        _host.RunFor(0.1f);
        var small = area.Size;
        label.Text = "Die Seilbahn fährt heute nicht, denn eine Ziege steht auf dem Mast.";
        _host.RunFor(0.1f);
        Assert.InRange(area.Width, 200, 320);
        // Twice the height of one line counts the vertical padding twice, so 10 is taken off
        // again.
        Assert.True(area.Height > 2 * small.Y - 10);

        label.Text = "Hi";
        _host.RunFor(0.1f);
        Assert.Equal(small, area.Size);
    }

    [Fact]
    public void A_scroll_view_rolls_on_after_a_drag_and_returns_from_beyond_its_end()
    {
        var scroll = _screen.Scroll(400, 500);
        scroll.Content.Height = 2000;
        _host.RunFor(0.1f);
        // The vertical position is 1 at the beginning of the content and 0 at its end.
        Assert.Equal(1, scroll.NormalizedPosition.Y);

        _host.RunUntil(_input.Drag(0.1f, At(0, -100), At(0, 100)), atMost: 1);
        var atRelease = scroll.NormalizedPosition.Y;
        _host.RunFor(0.5f);
        // The finger has gone, so only the list's own momentum can have moved it further.
        Assert.True(scroll.NormalizedPosition.Y < atRelease);

        _host.RunUntil(_input.Drag(0.5f, At(0, 200), At(0, -200), At(0, 200), At(0, -200)), atMost: 1);
        _input.Press(At(0, 200));
        _host.RunFor(0.1f);
        // Pulling down at the beginning moves the content past its end, to a position above 1. It
        // stays there as long as the finger holds it and returns to exactly 1 after the release.
        _input.Move(At(0, -400));
        _host.RunFor(0.1f);
        Assert.True(scroll.NormalizedPosition.Y > 1);
        _input.Release();
        _host.RunFor(2);
        Assert.Equal(1, scroll.NormalizedPosition.Y);

        // The wheel acts on what is under the mouse, so the mouse has to be over the list first.
        _host.Input.Mouse = At(0, 0);
        _input.Scroll(-1);
        _host.RunFor(0.1f);
        Assert.True(scroll.NormalizedPosition.Y < 1);
    }

    [Fact]
    public void A_tap_that_stops_a_rolling_list_clicks_nothing()
    {
        var scroll = _screen.Scroll(400, 500);
        scroll.Content.Height = 4000;
        // The row covers the whole content, so a tap hits it wherever the list has stopped.
        scroll.Content.Part("Row", 300, 4000).MakeButton(() => _heard.Add("click"));
        _host.RunUntil(_input.Drag(0.1f, At(0, -100), At(0, 100)), atMost: 1);
        // The list is still rolling, so this tap only stops it. The position must not change
        // afterwards, and the same tap on the resting list is a click.
        Tap(0, 0);
        var caught = scroll.NormalizedPosition;
        _host.RunFor(0.2f);
        Assert.Equal(caught, scroll.NormalizedPosition);
        Assert.Empty(_heard);

        Tap(0, 0);
        Assert.Equal(["click"], _heard);
    }

    [Fact]
    public void A_scroll_bar_can_be_dragged_from_end_to_end()
    {
        var scroll = _screen.Scroll(400, 500);
        scroll.Content.Height = 4000;
        _host.RunFor(0.1f);
        // The view's right edge is at 200, so 188 lies on the bar. The drag ends at -300, below
        // the view's lower edge at -250, and must still stop at 0.
        _host.RunUntil(_input.Drag(0.2f, At(188, 240), At(188, 0), At(188, -300)), atMost: 1);
        _host.RunFor(0.1f);
        Assert.Equal(0, scroll.NormalizedPosition.Y, 3);
    }

    [Fact]
    public void Pages_return_to_their_place_when_the_dragged_list_is_destroyed()
    {
        var pages = _screen.SideScroll(800, 600);
        var row = pages.Row(0);
        var list = row.Part("Page 0", 800, 600).Scroll(700, 500);
        list.OuterScrollView = pages;
        row.Part("Page 1", 800, 600);
        var book = pages.Object.Add(new PageView(pages));
        book.SelectionEnded += page => _heard.Add($"on {page}");

        // The finger is on the list. The list passes the drag to the pages, and is destroyed during the drag.
        _input.Press(At(200, 0));
        _host.RunFor(0.1f);
        _input.Move(At(100, 0));
        _host.RunFor(0.2f);
        // The touch is never released, and the list that passed it on is gone. The pages have to
        // notice this themselves, settle on the nearest page and report it.
        list.Object.Destroy();
        _host.RunFor(1);
        Assert.Equal(["on 0"], _heard);
        Assert.Equal(0, pages.NormalizedPosition.X, 3);
    }

    [Fact]
    public void Any_page_can_be_opened_as_soon_as_the_pages_are_built()
    {
        var pages = _screen.Scroll(800, 600, hasBar: false);
        var column = pages.Column(0);
        for (var i = 0; i < 4; i++) column.Part($"Page {i}", 800, 600);
        var book = pages.Object.Add(new PageView(pages));
        book.SelectionEnded += page => _heard.Add($"on {page}");

        // No frame has run since the pages were added, so this must work before a layout pass has
        // placed them.
        book.GoTo(2, isAtOnce: true);
        _host.RunFor(0.1f);
        Assert.Equal((2, "Page 2"), (book.Page, column.Object.Children.Single(page => IsInSight(page.Get<Area>())).Name));

        // A short flick is enough to reach the next page.
        _host.RunUntil(_input.Drag(0.1f, At(0, -50), At(0, 50)), atMost: 1);
        _host.RunFor(1);
        Assert.Equal(["on 2", "on 3"], _heard);

        static bool IsInSight(Area page) => page.Object.ToWorld(page.Center).Length() < 1;
    }

    [Theory]
    [InlineData(0, 0, false)]
    [InlineData(-940, 500, true)]
    [InlineData(940, -500, false)]
    public void A_tooltip_fits_on_the_screen_and_is_above_or_below_the_explained_object(float x, float y, bool isBelow)
    {
        // At the top left there is no room above the object, so the tooltip goes below it. In the
        // other two cases it goes above.
        var thing = _screen.Part("Thing", 40, 40).At(x, y);
        var bubble = thing.Tooltip(Plain("It opens when you have won 1,500 trophies in the valley")).Object.Get<Area>();
        // This tap counts as the second click of a double click that opened the tooltip, so the tooltip stays open.
        _host.RunFor(0.2f);
        Tap(x, y);
        _host.RunFor(0.3f);
        var (min, max) = (bubble.Object.ToWorld(bubble.Min), bubble.Object.ToWorld(bubble.Max));
        var edge = View.Size / 2;
        Assert.True(min.X > -edge.X && max.X < edge.X && min.Y > -edge.Y && max.Y < edge.Y, $"The tooltip reaches from {min} to {max}.");
        Assert.Equal(isBelow, max.Y < thing.Object.WorldPosition.Y);

        // A tap elsewhere closes the tooltip.
        Tap(0, -300);
        Assert.False(bubble.Object.IsAlive());
    }

    [Theory]
    [InlineData("one two three four five six seven eight nine", 2, 5)]
    [InlineData("one two three", 4, 4)]
    public void A_tooltip_stays_long_enough_to_be_read(string words, float seconds, float lasts)
    {
        // The given seconds are a minimum. Nine words keep the tooltip open for five seconds
        // although two were asked for, while three words don't extend the requested four.
        var thing = _screen.Part("Thing", 40, 40);
        var tip = thing.Tooltip(Plain(words), seconds);
        _host.RunFor(lasts - 0.2f);
        // While the tooltip is open, asking for it again returns the same one.
        Assert.Same(tip, thing.Tooltip(Plain(words), seconds));
        // The tooltip has to close between 0.2 seconds before and 0.2 seconds after the expected
        // time. Asking for it again just before must therefore not start its time anew.
        _host.RunFor(0.4f);
        Assert.True(tip.IsDestroyed);
    }

    [Fact]
    public void A_tooltip_closes_when_the_player_uses_the_keyboard()
    {
        var thing = _screen.Part("Thing", 40, 40);
        var tip = thing.Tooltip(Plain("Wooden Crate"));
        _host.RunFor(0.5f);
        Assert.False(tip.IsDestroyed);
        Strike(Key.Enter);
        Assert.True(tip.IsDestroyed);
    }

    [Fact]
    public void The_keyboard_scrolls_to_hidden_entries_of_a_list()
    {
        var scroll = _screen.Scroll(400, 300);
        var column = scroll.Column();
        for (var i = 0; i < 8; i++)
        {
            // The loop variable is shared by all closures of a for loop, so each button needs its
            // own copy. Otherwise every button would report 8.
            var entry = i;
            column.MainButton(Plain($"{i}"), () => _heard.Add($"{entry}"));
        }
        // The first Down only gives entry 0 the focus, and the other seven lead to entry 7. Each
        // step has to scroll its target into view.
        Strike([.. Enumerable.Repeat(Key.Down, 8), Key.Enter]);
        Assert.Equal(["7"], _heard);
        Assert.Equal(0, scroll.NormalizedPosition.Y, 3);
    }

    [Fact]
    public void Arrow_keys_reach_all_entries_of_a_list_that_reuses_its_rows()
    {
        const int Entries = 30;
        var reached = new List<int>();
        var scroll = _screen.Scroll(400, 300);
        var list = scroll.List(64, 8, row =>
        {
            // A row's button stays the same while its entry changes, so the click reads this
            // variable, which the returned action updates.
            var shown = -1;
            row.MakeButton(() => reached.Add(shown));
            return entry => shown = entry;
        });
        list.Count = Entries;
        _host.RunFor(0.2f);
        Strike(Key.Down);
        // The focus starts on entry 0, so 29 steps lead to entry 29, and as many steps up lead
        // back. Only a few rows exist, so the focus must follow the entry and not the row.
        Strike([.. Enumerable.Repeat(Key.Down, Entries - 1), Key.Enter]);
        Strike([.. Enumerable.Repeat(Key.Up, Entries - 1), Key.Enter]);
        Assert.Equal([Entries - 1, 0], reached);
    }

    [Fact]
    public void Enter_does_not_press_another_entry_after_the_wheel_has_scrolled_the_focused_one_away()
    {
        var scroll = _screen.Scroll(400, 300);
        var list = scroll.List(64, 8, row =>
        {
            var shown = -1;
            row.MakeButton(() => _heard.Add($"{shown}"));
            return entry => shown = entry;
        });
        list.Count = 30;
        Strike(Key.Down, Key.Down);
        // Filling the rows again must not take the focus from entry 1.
        list.Refresh();
        Strike(Key.Enter);
        Assert.Equal(["1"], _heard);

        // The row that showed entry 1 may now show another entry. Enter must not press that one,
        // so the list of clicks stays as it was.
        ScrollDown();
        Strike(Key.Enter);
        Assert.Equal(["1"], _heard);
    }

    [Fact]
    public void Enter_returns_to_the_focused_button_after_the_wheel_has_scrolled_it_out_of_view()
    {
        var scroll = _screen.Scroll(400, 300);
        scroll.Content.Height = 3000;
        scroll.Content.Part("Row", 300, 60).AtTop(0).MakeButton(() => _heard.Add("click"));
        Strike(Key.Down);
        ScrollDown();
        Assert.NotEqual(1, scroll.NormalizedPosition.Y);
        // The focused button is out of view, so the first Enter only scrolls back to it. The
        // player sees what will be pressed before the second Enter presses it.
        Strike(Key.Enter);
        Assert.Empty(_heard);
        Assert.Equal(1, scroll.NormalizedPosition.Y, 2);
        Strike(Key.Enter);
        Assert.Equal(["click"], _heard);
    }

    [Fact]
    public void Arrow_keys_scroll_entries_out_from_under_a_menu()
    {
        const int Entries = 8;
        var scroll = _screen.SideScroll(800, 200);
        // The menu covers the view from -400 to -220. A margin of 200 makes a focused entry stop
        // at -200 or further right, just beside the menu and not under it.
        scroll.Margin = 200;
        scroll.Content.Width = 200 + 180 * Entries;
        for (var i = 0; i < Entries; i++)
        {
            var entry = i;
            scroll.Content.Part("Entry", 160, 160).AtLeft(200 + 180 * i).MakeButton(() => _heard.Add($"{entry}"));
        }
        _screen.Part("Menu", 180, 600).At(-310, 0).MakeButton(() => _heard.Add("menu"));
        Strike([Key.Right, .. Enumerable.Repeat(Key.Right, Entries - 1), Key.Enter]);
        // Each step left must bring the next entry out from under the menu before it gets the
        // focus. The menu itself comes last, after entry 0.
        for (var i = 1; i < Entries; i++) Strike(Key.Left, Key.Enter);
        Strike(Key.Left, Key.Enter);
        Assert.Equal(["7", "6", "5", "4", "3", "2", "1", "0", "menu"], _heard);
    }

    [Theory]
    [InlineData("bundle price", Key.Down, "bundle price")]
    [InlineData("bundle price", Key.Right, "deal price")]
    [InlineData("bundle price", Key.Up, "bundle")]
    [InlineData("bundle", Key.Right, "deal")]
    [InlineData("deal", Key.Down, "deal price")]
    [InlineData("deal price", Key.Right, "deal price")]
    [InlineData("deal", Key.Up, "close")]
    [InlineData("bundle", Key.Down, "details")]
    [InlineData("details", Key.Down, "bundle price")]
    public void Arrow_keys_stay_in_their_row_or_column(string from, Key key, string to)
    {
        // The details button lies inside the area of the bundle button, so Down goes there first
        // and only then to the price. To the right of the deal's price there is nothing in the
        // same row, so the focus stays, although the close button is further right and higher up.
        var buttons = new Dictionary<string, Button>
        {
            ["bundle"] = Add(-300, 50, 340, 400),
            ["details"] = Add(-180, -110, 60, 60),
            ["bundle price"] = Add(-300, -226, 340, 90),
            ["deal"] = Add(0, 100, 200, 300),
            ["deal price"] = Add(0, -248, 200, 75),
            ["close"] = Add(700, 400, 64, 64),
        };
        buttons["close"].IsCloseButton = true;
        _host.Focus.Show(buttons[from]);
        Strike(key);
        Assert.Equal(to, buttons.Single(button => button.Value == _host.Focus.Current).Key);

        Button Add(float x, float y, float width, float height) =>
            _screen.Part("Button", width, height).At(x, y).MakeButton(static () => { });
    }

    [Fact]
    public void The_keyboard_reaches_exactly_the_buttons_that_can_be_touched()
    {
        _screen.MainButton(Plain("One"), () => _heard.Add("one")).At(-300, 0);
        _screen.MainButton(Plain("Two"), () => _heard.Add("two")).At(0, 0);
        _screen.MainButton(Plain("Off"), () => _heard.Add("off")).At(0, 200).IsEnabled = false;
        _screen.MainButton(Plain("Three"), () => _heard.Add("three")).At(300, 20);
        // The first Enter only shows which button has the focus.
        Strike(Key.Enter, Key.Tab, Key.Enter, Key.Right, Key.Enter, Key.Left, Key.Left, Key.Enter);
        Assert.Equal(["two", "three", "one"], _heard);

        // Under a dimming layer, the keyboard reaches only the button in its hole.
        _heard.Clear();
        var above = _host.Scenes.Persistent.Root.Screen("Above", 1);
        // The layer blocks everything below it except for the areas in this list, which is still
        // empty.
        var holes = above.Dimming();
        Strike(Key.Enter);
        Assert.Empty(_heard);
        // The second child is the button "Two". With only one button in reach, Tab leads back to
        // it.
        holes.Add(_screen.Object.Children[1].Get<Area>());
        Strike(Key.Tab, Key.Enter, Key.Tab, Key.Enter);
        Assert.Equal(["two", "two"], _heard);

        Strike(Key.Back);
        Assert.True(_host.Focus.WentBack);
    }

    [Fact]
    public void The_focus_ring_is_hidden_while_a_screen_covers_the_focused_button()
    {
        _screen.MainButton(Plain("Watch"), static () => { });
        Strike(Key.Tab);
        var ring = _host.Scenes.Persistent.Root.Find("Focus")!;
        Assert.True(ring.IsOn);
        var film = _host.Scenes.Persistent.Root.Screen("Film", 1);
        film.Dimming();
        _host.RunFor(0.1f);
        // The button still has the focus, but a ring above the film would point at something that
        // the player can't see or use.
        Assert.False(ring.IsOn);

        // The player still uses the keyboard, so the next screen begins with a focused button.
        var panel = _host.Scenes.Persistent.Root.Screen("Panel", 2);
        panel.MainButton(Plain("Thanks"), static () => { }).At(0, 200);
        // The ring for the new focus appears with a short delay: it is still hidden after 0.1
        // seconds and shown after 0.3.
        var visit = _host.Focus.BeginScope(panel.Object);
        _host.RunFor(0.1f);
        Assert.False(ring.IsOn);
        _host.RunFor(0.2f);
        Assert.True(ring.IsOn);
        // The focus goes back to the button under the film, which is still covered, so the ring
        // must stay hidden until the film is gone too.
        visit.Dispose();
        panel.Object.Destroy();
        _host.RunFor(0.1f);
        Assert.False(ring.IsOn);
        film.Object.Destroy();
        _host.RunFor(0.1f);
        Assert.True(ring.IsOn);
    }

    [Fact]
    public void Keys_go_to_the_screen_that_covers_the_others_even_if_it_was_not_the_last_to_open()
    {
        // The upper screen opens first and its scope begins first. The order of the screens
        // decides who gets the key, not the order of the scopes.
        foreach (var order in (int[])[2, 1])
        {
            var screen = _host.Scenes.Persistent.Root.Screen("Box", order);
            screen.Object.Add(new KeyTaker(() => _heard.Add($"layer {order}")));
            _host.Focus.BeginScope(screen.Object);
        }
        Strike(Key.Enter);
        Assert.Equal(["layer 2"], _heard);
    }

    [Fact]
    public void The_focus_returns_from_a_panel_whose_text_field_has_given_it_up()
    {
        var open = _screen.MainButton(Plain("Account"), static () => { });
        Strike(Key.Tab);
        var panel = _host.Scenes.Persistent.Root.Screen("Panel", 1);
        panel.Field(400, Plain("Name"), 20);
        var visit = _host.Focus.BeginScope(panel.Object);
        // Back takes the focus from the field and gives it to nothing else. Ending the scope must
        // then use the button that was remembered at its beginning.
        Strike(Key.Back);
        Assert.Null(_host.Focus.Current);
        visit.Dispose();
        Assert.Same(open, _host.Focus.Current);
    }

    [Fact]
    public void The_focus_returns_to_the_card_whose_buttons_have_disappeared()
    {
        var selected = 0;
        var card = _screen.Part("Card", 200, 200);
        var select = card.MakeButton(() => selected++);
        select.IsCostlyOrFinal = true;
        var actions = card.Part("Actions");
        _host.Focus.Show(actions.MainButton(Plain("Upgrade"), static () => { }).At(0, -200));
        var panel = _host.Scenes.Persistent.Root.Screen("Panel", 1);
        panel.MainButton(Plain("Close"), static () => { });
        using (_host.Focus.BeginScope(panel.Object))
        {
            // The button to which the focus should return disappears while the panel is open. The
            // nearest choice is then the button of the card around it, even though that one is
            // costly.
            actions.Object.Destroy();
            _host.RunFor(0.1f);
        }
        Assert.Same(select, _host.Focus.Current);
        // The focus has only just come here by itself, so an immediate Enter must not trigger the
        // costly button.
        _input.Strike(Key.Enter);
        _host.RunFor(0.2f);
        Assert.Equal(0, selected);
    }

    [Fact]
    public void The_focus_returns_to_where_a_panel_was_opened_that_has_closed_below_the_next_one()
    {
        var bundle = _screen.MainButton(Plain("Bundle"), static () => { }).At(0, 300);
        _screen.MainButton(Plain("Other"), static () => { });
        _host.Focus.Show(bundle);
        var details = _host.Scenes.Persistent.Root.Screen("Details", 1);
        details.MainButton(Plain("Buy"), static () => { });
        var visit = _host.Focus.BeginScope(details.Object);
        var box = _host.Scenes.Persistent.Root.Screen("Box", 2);
        box.Dimming();
        using (_host.Focus.BeginScope(box.Object))
        {
            // The lower scope ends while the upper one is still open. Its memory of the bundle
            // button has to pass to the box, or the focus would have nowhere to return to when the
            // box closes.
            visit.Dispose();
            details.Object.Destroy();
            box.MainButton(Plain("Continue"), static () => { });
            Strike(Key.Tab);
        }
        box.Object.Destroy();
        _host.RunFor(0.1f);
        Assert.Same(bundle, _host.Focus.Current);
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void The_focus_returns_to_the_button_that_replaces_the_last_one_unless_it_has_become_costly(bool isCostly, bool returns)
    {
        _host.Focus.Show(Build());
        var panel = _host.Scenes.Persistent.Root.Screen("Panel", 1);
        panel.MainButton(Plain("Close"), static () => { });
        Button next;
        using (_host.Focus.BeginScope(panel.Object))
        {
            // A button with the same name at the same place counts as the old one. If it has
            // become costly in the meantime, the player never chose that, so the focus stays away.
            _screen.Object.Find("Deal")!.Destroy();
            next = Build();
            next.IsCostlyOrFinal = isCostly;
            _host.RunFor(0.1f);
        }
        Assert.Equal(returns, _host.Focus.Current == next);

        Button Build() => _screen.Part("Deal").MainButton(Plain("20"), static () => { });
    }

    /// <summary>
    /// Name, place and cost all matter. A button that was costly before may stay so, but one that
    /// has become costly, has moved by 200 or has another name loses the focus.
    /// </summary>
    [Theory]
    [InlineData("Buy", 0, true, true, true)]
    [InlineData("Buy", 0, false, false, true)]
    [InlineData("Buy", 0, false, true, false)]
    [InlineData("Buy", 200, true, true, false)]
    [InlineData("Other", 0, true, true, false)]
    public void The_focus_stays_on_a_button_that_is_built_again_but_not_on_another_one_at_its_spot(
        string name, float x, bool wasCostly, bool isCostly, bool keepsFocus)
    {
        var first = Build("Buy", 0, wasCostly);
        _host.RunFor(0.1f);
        _host.Focus.Show(first);
        // The new button is built before the next frame runs, so the focus must wait for that
        // frame before it gives up its old target. Where the focus is lost, the new button is
        // costly, so it isn't picked as the nearest free control either.
        first.Object.Parent!.Destroy();
        var next = Build(name, x, isCostly);
        _host.RunFor(0.1f);
        Assert.Same(keepsFocus ? next : null, _host.Focus.Current);

        Button Build(string name, float x, bool isCostly)
        {
            var button = _screen.Part(name).MainButton(Plain("20"), static () => { }).At(x, 0);
            button.IsCostlyOrFinal = isCostly;
            return button;
        }
    }

    [Fact]
    public void The_focus_stays_on_a_button_that_is_built_again_when_another_object_is_destroyed()
    {
        var button = Build();
        _host.Focus.Show(button);
        var panel = _host.Scenes.Persistent.Root.Screen("Panel", 1);
        // The button is replaced in the middle of the destruction of another object, so the focus
        // sees both changes at once.
        panel.Object.Add(new Ending(() =>
        {
            _screen.Object.Find("Deal")!.Destroy();
            button = Build();
        }));
        panel.Object.Destroy();
        _host.RunFor(0.1f);
        Assert.Same(button, _host.Focus.Current);

        Button Build() => _screen.Part("Deal").MainButton(Plain("20"), static () => { });
    }

    [Fact]
    public void A_text_field_that_is_built_again_doesnt_report_that_the_player_has_finished_the_text()
    {
        var ended = 0;
        _host.Focus.Show(Build());
        // The focused field is destroyed, which takes its focus away but isn't the player's doing.
        // Both fields count into the same variable, so a report from either one fails the test.
        _screen.Object.Find("Row")!.Destroy();
        Build();
        _host.RunFor(0.1f);
        Assert.Equal(0, ended);

        TextField Build()
        {
            var field = _screen.Part("Row").Field(400, Plain("Name"), 20);
            field.Ended += _ => ended++;
            return field;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_focus_moves_to_the_nearest_free_control_when_its_own_disappears(bool isPanelOpen)
    {
        var sold = _screen.MainButton(Plain("Last one"), static () => { });
        _screen.MainButton(Plain("Far"), static () => { }).At(-600, 0);
        // This button is nearer than the one at 400, but the focus must not move to a costly
        // button by itself.
        _screen.MainButton(Plain("Buy"), static () => { }).At(0, 120).IsCostlyOrFinal = true;
        var near = _screen.MainButton(Plain("Near"), static () => { }).At(400, 0);
        Strike(Key.Tab);
        _host.Focus.Show(sold);
        _host.RunFor(0.1f);
        var panel = isPanelOpen ? _host.Scenes.Persistent.Root.Screen("Panel", 1) : null;
        var visit = panel is null ? null : _host.Focus.BeginScope(panel.Object);
        sold.Object.Destroy();
        _host.RunFor(0.1f);
        // A button that appears later on the panel isn't what the player has chosen.
        panel?.MainButton(Plain("Skip"), static () => { });
        _host.RunFor(0.1f);
        // On the empty panel there is nothing to focus, and the button that appears later isn't
        // chosen. Without a panel, the focus has already moved.
        Assert.Equal(isPanelOpen, _host.Focus.Current is null);
        visit?.Dispose();
        panel?.Object.Destroy();
        _host.RunFor(0.3f);
        Assert.Same(near, _host.Focus.Current);
        Assert.True(_host.Scenes.Persistent.Root.Find("Focus")!.IsOn);
    }

    /// <param name="opensAlert">Whether an alert opens, or else the focused button disappears.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Enter_presses_nothing_that_got_the_focus_just_before_by_itself(bool opensAlert)
    {
        var chosen = _screen.MainButton(Plain("Chosen"), static () => { });
        _screen.MainButton(Plain("Other"), () => _heard.Add("other")).At(400, 0);
        _host.Focus.Show(chosen);
        // A full second makes sure that the later refusal comes from the change of focus and not
        // from the beginning of the test.
        _host.RunFor(1);
        if (opensAlert)
        {
            var alert = _host.Scenes.Persistent.Root.Screen("Alert", 1);
            alert.MainButton(Plain("OK"), () => _heard.Add("ok"));
            _host.Focus.BeginScope(alert.Object);
        }
        else chosen.Object.Destroy();
        _host.RunFor(0.1f);
        // The player has aimed this press at the old button, 0.1 seconds after the focus moved.
        // The press after a further second is meant for the new one and counts.
        _input.Strike(Key.Enter);
        _host.RunFor(1);
        Assert.Empty(_heard);
        Strike(Key.Enter);
        Assert.Equal([opensAlert ? "ok" : "other"], _heard);
    }

    [Fact]
    public void A_button_does_not_get_the_focus_from_a_closed_panel_when_it_appears_on_the_next_screen()
    {
        var offer = _screen.MainButton(Plain("Offer"), static () => { });
        _host.Focus.Show(offer);
        _host.RunFor(0.1f);
        var panel = _host.Scenes.Persistent.Root.Screen("Panel", 1);
        panel.MainButton(Plain("Buy"), static () => { });
        var visit = _host.Focus.BeginScope(panel.Object);
        offer.Object.Destroy();
        _host.RunFor(0.1f);
        var rewards = _host.Scenes.Persistent.Root.Screen("Rewards", 2);
        _host.Focus.BeginScope(rewards.Object);
        // The panel is closing below the rewards and can't be touched any more, and the offer to
        // which its focus belonged is gone. Nothing is left to take over, so a button that appears
        // on the rewards screen must not inherit the focus.
        panel.SubtreeIgnoresTouches = true;
        visit.Dispose();
        _host.RunFor(0.1f);
        rewards.MainButton(Plain("Skip"), static () => { });
        _host.RunFor(0.1f);
        Assert.Null(_host.Focus.Current);
    }

    [Fact]
    public void The_focus_stays_in_its_list_when_an_entry_disappears()
    {
        // The menu's edge is only 20 to the left of the entries, while the next entry is 160 below
        // the sold one. Staying in the same list must therefore count for more than the distance.
        _screen.MainButton(Plain("Menu"), static () => { }).Sized(100, 300).At(-260, 0);
        var entries = _screen.Scroll(400, 300);
        var (sold, next) = (Add(80), Add(-80));
        _host.Focus.Show(sold);
        _host.RunFor(0.1f);
        sold.Object.Destroy();
        _host.RunFor(0.1f);
        Assert.Same(next, _host.Focus.Current);

        Button Add(float y) => entries.Content.Part($"{y}", 60, 40).At(-160, y).MakeButton(static () => { });
    }

    [Fact]
    public void A_button_that_is_disabled_keeps_the_focus_but_ignores_Enter()
    {
        var (page, next) = (0, (Button?)null);
        _screen.MainButton(Plain("Back"), () => _heard.Add("back")).At(-300, 0);
        // The first press leaves the button enabled, as 1 is less than 2. The second one disables
        // it, and the last two do nothing, so the page stays at 2.
        next = _screen.MainButton(Plain("Next"), () => next!.IsEnabled = ++page < 2);
        _screen.MainButton(Plain("Close"), () => _heard.Add("close")).At(300, 0);
        _host.Focus.Show(next);
        for (var press = 0; press < 4; press++)
        {
            _host.RunFor(0.6f);
            Strike(Key.Enter);
        }
        Assert.Equal(2, page);
        Assert.Same(next, _host.Focus.Current);
        Assert.True(_host.Scenes.Persistent.Root.Find("Focus")!.IsOn);
        // Tab still starts from the disabled button, so it leads to its neighbour and not to the
        // first button of the screen.
        Strike(Key.Tab, Key.Enter);
        Assert.Equal(["close"], _heard);
    }

    /// <param name="opensPanel">Whether each purchase opens a panel, which Enter closes.</param>
    /// <param name="rhythm">The time between two presses, in seconds.</param>
    [Theory]
    [InlineData(false, 0.1f)]
    [InlineData(true, 0.1f)]
    [InlineData(true, 0.6f)]
    public void However_often_the_player_presses_Enter_a_new_price_is_only_accepted_after_a_pause(bool opensPanel, float rhythm)
    {
        var bought = 0;
        _host.Focus.Show(Build());
        // Each purchase builds a button with a new price, 30 after 20. Every further press comes
        // too soon after the last one and starts the pause again, so the number of presses doesn't
        // help. With a panel, one of the presses closes it.
        for (var press = 0; press < 30; press++) Press(rhythm);
        Assert.Equal(1, bought);
        _host.RunFor(1);
        Press(wait: 0.2f);
        Assert.Equal(2, bought);

        void Press(float wait)
        {
            _input.Strike(Key.Enter);
            _host.RunFor(wait);
        }

        Button Build()
        {
            var button = _screen.Part("Deal").MainButton(Plain($"{20 + 10 * bought}"), () =>
            {
                bought++;
                _screen.Object.Find("Deal")!.Destroy();
                // The panel opens before the new button exists, so the button is built underneath
                // an open panel.
                if (opensPanel) OpenPanel();
                Build();
            });
            button.IsCostlyOrFinal = true;
            return button;
        }

        void OpenPanel()
        {
            var panel = _host.Scenes.Persistent.Root.Screen("Panel", 1);
            // The action of the close button needs the scope, but the scope begins only after that
            // button has been built. It is filled in below, before anyone can press the button.
            IDisposable? visit = null;
            panel.MainButton(Plain("Close"), () =>
            {
                visit!.Dispose();
                panel.Object.Destroy();
            });
            visit = _host.Focus.BeginScope(panel.Object);
        }
    }

    [Fact]
    public void A_price_that_changes_while_its_button_is_disabled_is_only_accepted_after_a_pause()
    {
        var bought = 0;
        Button? deal = null;
        deal = _screen.MainButton(Plain("20"), () =>
        {
            bought++;
            deal!.IsEnabled = false;
        });
        deal.IsCostlyOrFinal = true;
        _host.Focus.Show(deal);
        for (var press = 0; press < 6; press++)
        {
            _input.Strike(Key.Enter);
            _host.RunFor(0.6f);
            // The first press buys and disables the button. It is enabled again only after the
            // third, and the presses that follow at intervals of 0.6 seconds must all be refused,
            // as the player never paused.
            deal.IsEnabled = press >= 2;
        }
        Assert.Equal(1, bought);
        _host.RunFor(1);
        Strike(Key.Enter);
        Assert.Equal(2, bought);
    }

    [Fact]
    public void A_scene_that_the_player_has_left_by_keyboard_is_garbage_collected()
    {
        foreach (var name in (string[])["Menu", "Match"]) _host.Scenes.Add(name, static scene => scene.Root.Screen("Page"));
        var menu = Play();
        // The second gives everything that refers to the old scene for a short time, such as the
        // press and the focus, a chance to end.
        _host.RunFor(1);
        GC.Collect();
        Assert.False(menu.IsAlive);

        // The scene's root is only used inside this method. If the method were inlined, its local
        // variables could keep the root alive in the caller and the test would fail for no reason.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference Play()
        {
            _host.RunUntil(_host.Scenes.Load("Menu"));
            var menu = _host.Scenes.Open[0].Root;
            menu.Find("Page")!.Get<Area>().MainButton(Plain("Play"), () => _host.Scenes.Load("Match"));
            Strike(Key.Tab, Key.Enter);
            _host.RunUntil(() => menu.IsDestroyed);
            return new(menu);
        }
    }

    [Fact]
    public void Holding_Enter_presses_only_one_button_even_if_a_panel_opens()
    {
        var isChecked = false;
        var team = _screen.MainButton(Plain("Team"), () =>
            Open("team", static panel => panel.MainButton(Plain("Promote"), static () => { })));
        team.At(-300, 0);
        _screen.MainButton(Plain("Settings"), () => Open("settings", panel => panel.Switch(false, isOn => isChecked = isOn))).At(300, 0);
        Strike(Key.Tab);
        Hold();
        // The key was held for 1.2 seconds, and all the repeated signals count as the one press
        // that opened the panel.
        Assert.Equal(["team"], _heard);
        // A quick second press doesn't act on the panel that the first press opened.
        _input.Strike(Key.Enter);
        _host.RunFor(0.15f);
        _host.Scenes.Persistent.Root.Find("team")!.Destroy();
        Strike(Key.Tab);
        Hold();
        Assert.Equal((false, "settings"), (isChecked, _heard[^1]));
        // The key has been released since, so this is a new press and may use the switch.
        Strike(Key.Enter);
        Assert.True(isChecked);

        void Open(string name, Action<Area> build)
        {
            _heard.Add(name);
            var panel = _host.Scenes.Persistent.Root.Screen(name, 1);
            build(panel);
            _host.Focus.BeginScope(panel.Object);
        }

        // Sends a press every 0.04 seconds without a release in between, as a keyboard does while
        // a key is held down.
        void Hold()
        {
            for (var repeat = 0; repeat < 30; repeat++)
            {
                _input.Press(Key.Enter);
                _host.RunFor(0.04f);
            }
            _input.Release(Key.Enter);
            _host.RunFor(0.04f);
        }
    }

    [Fact]
    public void The_focus_prefers_main_buttons_to_others_and_the_close_button_to_costly_ones()
    {
        _screen.MainButton(Plain("Shop"), static () => { });
        Strike(Key.Tab);
        var shop = _host.Scenes.Persistent.Root.Screen("Shop", 1);
        shop.MainButton(Plain("Buy"), static () => { }).At(0, 0).IsCostlyOrFinal = true;
        var close = shop.MainButton(Plain("Close"), static () => { }).At(0, 200);
        close.IsCloseButton = true;
        // The focus is chosen when a scope begins, so each check opens a new scope after adding
        // one more button. The close button beats the costly one, an ordinary button beats the
        // close button, and a main button beats them all.
        using (_host.Focus.BeginScope(shop.Object)) Assert.Same(close, _host.Focus.Current);
        var look = shop.MainButton(Plain("Look"), static () => { }).At(0, -200);
        using (_host.Focus.BeginScope(shop.Object)) Assert.Same(look, _host.Focus.Current);
        var take = shop.MainButton(Plain("Take the gift"), static () => { }).At(200, -200);
        take.IsMain = true;
        using (_host.Focus.BeginScope(shop.Object)) Assert.Same(take, _host.Focus.Current);
    }

    [Fact]
    public void A_quick_triple_Enter_only_moves_the_focus_to_a_costly_button()
    {
        var bought = 0;
        _screen.MainButton(Plain("Buy"), () => bought++).IsCostlyOrFinal = true;
        // The first Enter only gives the button the focus. The other two follow 0.25 seconds after
        // the one before, which is too soon for a costly button.
        for (var press = 0; press < 3; press++)
        {
            _input.Strike(Key.Enter);
            _host.RunFor(0.25f);
        }
        Assert.Equal(0, bought);
        // Together with the pauses after the last press and before the next, this makes about 0.85
        // seconds, after which Enter is accepted.
        _host.RunFor(0.4f);
        Strike(Key.Enter);
        Assert.Equal(1, bought);
    }

    /// <summary>
    /// Sends keys as a player who takes their time, with 0.2 seconds before each key so that none
    /// is refused as hasty. It needs at least one key, because the last one is looked at below.
    /// </summary>
    void Strike(params Key[] keys)
    {
        foreach (var key in keys)
        {
            _host.RunFor(0.2f);
            _input.Strike(key);
            _host.Frame(1 / 60f);
        }
        // After a final Back no time passes, so a test can still read what holds just after that
        // key, such as WentBack.
        if (keys[^1] != Key.Back) _host.RunFor(0.2f);
    }

    void ScrollDown()
    {
        _host.Input.Mouse = At(0, 0);
        // Ten notches with time in between move the list far enough to put its first entries out
        // of view.
        for (var notch = 0; notch < 10; notch++)
        {
            _input.Scroll(-1);
            _host.RunFor(0.1f);
        }
    }

    void Tap(float x, float y) => _host.RunUntil(_input.Tap(At(x, y)), atMost: 1);

    /// <summary>Converts a position relative to the middle of the view to input coordinates.</summary>
    static Vector2 At(float x, float y) => View.Size / 2 + new Vector2(x, y);

    /// <summary>
    /// Takes each key that reaches its screen. Returning true marks the key as used.
    /// </summary>
    sealed class KeyTaker(Action taken) : Component, IKeyStroke
    {
        public bool OnKeyStroke(Stroke stroke)
        {
            taken();
            return true;
        }
    }

    /// <summary>
    /// Runs an action while its object is being destroyed, so that a test can change other objects
    /// in the middle of it.
    /// </summary>
    sealed class Ending(Action destroyed) : Component
    {
        protected override void OnDestroyed() => destroyed();
    }
}
