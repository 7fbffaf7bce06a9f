using Rectangle = Microsoft.Xna.Framework.Rectangle;

namespace Rimvale.Engine;

/// <summary>A part of a frame: everything that one camera draws, or the interface.</summary>
/// <param name="Page">The texture page that the pass draws to, or <see cref="Screen"/>.</param>
/// <param name="Bounds">The pixels that the pass covers, from (0, 0).</param>
/// <param name="ToPixels">Transforms world positions to pixels, measured from the upper left corner.</param>
readonly record struct Pass(int Page, Rectangle Bounds, Matrix3x2 ToPixels)
{
    /// <summary>The page number that stands for the window.</summary>
    public const int Screen = -1;

    /// <summary>The pixels per world unit.</summary>
    public float PixelsPerUnit => new Vector2(ToPixels.M11, ToPixels.M12).Length();

    public static Pass OnScreen(View view, in Matrix3x2 toPoints) =>
        new(Screen, new(0, 0, view.WindowWidth, view.WindowHeight),
            toPoints * ToPixelsOf(View.Size, view.PixelWidth, view.PixelHeight)
            * Matrix3x2.CreateTranslation(view.PixelLeft, view.PixelTop));

    /// <summary>Returns the pass of a camera, or null while the camera's image has no texture page.</summary>
    public static Pass? Of(Camera camera, View view)
    {
        if (camera.IsOnScreen) return OnScreen(view, camera.ToPoints);
        if (camera.Painted is not { Region.IsDrawable: true } painted) return null;
        var (width, height) = painted.Pixels;
        return new Pass(painted.Region.Page, new(0, 0, width, height),
            camera.ToPoints * ToPixelsOf(camera.PictureSize!.Value, width, height));
    }

    /// <summary>Fills the whole pass with one colour.</summary>
    public void Fill(Painter painter, Color color)
    {
        if (Matrix3x2.Invert(ToPixels, out var toWorld))
            painter.Quad(Region.White, Vector2.Zero, new(Bounds.Width, Bounds.Height), toWorld, color);
    }

    /// <summary>Returns the pixels that an area covers. If the area is rotated, this is the rectangle around it.</summary>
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
