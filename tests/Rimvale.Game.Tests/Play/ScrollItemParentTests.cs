namespace Rimvale.Game.Tests;

public sealed class ScrollItemParentTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));
    readonly ScrollItemParent _tiles;
    readonly List<string> _pressed = [];

    public ScrollItemParentTests()
    {
        var area = _host.Scenes.Persistent.Root.Screen("Tiles").Part("Tiles", View.Size.X, 600);
        area.TakesTouches = true;
        _tiles = area.Object.Add(new ScrollItemParent(650));
        for (var i = 1; i <= 4; i++)
        {
            var name = $"{i}";
            _tiles.Add(name, 600).Face.Part("Picture", 500, 500).MakeButton(() => _pressed.Add(name));
        }
        _tiles.MoveToParticularStage(2, isAtOnce: true);
    }

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData(-149, 2)]
    [InlineData(-151, 3)]
    [InlineData(-900, 3)]
    [InlineData(149, 2)]
    [InlineData(151, 1)]
    [InlineData(900, 1)]
    public void A_drag_moves_the_row_of_tiles_by_one_at_most_and_clicks_none(float way, int expected)
    {
        var middle = View.Size / 2;
        _host.RunUntil(new SimulatedInput(_host).Drag(0.3f, middle, middle + new Vector2(way, 0)));
        _host.RunFor(1);
        Assert.Equal(expected, _tiles.currentStage);
        Assert.Equal(0, _tiles.Current!.Object.Position.X, 0.01f);
        Assert.Empty(_pressed);
    }

    [Fact]
    public void Tiles_that_are_dragged_beyond_the_end_move_back()
    {
        _tiles.MoveToParticularStage(4, isAtOnce: true);
        var middle = View.Size / 2;
        _host.RunUntil(new SimulatedInput(_host).Drag(0.3f, middle, middle - new Vector2(400, 0)));
        _host.RunFor(1);
        Assert.Equal((4, 0f), (_tiles.currentStage, _tiles.Current!.Object.Position.X));
    }

    [Fact]
    public void A_tap_clicks_the_middle_tile_or_moves_its_neighbour_to_the_middle()
    {
        _host.RunUntil(new SimulatedInput(_host).Tap(View.Size / 2));
        Assert.Equal(["2"], _pressed);
        _host.RunUntil(new SimulatedInput(_host).Tap(View.Size / 2 + new Vector2(650, 0)));
        _host.RunFor(1);
        Assert.Equal(3, _tiles.currentStage);
        Assert.Equal(["2"], _pressed);
    }

    [Theory]
    [InlineData(1, 1, "3")]
    [InlineData(2, 2, "3")]
    [InlineData(4, 2, "2")]
    public void A_removed_tile_leaves_no_gap(int removed, int expectedStage, string expectedName)
    {
        _tiles.MoveToParticularStage(removed == 1 ? 3 : 2, isAtOnce: true);
        _tiles.Remove(_tiles.scrollItems[removed - 1]);
        _host.RunFor(1);
        if (removed == 1) expectedStage = 2;
        Assert.Equal((expectedStage, expectedName), (_tiles.currentStage, _tiles.Current!.Object.Name));
        Assert.Equal(Enumerable.Range(1, 3), _tiles.scrollItems.Select(static item => item.stageNumber));
        Assert.Equal(0, _tiles.Current.Object.Position.X, 0.01f);
    }
}
