/*
 * Tests in which order visuals are drawn and which colours reach the screen. Order tests read
 * names from a render list of their own, through World and Interface, without painting. Colour
 * tests paint on the FakeScreen, which has a separate render list for the same host, and then
 * check single points. Objects are added below the persistent root, mostly as white boxes of 100
 * by 100 around their position.
 */
namespace Rimvale.Engine.Tests;

public sealed class RenderListTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless with { SortingLayers = ["Back", HostOptions.DefaultSortingLayer, "Front"] });
    readonly RenderList _renderList;
    readonly FakeScreen _screen;
    readonly SceneObject _root;

    public RenderListTests()
    {
        _renderList = new RenderList(_host);
        _screen = new FakeScreen(_host);
        _root = _host.Scenes.Persistent.Root;
    }

    string World => string.Join(' ', _renderList.World.Select(visual => visual.Object.Name));

    string Interface => string.Join(' ', _renderList.Interface.Select(visual => visual.Object.Name));

    public void Dispose() => _host.Dispose();

    [Fact]
    public void World_objects_are_drawn_by_layer_then_order_then_depth_then_tree_position()
    {
        // The objects are added out of order, so that tree position alone can't give the expected
        // result.
        Add(_root, "front").SortingLayer = "Front";
        var high = Add(_root, "high");
        high.SortingOrder = 1;
        Add(_root, "first").Object.Add("child").Add(new Box());
        Add(_root, "second");
        Add(_root, "far").Object.Depth = 3;
        Add(_root, "back").SortingLayer = "Back";
        Assert.Equal("back far first child second high front", World);

        // The sorting order of -1 outranks both the depth of 3 and the late place in the tree.
        // Switching off the first object hides its child too.
        high.SortingOrder = -1;
        high.Object.Order = 5;
        _root.Find("first")!.IsOn = false;
        Assert.Equal("back high far second front", World);
    }

    [Theory]
    [InlineData(2560, 1080, 1200, 0)]
    [InlineData(1024, 768, 0, 700)]
    public void A_window_wider_or_taller_than_the_view_shows_objects_outside_the_view(int width, int height, float x, float y)
    {
        // The view is 1920 by 1080 points, so it ends at 960 and 540. The wide window reaches 2560
        // / 2 = 1280 to the side. The tall one shows 768 * 1920 / 1024 = 1440 points of height,
        // and so reaches 720.
        _host.View.Fit(width, height);
        _root.Add("Camera").Add<Camera>();
        _root.Add("Far").Add(new Box { Size = new(40), Color = Color.White }).Object.Position = new(x, y);
        var near = _root.Add("Sheet");
        near.Add<Canvas>();
        // The canvas content lies on the opposite side of the world object, so each point tests
        // one of them.
        near.Add("Sign").Add(new Box { Size = new(40), Color = Color.White }).Object.Position = new(-x, -y);
        _screen.Paint();
        Assert.Equal((Color.White, Color.White, Color.Black), (_screen.At(x, y), _screen.At(-x, -y), _screen.At(0, 0)));
    }

    [Fact]
    public void Nothing_is_drawn_between_the_objects_of_a_sorting_group()
    {
        var group = Add(_root, "group").Object;
        // The orders 9 and -9 count only inside the group. Seen from outside, the whole group has
        // order 2 and stays between 1 and 3.
        group.Add(new SortingGroup { SortingOrder = 2 });
        Add(group, "above").SortingOrder = 9;
        Add(group, "below").SortingOrder = -9;
        Add(_root, "one").SortingOrder = 1;
        Add(_root, "three").SortingOrder = 3;
        Assert.Equal("one below group above three", World);
    }

    [Fact]
    public void Canvases_are_drawn_by_order_and_their_contents_in_tree_order()
    {
        var low = _root.Add("low");
        low.Add(new Canvas());
        // The sorting order here and the depth of b have no effect directly in a canvas. Only
        // inside the sorting group does the order count, which puts d after c.
        Add(low, "a").SortingOrder = 5;
        var lifted = Add(low, "lifted").Object;
        Add(lifted, "icon");
        Add(low, "b").Object.Depth = -3;
        var sorted = low.Add("sorted");
        sorted.Add(new SortingGroup());
        Add(sorted, "d").SortingOrder = 1;
        Add(sorted, "c");
        _root.Add("high").Add(new Canvas { Order = 5 });
        Add(_root.Find("high")!, "alert");
        Add(_root, "world");
        Assert.Equal("a lifted icon b c d alert", Interface);
        Assert.Equal("world", World);

        // A nested canvas takes its object and children out of the outer canvas and sorts them by
        // its own order, here 10 after 5.
        lifted.Add(new Canvas { Order = 10 });
        Assert.Equal("a b c d alert lifted icon", Interface);
    }

    [Theory]
    [InlineData(false, false, "..X..")]
    [InlineData(false, true, ".X...")]
    [InlineData(true, false, "...X.")]
    [InlineData(true, true, "X...X")]
    public void Masks_clip_their_child_objects(bool isOuterInverse, bool isInnerInverse, string seen)
    {
        // The outer mask reaches from -50 to 50, and the inner one from 0 to 100.
        var outer = Add(_root, "outer").Object;
        outer.Add(new Mask { IsInverse = isOuterInverse });
        var inner = Add(outer, "inner").Object;
        inner.Position = new(50, 0);
        inner.Add(new Mask { IsInverse = isInnerInverse });
        Add(inner, "sheet", 1000);
        // With neither mask inverse, only 0 to 50 is visible, which contains 20. With both
        // inverse, the visible parts lie left of -50 and right of 100, which leaves -80 and 120.
        // The sheet spans -450 to 550, so it covers all the points.
        Assert.Equal(seen, Seen(-80, -20, 20, 80, 120));
        inner.Destroy();
        _host.RunFor(0.1f);
        // The outer box still exists, but as a mask it isn't painted itself.
        Assert.Equal(".....", Seen(-80, -20, 20, 80, 120));
    }

    [Fact]
    public void Areas_can_clip_their_child_objects()
    {
        var outer = _root.Add("outer");
        outer.Add(new Area { ClipsContent = true }).SetSize(new(100, 100));
        var inner = outer.Add("inner");
        inner.Add(new Area { ClipsContent = true }).SetSize(new(100, 100));
        inner.Position = new(50, 0);
        Add(inner, "sheet", 1000);
        // The areas span -50 to 50 and 0 to 100, so only their overlap from 0 to 50 shows the
        // sheet.
        Assert.Equal("..X..", Seen(-80, -20, 20, 80, 120));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(180)]
    public void An_area_with_a_soft_top_fades_only_the_content_near_its_top(float rotation)
    {
        var sheet = _root.Add("Sheet");
        sheet.Add<Canvas>();
        var window = sheet.Add("Window");
        window.Add(new Area { ClipsContent = true, SoftTop = 40 }).SetSize(new(200));
        var paper = window.Add("Paper").Add(new Box { Size = new(100, 400), Color = Color.White }).Object;
        // Turning the paper upside down must not move the fade, which belongs to the area.
        paper.Rotation = rotation;
        _screen.Paint();
        // The area spans -100 to 100 and fades from 60 up to 100. The points lie near the hard
        // bottom edge, just below the fade and outside the area.
        Assert.Equal((255, 255, 0), (_screen.At(10, -90).R, _screen.At(10, 55).R, _screen.At(10, 105).R));
        // Halfway through the fade, (100 - 80) / 40 = 0.5 of the white is left, about 128.
        Assert.InRange(_screen.At(10, 80).R, 120, 135);
    }

    [Fact]
    public void Tints_apply_to_all_descendants_and_additive_visuals_add_their_light()
    {
        Add(_root, "ground").Color = new(100, 0, 0);
        var tinted = _root.Add("tinted");
        tinted.Add(new Tint { Color = new(255, 102, 255) });
        var child = tinted.Add("child");
        child.Add(new Tint { Alpha = 0.5f });
        var box = Add(child, "box");
        _screen.Paint();
        // The tints multiply to (255, 102, 255) at half alpha. Red is 127.5 from the box plus 50
        // from the ground, and green is 102 / 2 = 51.
        Assert.Equal(new Color(178, 51, 128), _screen.At(0, 0));

        box.IsAdditive = true;
        _screen.Paint();
        // Additive light doesn't dim the ground, so red is now 100 + 128.
        Assert.Equal(new Color(228, 51, 128), _screen.At(0, 0));
    }

    [Fact]
    public void Pictures_glyphs_and_boxes_share_a_draw_call()
    {
        var canvas = _root.Add("canvas");
        canvas.Add(new Canvas());
        // The kinds alternate, so a change of brush between any two of them would show up as more
        // draw calls.
        for (var i = 0; i < 20; i++)
        {
            Add(canvas, "box");
            canvas.Add("picture").Add(new Sprite { Picture = _screen.Picture(40, 40) });
            canvas.Add("text").Add(new Label { Text = "19" });
        }
        _screen.Paint();
        Assert.Equal(1, _screen.DrawCalls);
    }

    [Fact]
    public void Cameras_show_their_layers_and_convert_positions_to_the_screen_and_back()
    {
        Add(_root, "seen").Object.Layer = 3;
        // This box is large enough to cover the checked points if its layer were drawn.
        Add(_root, "hidden", 500).Object.Layer = 4;
        var stand = _root.Add("stand");
        stand.Position = new(30, -20);
        stand.Rotation = 90;
        stand.Scale = new(2);
        // The scale of 2 doubles the visible width to 384 units, so a unit takes 1920 / 384 = 5
        // points.
        var camera = stand.Add(new Camera { Width = 192, Layers = Layers.Only(3), Background = new(0, 0, 255) });
        Assert.Equal(108, camera.Height, 1e-3f);

        // A world unit has 5 points on the screen, and the world is rotated by 90 degrees.
        var corner = camera.ToScreen(new(50, 50));
        // Relative to the camera, the point is at (20, 70), and undoing the rotation makes it (70,
        // -20). The screen's middle is at (960, 540).
        Assert.Equal(960 + 70 * 5, corner.X, 0.01f);
        Assert.Equal(540 - 20 * 5, corner.Y, 0.01f);
        Assert.True(Vector2.Distance(new(50, 50), camera.ToWorld(corner)) < 1e-3f);
        _screen.Paint();
        // The corner of the box at (50, 50) appears at (350, -100) from the middle. The three
        // points lie just inside it, to its right and below it.
        Assert.Equal(Color.White, _screen.At(349, -99));
        Assert.Equal(new Color(0, 0, 255), _screen.At(351, -99));
        Assert.Equal(new Color(0, 0, 255), _screen.At(349, -101));
    }

    Box Add(SceneObject parent, string name, float size = 100) => parent.Add(name).Add(new Box { Size = new(size) });

    /// <summary>
    /// Paints and returns one character for each x at height 0, with X only for pure white.
    /// </summary>
    string Seen(params int[] places)
    {
        _screen.Paint();
        return string.Concat(places.Select(x => _screen.At(x, 0) == Color.White ? 'X' : '.'));
    }
}
