namespace Rimvale.Game.Tests;

public sealed class PanelsTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));
    readonly MainGameHandler _game;
    readonly List<string> _heard = [];

    public PanelsTests() => _game = MainGameHandler.Open(_host, new("", "", ""));

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Going_back_restores_each_panel_even_while_the_match_is_paused()
    {
        using var still = _game.Holds.match.Take();
        var one = Open("One", scale: 0.85f);
        one.Hide();
        var two = Open("Two");
        var three = Open("Three");
        _game.CreateAlert(new(Plain("Well?")));
        _host.RunFor(1);
        Assert.Equal([0, 1, 1], new[] { one, two, three }.Select(ScaleOf));

        GoBack();
        Assert.DoesNotContain("Well?", _game.Object.Texts());
        Assert.True(three.IsActiveInHierarchy);
        GoBack();
        Assert.False(three.IsActiveInHierarchy);
        Assert.Equal(0, ScaleOf(one));
        GoBack();
        Assert.Equal(0.85f, ScaleOf(one), 0.001f);
        Assert.Equal("One", _game.runTimeInfoHandler.currentScreenPanel);
        GoBack();
        Assert.False(one.IsActiveInHierarchy);
        GoBack();
    }

    [Theory]
    [InlineData(1, 2)]
    [InlineData(2, 1)]
    public void Closing_panels_in_any_order_returns_to_the_screen_from_which_the_first_was_opened(int first, int second)
    {
        VaziRiza[] panels = [Open("Home"), Open("One"), Open("Two")];
        foreach (var panel in (int[])[first, second])
        {
            panels[panel].OnClose();
            _host.RunFor(1);
        }
        Assert.Equal("Home", _game.runTimeInfoHandler.currentScreenPanel);
    }

    [Fact]
    public void A_back_key_that_is_held_goes_back_only_one_step()
    {
        var one = Open("One");
        var two = Open("Two");
        var input = new SimulatedInput(_host);
        for (var repeats = 0; repeats < 5; repeats++)
        {
            input.Press(Key.Back);
            _host.RunFor(0.5f);
        }
        Assert.Equal((true, true), (one.IsActiveInHierarchy, two.IsDestroyed));
    }

    [Fact]
    public void A_panel_that_is_switched_on_again_can_be_closed_with_the_back_key()
    {
        var panel = Open("One");
        panel.Object.IsOn = false;
        Assert.False(_game.AndroidNativeHandle.ContainsEvent("One"));
        panel.Object.IsOn = true;
        GoBack();
        Assert.True(panel.IsDestroyed);
    }

    [Fact]
    public void The_back_key_calls_handlers_with_the_same_name_together_and_higher_layers_first()
    {
        var back = _game.AndroidNativeHandle;
        using var alert = back.Subscribe("alert", () => _heard.Add("alert"), order: 12);
        using var a = back.Subscribe("a", () => _heard.Add("a"));
        var gone = back.Subscribe("b", () => _heard.Add("b"));
        using var c = back.Subscribe("c", () => _heard.Add("c"));
        using var second = back.Subscribe("a", () => _heard.Add("a2"));
        gone.Dispose();
        using (_game.Holds.lockBackBtnAction.Take()) back.CloseAllPopups();
        Assert.Empty(_heard);
        back.CloseAllPopups();
        Assert.Equal(["alert", "c", "a", "a2"], _heard);
        Assert.False(back.OnBackButtonAction());
    }

    [Fact]
    public void Touches_stay_blocked_until_the_last_caller_releases_the_lock()
    {
        var presses = 0;
        var button = _host.Scenes.Persistent.Root.Screen("Menu").MainButton(Plain("Play"), () => presses++);
        var panel = Open("One", isDimming: false);
        panel.DisposeAtEnd(_game.Holds.TouchLock.Take());
        panel.DisposeAtEnd(_game.Holds.match.Take());
        var other = _game.Holds.TouchLock.Take();
        _host.RunUntil(new SimulatedInput(_host).Tap(View.Size / 2));
        panel.Object.DestroyNow();
        Assert.Equal(1, _host.Clock.Scale.Value);
        _host.RunUntil(new SimulatedInput(_host).Tap(View.Size / 2));
        Assert.Equal(0, presses);
        other.Dispose();
        _host.RunUntil(new SimulatedInput(_host).Tap(View.Size / 2));
        Assert.Equal(1, presses);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_tap_beside_a_panel_closes_it_only_if_the_panel_allows_that(bool closes)
    {
        var panel = Open("One", closesBeside: closes);
        _host.RunFor(1);
        _host.RunUntil(new SimulatedInput(_host).Tap(new(20, 20)));
        _host.RunFor(1);
        Assert.Equal(closes, panel.IsDestroyed);
    }

    [Fact]
    public void A_double_click_beside_a_panel_does_not_close_the_one_below()
    {
        var below = Open("One", closesBeside: true);
        var panel = Open("Two", closesBeside: true);
        _host.RunFor(1);
        for (var click = 0; click < 3; click++)
        {
            _host.RunUntil(new SimulatedInput(_host).Tap(new(20, 20)));
            _host.RunFor(0.15f);
        }
        _host.RunFor(1);
        Assert.Equal((true, false), (panel.IsDestroyed, below.IsDestroyed));
    }

    [Fact]
    public void A_hidden_panel_receives_clicks_as_soon_as_the_one_above_closes()
    {
        var (inside, below) = (0, 0);
        _host.Scenes.Persistent.Root.Screen("Menu").MainButton(Plain("Play"), () => below++);
        var panel = Open("One");
        panel.MainButton(Plain("Read"), () => inside++);
        panel.Hide();
        Open("Two");
        _host.RunFor(1);
        new SimulatedInput(_host).Strike(Key.Back);
        _host.RunFor(0.1f);
        _host.RunUntil(new SimulatedInput(_host).Tap(View.Size / 2));
        Assert.Equal((1, 0), (inside, below));
    }

    [Fact]
    public void A_tile_can_open_its_panel_again_while_its_picture_is_still_flying_back()
    {
        var opened = 0;
        var tile = _host.Scenes.Persistent.Root.Screen("Menu").Part("Tile", 200, 200);
        tile.MakeButton(() =>
        {
            opened++;
            _game.OpenPanel(new TestDetails(tile.Object));
        });
        for (var time = 1; time <= 3; time++)
        {
            _host.RunUntil(new SimulatedInput(_host).Tap(View.Size / 2));
            Assert.Equal(time, opened);
            _host.RunFor(1);
            Assert.Contains(Screens.Find<Tint>(tile.Object), static tint => tint.Alpha == 0);
            new SimulatedInput(_host).Strike(Key.Back);
            _host.RunFor(0.1f);
        }
        _host.RunFor(1);
        Assert.All(Screens.Find<Tint>(tile.Object), static tint => Assert.Equal(1, tint.Alpha));
    }

    [Fact]
    public void The_focus_returns_to_the_tile_whose_details_were_open_even_if_keys_were_pressed_while_touches_were_blocked()
    {
        var tile = _host.Scenes.Persistent.Root.Screen("Menu").Part("Tile", 200, 200);
        var button = tile.MakeButton(() => _game.OpenPanel(new TestDetails(tile.Object)));
        var input = new SimulatedInput(_host);
        foreach (var key in (Key[])[Key.Tab, Key.Enter])
        {
            input.Strike(key);
            _host.RunFor(1);
        }
        var close = _host.Focus.Current;
        Assert.NotSame(button, close);
        using (_game.Holds.TouchLock.Take())
        {
            input.Strike(Key.Enter);
            _host.RunFor(1);
        }
        Assert.Same(close, _host.Focus.Current);
        input.Strike(Key.Back);
        _host.RunFor(0.1f);
        Assert.Same(button, _host.Focus.Current);
    }

    [Fact]
    public void A_tiles_picture_is_visible_again_after_its_panel_was_quickly_opened_and_closed_twice()
    {
        var opened = 0;
        var tile = _host.Scenes.Persistent.Root.Screen("Menu").Part("Tile", 200, 200);
        var picture = tile.Part("Picture", 100, 100).Object;
        tile.MakeButton(() =>
        {
            opened++;
            _game.OpenPanel(new TestDetails(picture));
        });
        foreach (var seconds in (float[])[1, 0.02f])
        {
            _host.RunUntil(new SimulatedInput(_host).Tap(View.Size / 2));
            _host.RunFor(seconds);
            new SimulatedInput(_host).Strike(Key.Back);
            _host.RunFor(0.05f);
        }
        _host.RunFor(1);
        Assert.Equal((2, null), (opened, picture.Find<Tint>()));
    }

    [Fact]
    public void Removing_all_panels_at_once_returns_to_the_screen_from_which_the_first_was_opened()
    {
        _game.runTimeInfoHandler.currentScreenPanel = "Menu";
        foreach (var name in (string[])["One", "Two", "Three"]) Open(name);
        RVPopupCanvas.Of(_host).DestroyPopup();
        _host.RunFor(1);
        Assert.Equal("Menu", _game.runTimeInfoHandler.currentScreenPanel);
    }

    static float ScaleOf(VaziRiza panel) => panel.Object.Scale.X;

    TestPanel Open(string name, float scale = 1, bool isDimming = true, bool closesBeside = false) =>
        RVPopupCanvas.Of(_host).InstantiateGameobject(new TestPanel(name, scale, closesBeside), isDimming);

    void GoBack()
    {
        new SimulatedInput(_host).Strike(Key.Back);
        _host.RunFor(1);
    }

    sealed class TestPanel(string name, float scale, bool closesBeside) : VaziRiza
    {
        public override string panelName => name;

        public override float requiredScale => scale;

        public override bool dismissPopupWithoutsideTouch => closesBeside;
    }

    sealed class TestDetails(SceneObject from) : DetailsPanel(from)
    {
        protected override float HeroScale => 1;

        protected override void OnCreated() => BuildSheet(Palette.Sky, 0, 0);
    }
}
