/*
 * Checks how areas get their position and size from anchors, pivots and layouts. The tests put
 * children into one panel of 400 by 200, whose pivot is in its middle, and compare positions
 * relative to that pivot, with y pointing up. Anchored areas follow the panel at once, while
 * stacks and grids place their children when the layouts are arranged, either directly or by a
 * frame.
 */
namespace Rimvale.Engine.Tests;

public sealed class AreaTests : IDisposable
{
    readonly Host _host = new(new HostOptions { ThrowErrors = true });
    readonly Area _panel;

    public AreaTests()
    {
        _panel = _host.Scenes.Persistent.Root.Add("Panel").Add(new Area());
        _panel.SetSize(new(400, 200));
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Anchored_areas_keep_their_distance_or_stretch_with_the_parent()
    {
        var corner = Child("Corner", new(50, 20));
        corner.SetAnchors(Vector2.One, Vector2.One);
        corner.Offset = new(-30, -15);
        var filling = Child("Filling", Vector2.Zero);
        filling.Fill(left: 10, top: 20, right: 30, bottom: 40);
        // From the middle, the upper right corner is at (200, 100), and the offset leads to (170,
        // 85).
        Assert.Equal(new(170, 85), corner.Object.Position);
        Assert.Equal(new(360, 140), filling.Size);
        // The lower left corner is at -200 + 10 and -100 + 40, so "bottom" belongs to the smaller
        // y.
        Assert.Equal(new(-190, -60), filling.Object.Position + filling.Min);

        _panel.SetSize(new(600, 300));
        Assert.Equal(new(270, 135), corner.Object.Position);
        Assert.Equal(new(560, 240), filling.Size);
        Assert.Equal(new(-290, -110), filling.Object.Position + filling.Min);

        _panel.Pivot = Vector2.Zero;
        // The pivot is now the lower left corner, so the same place is 600 - 30 and 300 - 15 away
        // from it.
        Assert.Equal(new(570, 285), corner.Object.Position);
    }

    [Fact]
    public void MovePivot_leaves_the_area_in_place()
    {
        var it = Child("It", new(80, 40));
        it.Offset = new(10, 5);
        // With a rotation and an uneven scale, the area only stays in place if the pivot's shift
        // is converted through both.
        it.Object.Rotation = 30;
        it.Object.Scale = new(2, 1);
        var before = it.Object.ToWorld(it.Max);
        it.MovePivot(new(0, 1));
        Assert.True(Vector2.Distance(before, it.Object.ToWorld(it.Max)) < 1e-3f);
        Assert.Equal(new(0, 1), it.Pivot);
    }

    [Fact]
    public void Stacks_and_grids_only_place_active_children()
    {
        var row = _panel.Object.Add(new Stack { Gap = 10, Padding = new(20), Along = Align.End });
        var (a, hidden, b) = (Child("A", new(50, 20)), Child("Hidden", new(500, 20)), Child("B", new(70, 40)));
        hidden.Object.IsOn = false;
        _host.Layouts.Arrange();
        // The row ends at 200 - 20 = 180. B takes 110 to 180, and A ends 10 before it at 100. The
        // hidden child takes neither width nor a gap.
        Assert.Equal([new(75, 0), new(145, 0)], [a.Object.Position, b.Object.Position]);

        hidden.SetSize(new(30, 20));
        hidden.Object.IsOn = true;
        _host.Frame(0.1f);
        // The child of width 30 and another gap push A to the left by 40. A frame arranges the row
        // without a call to Arrange.
        Assert.Equal(new(35, 0), a.Object.Position);

        row.Destroy();
        _panel.Object.Add(new Grid { Columns = 2, Cell = new(100, 50), Gap = new(10, 10), Align = Align.Center });
        _host.Layouts.Arrange();
        // Three children in two columns make two rows: 50 + 10 + 50. The grid sets the panel's
        // height, and the last row is centred on its own.
        Assert.Equal(110, _panel.Height);
        Assert.Equal([new(-55, 30), new(55, 30), new(0, -30)], [a.Object.Position, hidden.Object.Position, b.Object.Position]);
        Assert.Equal(new(100, 50), b.Size);
    }

    [Fact]
    public void An_outer_layout_adapts_at_once_when_an_inner_one_grows()
    {
        _panel.Object.Add(new Stack { IsColumn = true, FitsContent = true, Gap = 10 });
        var inner = Child("Inner", new(100, 10));
        inner.Object.Add(new Stack { IsColumn = true, FitsContent = true });
        Child("Below", new(100, 30));
        var text = inner.Object.Add("Text").Add(new Area());
        text.SetSize(new(100, 60));
        _host.Layouts.Arrange();
        // The text makes the inner stack 60 high, so the sum is 60 + 10 + 30. An outer stack that
        // was measured before the inner one would still count 10 and get 50.
        Assert.Equal(100, _panel.Height);
    }

    Area Child(string name, Vector2 size)
    {
        var area = _panel.Object.Add(name).Add(new Area());
        area.SetSize(size);
        return area;
    }
}
