using Microsoft.Xna.Framework.Graphics;

namespace Rimvale.Bench;

static class InterfaceBench
{
    /// <summary>Shows a hundred buttons of three elements each, which is more than any menu of the game has.</summary>
    public static IFrames Screen(GraphicsDevice device) => new HostFrames(device, static scene =>
    {
        var screen = scene.Root.Screen("Menu");
        var grid = screen.Part("Buttons", 1900, 1000);
        grid.Object.Add(new Grid { Columns = 10, Cell = new(220, 110), FitsContent = false });
        for (var i = 0; i < 100; i++) grid.SecondaryButton(Plain($"No {i}"), static () => { });
    });

    /// <summary>Scrolls a list of 10,000 rows, by less than a row per frame at first and by about 30 at the end.</summary>
    public static IFrames List(GraphicsDevice device) => new HostFrames(device, static scene =>
    {
        var scroll = scene.Root.Screen("Board").Scroll(800, 900);
        scroll.List(76, 5, AddPlayer).Count = 10_000;
        scroll.Object.Add(new Scroller { View = scroll });
    });

    static Action<int> AddPlayer(Area row)
    {
        row.Picture("kit/list-row").Filling();
        row.Picture("icons/trophy", 52, 52).AtLeft(20);
        var name = row.Text("").Filling(90, 0, 20, 0);
        return entry => name.SetText($"Player {entry:N0}");
    }

    sealed class Scroller : Component
    {
        float _part = 1;

        public required ScrollView View { get; init; }

        protected override void OnFrame()
        {
            _part = _part <= 0 ? 1 : _part - (1.02f - _part) * 0.003f;
            View.NormalizedPosition = new(0, _part);
        }
    }
}
