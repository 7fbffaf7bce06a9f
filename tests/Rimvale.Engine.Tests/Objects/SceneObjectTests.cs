/*
 * Checks the life of scene objects and components: the order of callbacks, switching on and off,
 * destruction, lookup, and the conversion between local and world space. The tests build small
 * trees below `Root` and advance them with `Host.Frame`. `Witness` writes its callbacks into the
 * shared list `_calls`, so one comparison shows the order within a component and between several.
 * `Maker` and `Trigger` run an action in the middle of a callback, to change the tree while the
 * engine is walking through it.
 */
namespace Rimvale.Engine.Tests;

public sealed class SceneObjectTests : IDisposable
{
    readonly Host _host = new(new HostOptions { ThrowErrors = true });
    readonly List<string> _calls = [];

    SceneObject Root => _host.Scenes.Persistent.Root;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void The_callbacks_of_a_component_are_called_in_order()
    {
        var it = Root.Add("It");
        it.Add(new Witness(_calls, "a"));
        Assert.Equal(["a created", "a on"], _calls);

        Root.Add("Later").Add(new Witness(_calls, "b"));
        _calls.Clear();
        _host.Frame(0.1f);
        // The phases run one after another for both components: first the starts, then the frames,
        // then the late frames.
        Assert.Equal(["a started", "b started", "a frame", "b frame", "a late", "b late"], _calls);

        _calls.Clear();
        it.IsOn = false;
        _host.Frame(0.1f);
        it.IsOn = true;
        _host.Frame(0.1f);
        // A component that is switched on again joins the end of the queue, so "a" now comes after
        // "b". It doesn't start a second time.
        Assert.Equal(["a off", "b frame", "b late", "a on", "b frame", "a frame", "b late", "a late"], _calls);

        _calls.Clear();
        it.Destroy();
        // `Destroy` takes effect at the end of the next frame. Until then the object counts as
        // alive and still gets its frame and late frame.
        Assert.True(it.IsAlive());
        _host.Frame(0.1f);
        Assert.False(it.IsAlive());
        Assert.Null(it.IfAlive());
        Assert.Equal(["b frame", "a frame", "b late", "a late", "a off", "a destroyed"], _calls);
    }

    [Fact]
    public void A_component_that_is_added_during_a_frame_starts_in_the_next_one()
    {
        Root.Add("Maker").Add(new Maker(() => Root.Add("It").Add(new Witness(_calls, "a"))));
        _host.Frame(0.1f);
        // Creation and switching on happen at once inside the maker's `OnFrame`. The start, and
        // with it the first frame and late frame, waits for the next frame.
        Assert.Equal(["a created", "a on"], _calls);
        _host.Frame(0.1f);
        Assert.Equal(["a created", "a on", "a started", "a frame", "a late"], _calls);
    }

    [Fact]
    public void Components_below_an_object_that_is_switched_off_are_inactive()
    {
        var parent = Root.Add("Parent");
        parent.IsOn = false;
        var child = parent.Add("Child");
        child.Add(new Witness(_calls, "a"));
        _host.Frame(0.1f);
        // A component is created even below an object that is off. Its other callbacks wait until
        // the object becomes active, here through the new parent.
        Assert.Equal(["a created"], _calls);

        child.SetParent(Root);
        _host.Frame(0.1f);
        Assert.Equal(["a created", "a on", "a started", "a frame", "a late"], _calls);
    }

    [Fact]
    public void Callbacks_can_switch_off_and_destroy_other_objects()
    {
        var parent = Root.Add("Parent");
        var first = parent.Add("First");
        var second = parent.Add("Second");
        var third = parent.Add("Third");
        parent.IsOn = false;
        first.Add(new Trigger(second.DestroyNow));
        third.Add(new Witness(_calls, "c"));

        // Switching on the parent reaches `first`, whose trigger destroys its sibling `second`
        // during the walk over the children. The walk must still get to `third`.
        parent.IsOn = true;
        Assert.True(second.IsDestroyed);
        Assert.True(third.IsActiveInHierarchy);

        parent.IsOn = false;
        _calls.Clear();
        first.Add(new Trigger(() => parent.IsOn = false));
        // This time a trigger switches the parent off again before `third` has its turn. `third`
        // must be told neither "on" nor "off".
        parent.IsOn = true;
        Assert.False(third.IsActiveInHierarchy);
        Assert.Empty(_calls);
    }

    [Fact]
    public void Objects_and_components_are_found_by_type_and_path()
    {
        var net = Root.Add("Hoop").Add("Net");
        var witness = net.Add(new Witness(_calls, "a"));

        Assert.Same(net, Root.Find("Hoop/Net"));
        Assert.Null(Root.Find("Hoop/Rim"));
        Assert.Same(witness, _host.Find<Witness>());
        // The search starts at the knot and finds the witness on its parent.
        Assert.Same(witness, net.Add("Knot").FindAbove<Witness>());
        // `Get` doesn't look below the object, so the witness on the net is not found. The message
        // must name the full path, which begins with the root's name.
        Assert.Contains("Kept/Hoop", Assert.Throws<InvalidOperationException>(() => Root.Find("Hoop")!.Get<Witness>()).Message,
            StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(0, 1, 1)]
    [InlineData(30, 2, 0.5f)]
    [InlineData(-120, -1, 1)]
    [InlineData(75, 1.5f, -2)]
    public void Positions_survive_conversion_to_the_world_and_back_and_a_change_of_parent(float rotation, float width, float height)
    {
        // In the first case the parent only shifts, so (0.5, 4) in the child is (0.5 + 1 + 3, 4 +
        // 2 - 2) = (4.5, 4) in the world. The child has no rotation of its own, so even uneven
        // scales cause no shear, which a position, a rotation and a scale couldn't express after
        // the change of parent.
        var parent = Root.Add("Parent");
        parent.Position = new(3, -2);
        parent.Rotation = rotation;
        parent.Scale = new(width, height);
        var child = parent.Add("Child");
        child.Position = new(1, 2);

        AssertNear(new(0.5f, 4), child.ToLocal(child.ToWorld(new(0.5f, 4))));

        var before = child.ToWorld(new(1, 1));
        child.SetParent(Root);
        AssertNear(before, child.ToWorld(new(1, 1)));

        // The old parent must no longer have any influence.
        parent.Position = Vector2.Zero;
        AssertNear(before, child.ToWorld(new(1, 1)));
    }

    [Fact]
    public void The_position_of_a_child_follows_its_parent_at_once()
    {
        var parent = Root.Add("Parent");
        var child = parent.Add("Child");
        child.Position = new(1, 0);
        // Reading the position before the parent turns would expose a stored result that is not
        // renewed afterwards.
        Assert.Equal(new(1, 0), child.WorldPosition);

        var version = child.SpaceVersion;
        parent.Rotation = 90;
        Assert.NotEqual(version, child.SpaceVersion);
        AssertNear(new(0, 1), child.WorldPosition);
        AssertNear(new(0, 1), child.WorldPosition);
    }

    static void AssertNear(Vector2 expected, Vector2 actual) =>
        Assert.True(Vector2.Distance(expected, actual) < 1e-4f, $"expected {expected}, got {actual}");

    sealed class Witness(List<string> calls, string name) : Component
    {
        protected override void OnCreated() => calls.Add($"{name} created");

        protected override void OnSwitchedOn() => calls.Add($"{name} on");

        protected override void OnStarted() => calls.Add($"{name} started");

        protected override void OnFrame() => calls.Add($"{name} frame");

        protected override void OnLateFrame() => calls.Add($"{name} late");

        protected override void OnSwitchedOff() => calls.Add($"{name} off");

        protected override void OnDestroyed() => calls.Add($"{name} destroyed");
    }

    /// <summary>
    /// Acts once: it destroys itself after the call, so the following frame doesn't make another
    /// object.
    /// </summary>
    sealed class Maker(Action make) : Component
    {
        protected override void OnFrame()
        {
            make();
            Destroy();
        }
    }

    sealed class Trigger(Action onSwitchedOn) : Component
    {
        protected override void OnSwitchedOn() => onSwitchedOn();
    }
}
