using Rectangle = Microsoft.Xna.Framework.Rectangle;

namespace Rimvale.Engine;

/// <summary>One layer of the frame: what a camera paints, or the interface.</summary>
/// <param name="Page">The painted page that it goes to, or <see cref="Screen"/>.</param>
/// <param name="Bounds">The pixels that it covers, from (0, 0).</param>
/// <param name="ToPixels">Turns points of the world into pixels, which count from the upper left corner.</param>
readonly record struct Pass(int Page, Rectangle Bounds, Matrix3x2 ToPixels)
{
    /// <summary>The page of the window.</summary>
    public const int Screen = -1;

    /// <summary>How many pixels a unit of the world covers.</summary>
    public float PixelsPerUnit => new Vector2(ToPixels.M11, ToPixels.M12).Length();

    public static Pass OnScreen(View view, in Matrix3x2 toPoints) =>
        new(Screen, new(0, 0, view.WindowWidth, view.WindowHeight),
            toPoints * ToPixelsOf(View.Size, view.PixelWidth, view.PixelHeight)
            * Matrix3x2.CreateTranslation(view.PixelLeft, view.PixelTop));

    /// <summary>A camera's part of the frame; null while there is no page for its picture.</summary>
    public static Pass? Of(Camera camera, View view)
    {
        if (camera.IsOnScreen) return OnScreen(view, camera.ToPoints);
        if (camera.Painted is not { Region.IsDrawable: true } painted) return null;
        var (width, height) = painted.Pixels;
        return new Pass(painted.Region.Page, new(0, 0, width, height),
            camera.ToPoints * ToPixelsOf(camera.PictureSize!.Value, width, height));
    }

    /// <summary>Paints everything in one colour.</summary>
    public void Fill(Painter painter, Color color)
    {
        if (Matrix3x2.Invert(ToPixels, out var toWorld))
            painter.Quad(Region.White, Vector2.Zero, new(Bounds.Width, Bounds.Height), toWorld, color);
    }

    /// <summary>The pixels that an area covers, up to its outermost corners if it stands askew.</summary>
    public Rectangle PixelsOf(Area area)
    {
        var toPixels = area.Object.WorldMatrix * ToPixels;
        var corner = Vector2.Transform(area.Min, toPixels);
        var right = new Vector2(toPixels.M11, toPixels.M12) * area.Width;
        var up = new Vector2(toPixels.M21, toPixels.M22) * area.Height;
        var min = corner + Vector2.Min(right, Vector2.Zero) + Vector2.Min(up, Vector2.Zero);
        var max = corner + Vector2.Max(right, Vector2.Zero) + Vector2.Max(up, Vector2.Zero);
        var (left, top) = ((int)MathF.Round(min.X), (int)MathF.Round(min.Y));
        return new Rectangle(left, top, (int)MathF.Round(max.X) - left, (int)MathF.Round(max.Y) - top);
    }

    static Matrix3x2 ToPixelsOf(Vector2 points, int width, int height) =>
        Matrix3x2.CreateScale(width / points.X, -height / points.Y) * Matrix3x2.CreateTranslation(0, height);
}
