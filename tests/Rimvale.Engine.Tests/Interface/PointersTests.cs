/*
 * Checks which object a touch hits and which events follow from presses, moves and releases. The
 * tests build overlapping objects below one screen, whose canvas and receiver make them touchable,
 * and send touches to the pointers directly or through simulated input. Small components write
 * each event they get to a shared list, so comparing it checks the receivers, the order and the
 * absence of further events. Where holds or quick clicks matter, the host must run between the
 * touches, because their rules depend on time.
 */
namespace Rimvale.Engine.Tests;

public sealed class PointersTests : IDisposable
{
    readonly Host _host = new(new HostOptions { ThrowErrors = true });
    readonly List<string> _heard = [];
    readonly SceneObject _screen;
    readonly SceneObject _back;
    readonly SceneObject _front;

    public PointersTests()
    {
        _screen = _host.Scenes.Persistent.Root.Add("Screen");
        _screen.Add(new Canvas());
        _screen.Add(new TouchReceiver());
        _screen.Add(new Area());
        _back = Add("Back", _screen, Vector2.Zero);
        // Front is drawn after Back and covers x from -30 to 70, while Back covers -50 to 50. A
        // touch at 10 hits both, one at -40 only Back.
        _front = Add("Front", _screen, new(20, 0));
    }

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("the last object drawn is on top", "Front Back")]
    [InlineData("a canvas with a higher order is on top", "Back Front")]
    [InlineData("a canvas without a receiver gets no touches", "Back")]
    [InlineData("a receiver that is off blocks everything below it", "Back")]
    [InlineData("an object scaled to 0 gets no touches", "Back")]
    [InlineData("an area can let touches through", "Back")]
    [InlineData("a whole screen can ignore touches", "")]
    [InlineData("an area can clip its children", "Back")]
    public void Touches_go_to_the_topmost_object_that_takes_them(string rule, string expected)
    {
        switch (rule)
        {
            case "a canvas with a higher order is on top":
                _back.Add(new Canvas { Order = 1 });
                _back.Add(new TouchReceiver());
                break;
            case "a canvas without a receiver gets no touches":
                _front.Add(new Canvas { Order = 1 });
                break;
            case "a receiver that is off blocks everything below it":
                var block = _screen.Add("Block");
                // Front gets its own canvas and receiver below this one, so the case shows that
                // they don't help against an ancestor's receiver that is off.
                block.Add(new TouchReceiver { IsOn = false });
                _front.SetParent(block);
                _front.Add(new Canvas { Order = 1 });
                _front.Add(new TouchReceiver());
                break;
            case "an object scaled to 0 gets no touches":
                _front.Scale = Vector2.Zero;
                break;
            case "an area can let touches through":
                _front.Get<Area>().TakesTouches = false;
                break;
            case "a whole screen can ignore touches":
                _screen.Get<Area>().SubtreeIgnoresTouches = true;
                break;
            case "an area can clip its children":
                // The window covers x from 30 to 130, so the touch at 10 is outside of the part
                // that it shows.
                var window = Add("Window", _screen, new(80, 0));
                window.Get<Area>().ClipsContent = true;
                _front.SetParent(window);
                break;
        }
        var under = new List<SceneObject>();
        // The list is filled from the topmost object down, so the expected names also check the
        // order.
        _host.Pointers.HitTest(new(10, 0), under);
        Assert.Equal(expected, string.Join(' ', under.Select(it => it.Name)));
    }

    [Theory]
    // A click counts even if the finger trembles, or leaves the button and comes back, but not if it is lifted elsewhere.
    [InlineData("button", "0,0", "button down, button up, button click")]
    [InlineData("button", "0,0 5,0", "button down, button up, button click")]
    [InlineData("button", "0,0 200,0 0,0", "button down, button up, button click")]
    [InlineData("button", "0,0 200,0", "button down, button up")]
    // The press on a button in a list ends when the list is dragged.
    [InlineData("button in list", "0,0", "button down, list possible drag, button up, button click")]
    [InlineData("button in list", "0,0 30,0 0,0", "button down, list possible drag, button up, list begin, list drag, list drag, list end")]
    // A dragged button still gets its click, before the drag ends, if the finger is lifted on it.
    [InlineData("dragged button", "0,0 30,0",
        "button down, button possible drag, button begin, button drag, button up, button click, button end")]
    [InlineData("dragged button", "0,0 200,0",
        "button down, button possible drag, button begin, button drag, button up, target drop, button end")]
    public void Pointer_events_go_to_the_nearest_object_that_handles_them(string what, string path, string expected)
    {
        // Front would otherwise remain a second object that takes touches around the same spot.
        _front.IsOn = false;
        // Without a list, the button is placed directly on the screen, where nothing handles a
        // drag.
        var list = what == "button in list" ? Add("List", _screen, Vector2.Zero) : _screen;
        if (what == "button in list") list.Add(new Draggable(_heard, "list"));
        var button = Add("Button", list, Vector2.Zero);
        button.Add(new Pressable(_heard, "button"));
        if (what == "dragged button") button.Add(new Draggable(_heard, "button"));
        // The finger is on the text of the button.
        Add("Text", button, Vector2.Zero);
        // It covers x from 150 to 250. A finger lifted at 200 is off the button, so a dragged
        // button gets no click there, and the target gets the drop.
        Add("Target", _screen, new(200, 0)).Add(new Target(_heard));

        var points = path.Split(' ').Select(point => point.Split(','))
            .Select(xy => new Vector2(int.Parse(xy[0]), int.Parse(xy[1]))).ToList();
        _host.Pointers.Press(0, points[0]);
        // For a path of one point, nothing moves, and the finger is lifted where it was pressed.
        // No frame runs here, so the events are sent within these calls.
        foreach (var point in points.Skip(1)) _host.Pointers.Move(0, point);
        _host.Pointers.Release(0, points[^1]);
        Assert.Equal(expected, string.Join(", ", _heard));
        Assert.Empty(_host.Pointers.Down);
    }

    [Theory]
    [InlineData(0.3f, "front down, front up, front click")]
    [InlineData(0.6f, "front down, hold, front up")]
    public void A_long_press_is_a_hold_and_not_a_click(float seconds, string expected)
    {
        _front.Add(new Pressable(_heard, "front"));
        // The holder is on the parent, so a hold also looks for the nearest handler above the
        // object hit. A hold takes away the click, but not the release.
        _screen.Add(new Holder(_heard));
        _host.Pointers.Press(0, new(20, 0));
        _host.RunFor(seconds);
        _host.Pointers.Release(0, new(20, 0));
        Assert.Equal(expected, string.Join(", ", _heard));
    }

    [Fact]
    public void A_slow_frame_does_not_turn_a_click_into_a_hold()
    {
        _front.Add(new Pressable(_heard, "front"));
        _front.Add(new Holder(_heard));
        var input = new SimulatedInput(_host);
        // Simulated input counts from a corner of the view and the pointers from its middle, so
        // half of the size is added.
        input.Press(View.Size / 2 + new Vector2(20, 0));
        // Over a second passes before the release, twice the time that makes a hold in the test
        // above. But it passes in just two frames, so the length of a slow frame mustn't count in
        // full.
        _host.Frame(0.6f);
        _host.Frame(0.6f);
        input.Release();
        _host.Frame(0.6f);
        Assert.Equal("front down, front up, front click", string.Join(", ", _heard));
    }

    [Theory]
    // If the first click changes nothing, all clicks count.
    [InlineData("nothing", 0.1f, 3, "back back back")]
    // If the first click has opened, closed or moved something, quick further clicks don't count for what is there now.
    [InlineData("opens", 0.13f, 3, "back")]
    [InlineData("opens", 0.35f, 3, "back")]
    [InlineData("opens after another", 0.3f, 3, "back back")]
    [InlineData("leaves", 0.3f, 3, "front")]
    [InlineData("leaves for good", 0.3f, 3, "front")]
    [InlineData("is a row with another entry", 0.3f, 3, "back")]
    // Clicks count again after a pause, and also if the player keeps clicking for a while.
    [InlineData("opens", 0.5f, 2, "back front")]
    [InlineData("opens", 0.3f, 4, "back front")]
    public void Quick_clicks_only_count_for_the_object_of_the_first_click(string first, float apart, int clicks, string expected)
    {
        // Where the first click makes Front leave, Front has to be there and on top. In the other
        // cases, it is off, so Back gets the first click.
        _front.IsOn = first.StartsWith("leaves", StringComparison.Ordinal);
        _front.Add(new Clickable(() =>
        {
            _heard.Add("front");
            // The object stays on and only stops taking touches, which must count as leaving just
            // as its destruction does.
            if (first == "leaves") _front.Get<Area>().SubtreeIgnoresTouches = true;
            if (first == "leaves for good") _front.Destroy();
        }));
        _back.Add(new Clickable(() =>
        {
            _heard.Add("back");
            // The click has already been added to the list, so a count of 2 is the second click.
            // The first one changes nothing, and the barrier starts with the later change.
            if (first == "opens" || first == "opens after another" && _heard.Count == 2) _front.IsOn = true;
            // The objects stay the same when a row shows another entry, so no change can be
            // noticed. The handler has to say that quick presses below the screen are to be
            // ignored.
            if (first == "is a row with another entry") _host.Pointers.IgnoreQuickPresses(_screen);
        }));
        for (var click = 0; click < clicks; click++)
        {
            // Click a little beside the last spot, as a trembling hand does.
            Click(new(click * 3, 0));
            // A click already takes 0.05 seconds, so this leaves the given time between two
            // presses.
            _host.RunFor(apart - 0.05f);
        }
        Assert.Equal(expected, string.Join(' ', _heard));
    }

    [Theory]
    [InlineData(0.13f, 3, "back")]
    [InlineData(0.3f, 3, "back front back")]
    public void Clicks_through_a_series_of_steps_count_unless_they_are_very_quick(float apart, int clicks, string expected)
    {
        _front.IsOn = false;
        // Back shows Front on top of itself, and Front switches itself off again. Clicks on one
        // spot therefore alternate between the two.
        _back.Add(new Step(() => Go("back", isOn: true)));
        _front.Add(new Step(() => Go("front", isOn: false)));
        for (var click = 0; click < clicks; click++)
        {
            Click(Vector2.Zero);
            _host.RunFor(apart - 0.05f);
        }
        Assert.Equal(expected, string.Join(' ', _heard));

        void Go(string from, bool isOn)
        {
            _heard.Add(from);
            _front.IsOn = isOn;
        }
    }

    [Fact]
    public void Quick_clicks_on_two_objects_count_and_a_new_object_can_be_dragged_at_once()
    {
        // This object covers x from -110 to -10 and lies above Back. So -20 hits it, and -5 hits
        // Back, although the spots are only 15 apart. Both were there before the first click, so
        // the second one counts.
        var other = Add("Other", _screen, new(-60, 0));
        other.Add(new Clickable(() => _heard.Add("other")));
        _back.Add(new Clickable(() =>
        {
            _heard.Add("back");
            _front.IsOn = true;
        }));
        _front.IsOn = false;
        _front.Add(new Clickable(() => _heard.Add("front")));
        _front.Add(new Draggable(_heard, "front"));
        // These two spots are so close together that a trembling hand could have meant the same one.
        Click(new(-20, 0));
        Click(new(-5, 0));
        Assert.Equal(["other", "back"], _heard);

        _heard.Clear();
        _host.Pointers.Press(0, new(-5, 0));
        _host.Pointers.Move(0, new(25, 0));
        _host.Pointers.Release(0, new(25, 0));
        // Front appeared with the click just before, so this press brings neither a possible drag
        // nor a click. The move by 30 still starts a drag, because a movement can't be left over
        // from quick clicking.
        Assert.Equal(["front begin", "front drag", "front end"], _heard);
    }

    [Fact]
    public void A_dimming_layer_takes_touches_except_in_its_holes()
    {
        var dimming = Add("Dimming", _screen, Vector2.Zero);
        var holes = dimming.Add(new Cutouts());
        holes.Add(_front.Get<Area>());
        // The layer is on top and covers x from -50 to 50. Front's area makes a hole from -30 to
        // 70, so 40 falls through it and -40 doesn't.
        Assert.Equal(_front, _host.Pointers.HitTest(new(40, 0)));
        Assert.Equal(dimming, _host.Pointers.HitTest(new(-40, 0)));
        _front.Scale = Vector2.Zero;
        // The hole follows its area: scaled to 0, it closes without another call to the cutouts.
        Assert.Equal(dimming, _host.Pointers.HitTest(new(40, 0)));
    }

    [Fact]
    public void A_press_ends_silently_when_its_object_is_destroyed()
    {
        _front.Add(new Pressable(_heard, "front"));
        _host.Pointers.Press(0, new(20, 0));
        // The object is gone at once and not at the end of a frame, so the release finds a press
        // without its object. It must neither notify the component nor throw.
        _front.DestroyNow();
        _host.Pointers.Release(0, new(20, 0));
        Assert.Equal(["front down"], _heard);
    }

    void Click(Vector2 point)
    {
        _host.Pointers.Press(0, point);
        _host.RunFor(0.05f);
        _host.Pointers.Release(0, point);
    }

    /// <summary>
    /// The area reaches 50 to each side of the position, which the touch points in the tests rely
    /// on. Objects added later to the same parent are drawn on top.
    /// </summary>
    static SceneObject Add(string name, SceneObject parent, Vector2 position)
    {
        var it = parent.Add(name);
        it.Position = position;
        it.Add(new Area { TakesTouches = true }).SetSize(new(100, 100));
        return it;
    }

    sealed class Pressable(List<string> heard, string name) : Component, IPointerDown, IPointerUp, IPointerClick
    {
        public void OnPointerDown(Pointer pointer) => heard.Add($"{name} down");

        public void OnPointerUp(Pointer pointer) => heard.Add($"{name} up");

        public void OnPointerClick(Pointer pointer) => heard.Add($"{name} click");
    }

    sealed class Clickable(Action click) : Component, IPointerClick
    {
        public void OnPointerClick(Pointer pointer) => click();
    }

    /// <summary>
    /// It only differs from a clickable object by its interface, which is how the pointers know
    /// that quick clicks may go on to the next step.
    /// </summary>
    sealed class Step(Action click) : Component, IPointerStep
    {
        public void OnPointerClick(Pointer pointer) => click();
    }

    sealed class Draggable(List<string> heard, string name) : Component, IPossibleDrag, IDragBegin, IDrag, IDragEnd
    {
        public void OnPossibleDrag(Pointer pointer) => heard.Add($"{name} possible drag");

        public void OnDragBegin(Pointer pointer) => heard.Add($"{name} begin");

        public void OnDrag(Pointer pointer) => heard.Add($"{name} drag");

        public void OnDragEnd(Pointer pointer) => heard.Add($"{name} end");
    }

    sealed class Holder(List<string> heard) : Component, IPointerHold
    {
        public void OnPointerHold(Pointer pointer) => heard.Add("hold");
    }

    sealed class Target(List<string> heard) : Component, IDrop
    {
        public void OnDrop(Pointer pointer) => heard.Add("target drop");
    }
}
