namespace Rimvale.Engine;

/// <summary>The part of the window that the game is seen in: the largest one that is 16:9, in the middle.</summary>
public sealed class View
{
    /// <summary>The view's size in points, the same in every window.</summary>
    public static readonly Vector2 Size = new(1920, 1080);

    internal View() => Fit((int)Size.X, (int)Size.Y);

    /// <summary>The left edge in the window's pixels.</summary>
    public int PixelLeft { get; private set; }

    /// <summary>The upper edge in the window's pixels, counted from above.</summary>
    public int PixelTop { get; private set; }

    public int PixelWidth { get; private set; }

    public int PixelHeight { get; private set; }

    /// <summary>How many real pixels a point covers.</summary>
    public float PixelsPerPoint => PixelHeight / Size.Y;

    internal void Fit(int windowWidth, int windowHeight)
    {
        PixelWidth = Math.Max(1, Math.Min(windowWidth, (int)MathF.Round(windowHeight * Size.X / Size.Y)));
        PixelHeight = Math.Max(1, Math.Min(windowHeight, (int)MathF.Round(windowWidth * Size.Y / Size.X)));
        PixelLeft = (windowWidth - PixelWidth) / 2;
        PixelTop = (windowHeight - PixelHeight) / 2;
    }

    /// <summary>The point of the view under a pixel of the window, which counts from above.</summary>
    internal Vector2 ToPoint(Vector2 pixel) =>
        new((pixel.X - PixelLeft) * Size.X / PixelWidth, Size.Y - (pixel.Y - PixelTop) * Size.Y / PixelHeight);
}
