namespace Rimvale.Shared;

/// <summary>Light that turns behind what a tile shows.</summary>
public static class Rays
{
    /// <summary>Adds them inside the edges of a tile.</summary>
    /// <param name="y">How far above the tile's middle they begin.</param>
    /// <param name="bottom">The height of the tile's lower edge.</param>
    /// <param name="x">How far to the right of the tile's middle they begin.</param>
    /// <returns>What the tile's edges cut off, for more that is to stay inside.</returns>
    public static Area Build(IUIParent tile, float y, float scale, float strength, float bottom = 16, float x = 0)
    {
        var window = tile.Part("Light").Filling(8, 10, 8, bottom);
        window.ClipsContent = true;
        var rays = window.Picture("home/rays");
        (rays.Object.Position, rays.Object.Scale, rays.Alpha) = (new(x, y - (bottom - 10) / 2), new(scale), strength);
        rays.Object.TweenRotation(-360, 40).Loop().InRealTime();
        return window;
    }
}
