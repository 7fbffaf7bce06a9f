namespace Rimvale.Shared;

/// <summary>The turning rays of light behind the contents of a tile.</summary>
public static class Rays
{
    /// <summary>Adds rays to a tile. They are cut off at its edges.</summary>
    /// <param name="y">How far the centre of the rays is above the middle of the tile, in points.</param>
    /// <param name="bottom">The height of the tile's lower edge, which the rays don't cover, in points.</param>
    /// <param name="x">How far the centre of the rays is to the right of the middle of the tile, in points.</param>
    /// <returns>The area that cuts the rays off. Other things that must stay inside the tile can be added to it.</returns>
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
