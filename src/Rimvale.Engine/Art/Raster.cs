using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>Draws with Skia into memory.</summary>
static class Raster
{
    public static SKImageInfo Info(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);

    public static unsafe PixelBuffer Draw(int width, int height, Action<SKCanvas> draw)
    {
        var pixels = new byte[width * height * 4];
        fixed (byte* address = pixels)
        {
            using var surface = SKSurface.Create(Info(width, height), (nint)address, width * 4);
            draw(surface.Canvas);
        }
        return new PixelBuffer(width, height, pixels);
    }

    public static SKColor ToSkia(this Color color) => new(color.R, color.G, color.B, color.A);
}
