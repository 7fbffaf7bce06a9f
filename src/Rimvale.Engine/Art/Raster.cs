using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>Draws with Skia into memory.</summary>
static class Raster
{
    public static SKImageInfo Info(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);

    /// <summary>Draws into memory that is free again as soon as the bitmap is disposed. The garbage collector would keep it for long.</summary>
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
