using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>Methods that draw into memory with Skia.</summary>
static class Raster
{
    public static SKImageInfo Info(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);

    /// <summary>
    /// Draws into a new bitmap, whose memory is freed as soon as it is disposed. The garbage collector would keep managed memory for much
    /// longer.
    /// </summary>
    public static SKBitmap Draw(int width, int height, Action<SKCanvas> draw)
    {
        var bitmap = new SKBitmap(Info(width, height));
        bitmap.Erase(SKColors.Transparent);
        using var canvas = new SKCanvas(bitmap);
        draw(canvas);
        return bitmap;
    }

    public static SKColor ToSkia(this Color color) => new(color.R, color.G, color.B, color.A);
}
