namespace Rimvale.Engine;

/// <summary>
/// The part of the window in which the game is played: the largest 16:9 rectangle, in the middle. A window of another shape shows more of
/// the world and of the interface's full-screen layers at the sides, or above and below.
/// </summary>
public sealed class View
{
    /// <summary>The view's size in points, the same in every window.</summary>
    public static readonly Vector2 Size = new(1920, 1080);

    /// <summary>A size in points that covers the whole window, unless its shape is extreme.</summary>
    public static readonly Vector2 Cover = new(8000);

    internal View() => Fit((int)Size.X, (int)Size.Y);

    /// <summary>The left edge in the window's pixels.</summary>
    public int PixelLeft { get; private set; }

    /// <summary>The upper edge in the window's pixels, counted from above.</summary>
    public int PixelTop { get; private set; }

    public int PixelWidth { get; private set; }

    public int PixelHeight { get; private set; }

    /// <summary>The size of all that the window shows, in points.</summary>
    public Vector2 Window => new Vector2(WindowWidth, WindowHeight) / PixelsPerPoint;

    /// <summary>
    /// The space in points that the window shows beyond each edge of the view: X at the left and right, Y above and below. At least one of
    /// them is 0.
    /// </summary>
    public Vector2 Margin => Vector2.Max(Vector2.Zero, (Window - Size) / 2);

    /// <summary>How many real pixels a point covers.</summary>
    public float PixelsPerPoint => PixelHeight / Size.Y;

    internal int WindowWidth { get; private set; }

    internal int WindowHeight { get; private set; }

    /// <summary>Fits the view into a window of this size in pixels. Returns whether the size has changed.</summary>
    internal bool Fit(int windowWidth, int windowHeight)
    {
        (windowWidth, windowHeight) = (Math.Max(1, windowWidth), Math.Max(1, windowHeight));
        if ((windowWidth, windowHeight) == (WindowWidth, WindowHeight)) return false;
        (WindowWidth, WindowHeight) = (windowWidth, windowHeight);
        PixelWidth = Math.Max(1, Math.Min(windowWidth, (int)MathF.Round(windowHeight * Size.X / Size.Y)));
        PixelHeight = Math.Max(1, Math.Min(windowHeight, (int)MathF.Round(windowWidth * Size.Y / Size.X)));
        PixelLeft = (windowWidth - PixelWidth) / 2;
        PixelTop = (windowHeight - PixelHeight) / 2;
        return true;
    }

    /// <summary>Returns the point of the view at a pixel of the window. Pixels are counted from the top, points from the bottom.</summary>
    internal Vector2 ToPoint(Vector2 pixel) =>
        new((pixel.X - PixelLeft) * Size.X / PixelWidth, Size.Y - (pixel.Y - PixelTop) * Size.Y / PixelHeight);

    /// <summary>Returns the pixel of the window at a point of the view. The opposite of <see cref="ToPoint"/>.</summary>
    internal Vector2 ToPixel(Vector2 point) =>
        new(PixelLeft + point.X * PixelWidth / Size.X, PixelTop + (Size.Y - point.Y) * PixelHeight / Size.Y);
}
