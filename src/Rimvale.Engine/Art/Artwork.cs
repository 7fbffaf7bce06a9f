using SkiaSharp;
using Svg.Skia;

namespace Rimvale.Engine;

/// <summary>What a picture shows, at whatever size it is asked for. Draws on worker threads, several at a time.</summary>
abstract class Artwork
{
    /// <summary>Draws on a canvas whose unit is the picture's point, y down from its upper left corner.</summary>
    public abstract void Draw(SKCanvas canvas);

    /// <summary>Gives back what was kept for drawing again. It isn't likely to happen soon.</summary>
    public virtual void Forget() { }
}

/// <summary>A drawing in a file.</summary>
sealed class SvgArtwork(Func<Stream> open) : Artwork
{
    volatile Lazy<SKPicture> _picture = Read(open);

    public override void Draw(SKCanvas canvas) => canvas.DrawPicture(_picture.Value);

    public override void Forget() => _picture = Read(open);

    static Lazy<SKPicture> Read(Func<Stream> open) => new(() =>
    {
        // The picture lives on by itself, but the document that made it is large.
        using var svg = new SKSvg();
        using var file = open();
        svg.Load(file);
        using var recorder = new SKPictureRecorder();
        var bounds = svg.Picture?.CullRect ?? throw new InvalidDataException("There is nothing to draw in it.");
        recorder.BeginRecording(bounds).DrawPicture(svg.Picture);
        return recorder.EndRecording();
    });
}

/// <summary>
/// A photo or another picture made of pixels. They are read anew for each size, for a list of players has many photos, and a
/// file is much smaller than what it holds.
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

/// <summary>Stands where a picture should be, and can't be overlooked.</summary>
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

/// <summary>What a camera paints, which is on the graphics card already.</summary>
sealed class PaintedArtwork : Artwork
{
    /// <summary>The page that it is on, and its size there.</summary>
    public Region Region { get; set; } = Region.None;

    public (int Width, int Height) Pixels { get; set; }

    public override void Draw(SKCanvas canvas) => throw new NotSupportedException("What a camera paints has no other looks.");
}
