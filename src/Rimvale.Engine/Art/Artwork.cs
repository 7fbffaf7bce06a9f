using SkiaSharp;
using Svg.Skia;

namespace Rimvale.Engine;

/// <summary>The content of a picture, which can be drawn in any size. Several worker threads can draw it at the same time.</summary>
abstract class Artwork
{
    /// <summary>Draws the content. The canvas's unit is a point of the picture, and y points down from its upper left corner.</summary>
    public abstract void Draw(SKCanvas canvas);

    /// <summary>Releases cached data. Called when the picture probably won't be drawn again soon.</summary>
    public virtual void Forget() { }
}

/// <summary>An SVG drawing.</summary>
sealed class SvgArtwork(Func<Stream> open) : Artwork
{
    volatile Lazy<SKPicture> _picture = Read(open);

    public override void Draw(SKCanvas canvas) => canvas.DrawPicture(_picture.Value);

    public override void Forget() => _picture = Read(open);

    static Lazy<SKPicture> Read(Func<Stream> open) => new(() =>
    {
        // Keep only a recording of the picture: the SVG document needs much more memory.
        using var svg = new SKSvg();
        using var file = open();
        svg.Load(file);
        using var recorder = new SKPictureRecorder();
        var bounds = svg.Picture?.CullRect ?? throw new InvalidDataException("It contains nothing to draw.");
        recorder.BeginRecording(bounds).DrawPicture(svg.Picture);
        return recorder.EndRecording();
    });
}

/// <summary>
/// A photo, or a picture made of generated pixels. A photo's file is decoded again for each size, because keeping the decoded pixels would
/// take much more memory.
/// </summary>
sealed class PixelArtwork(Vector2 size, Func<SKImage?> read) : Artwork
{
    public override void Draw(SKCanvas canvas)
    {
        using var image = read() ?? throw new InvalidDataException("Its pixels can't be read.");
        var smoothly = new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear);
        canvas.DrawImage(image, SKRect.Create(size.X, size.Y), smoothly);
    }
}

/// <summary>A conspicuous placeholder for a missing picture.</summary>
sealed class MissingArtwork : Artwork
{
    public static readonly Vector2 Size = new(96, 96);

    public override void Draw(SKCanvas canvas)
    {
        canvas.Clear(new SKColor(0xFF, 0x00, 0xC8));
        using var cross = new SKPaint { Color = SKColors.White, StrokeWidth = 10, IsAntialias = true };
        canvas.DrawLine(0, 0, Size.X, Size.Y, cross);
        canvas.DrawLine(Size.X, 0, 0, Size.Y, cross);
    }
}

/// <summary>The image that a camera renders. It is already on the graphics card.</summary>
sealed class PaintedArtwork : Artwork
{
    /// <summary>The texture page of the image, and the part of the page that it covers.</summary>
    public Region Region { get; set; } = Region.None;

    public (int Width, int Height) Pixels { get; set; }

    public override void Draw(SKCanvas canvas) => throw new NotSupportedException("A Look can't be applied to a camera's image.");
}
