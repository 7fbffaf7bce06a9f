using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>The look of a glyph's image. Lengths are in quarters of a real pixel, so that similar sizes share an image.</summary>
/// <param name="Phase">How far the glyph is to the right of a whole pixel.</param>
/// <param name="Outline">The width of the outline, or 0 for the letter itself.</param>
readonly record struct GlyphLook(int Face, ushort Glyph, short Slant, int Size, int Phase, int Outline, int Drop);

/// <summary>
/// The image of a glyph on the texture pages. <see cref="Min"/> and <see cref="Max"/> are its corners relative to the glyph's origin, in
/// real pixels with y up.
/// </summary>
sealed class GlyphImage : IOnPage
{
    public Region Region { get; set; } = Region.None;

    public Vector2 Min { get; set; }

    public Vector2 Max { get; set; }

    public int Pixels { get; set; }

    /// <summary>Whether the image is still being drawn.</summary>
    public bool IsComing { get; set; }

    /// <summary>The last <see cref="GlyphImages.Round"/> in which a text requested the image.</summary>
    public int Round { get; set; }
}

/// <summary>
/// The images of glyphs. They are drawn at the exact size on the screen and kept on the texture pages. When they take too much space, a new
/// round begins: every visible text requests its glyphs again, and those that no text requested are removed. Only the glyphs of a few words
/// are drawn immediately. Worker threads draw the rest, which appears a moment later, because a screen full of new texts would delay its
/// first frame.
/// </summary>
sealed class GlyphImages(ITexturePages pages, TaskFactory workers)
{
    /// <summary>The maximum number of new glyphs in a frame that are drawn immediately, so that they are visible in that frame.</summary>
    const int MaxPerFrame = 60;

    /// <summary>The lengths in <see cref="GlyphLook"/> are real pixels multiplied by this.</summary>
    public const int Steps = 4;

    const int MaxPixels = 2_000_000;

    readonly Dictionary<GlyphLook, GlyphImage> _images = [];
    readonly ConcurrentQueue<(GlyphLook Look, GlyphImage Image, Drawn Drawn)> _finished = [];
    int _drawn;
    int _pixels;
    int _pixelsAfterSweep;
    bool _isSweepDue;

    /// <summary>Incremented when images may have moved or may soon be removed. Texts must then request their images again.</summary>
    public int Round { get; private set; }

    /// <summary>How many glyphs were left to the worker threads and haven't been added by <see cref="BeginFrame"/> yet.</summary>
    public int Awaited { get; private set; }

    /// <summary>
    /// Adds the glyphs that the worker threads have drawn, and removes those that aren't needed any more. Call this once a frame, before
    /// drawing.
    /// </summary>
    /// <param name="uploadTime">The maximum time for adding new glyphs to the texture pages.</param>
    public void BeginFrame(TimeSpan uploadTime)
    {
        _drawn = 0;
        var start = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(start) < uploadTime && _finished.TryDequeue(out var finished))
        {
            Awaited--;
            // The image may have been removed while it was being drawn.
            if (_images.GetValueOrDefault(finished.Look) == finished.Image) Place(finished.Image, finished.Drawn);
            else finished.Drawn.Pixels?.Dispose();
        }

        if (_isSweepDue)
        {
            // All visible texts have been drawn since BeginRound and have requested their images again. Remove the others.
            foreach (var (look, image) in _images)
            {
                if (image.Round == Round) continue;
                pages.Remove(image.Region);
                _images.Remove(look);
                _pixels -= image.Pixels;
            }
            _pixelsAfterSweep = _pixels;
            _isSweepDue = false;
        }
        else if (_pixels > Math.Max(MaxPixels, _pixelsAfterSweep * 3 / 2))
        {
            BeginRound();
        }
    }

    /// <summary>All glyph images, including those that are still being drawn.</summary>
    public IEnumerable<IOnPage> All => _images.Values;

    /// <summary>Makes all texts request their glyphs again, because these may have moved on the texture pages.</summary>
    public void Invalidate() => Round++;

    /// <summary>Makes all texts request their glyphs again, so that unused ones can be removed in the next frame.</summary>
    public void BeginRound()
    {
        Round++;
        _isSweepDue = true;
    }

    public GlyphImage Get(in GlyphLook look, Face face)
    {
        if (!_images.TryGetValue(look, out var image))
        {
            _images.Add(look, image = new());
            if (_drawn++ < MaxPerFrame) Place(image, Draw(look, face));
            else DrawInBackground(image, look, face);
        }
        image.Round = Round;
        return image;
    }

    void DrawInBackground(GlyphImage image, GlyphLook look, Face face)
    {
        image.IsComing = true;
        Awaited++;
        workers.StartNew(() => _finished.Enqueue((look, image, Draw(look, face))));
    }

    void Place(GlyphImage image, Drawn drawn)
    {
        image.IsComing = false;
        if (drawn.Pixels is not { } pixels) return;
        (image.Region, image.Min, image.Max, image.Pixels) = (pages.Add(pixels), drawn.Min, drawn.Max, pixels.Width * pixels.Height);
        _pixels += image.Pixels;
        pixels.Dispose();
    }

    static Drawn Draw(in GlyphLook look, Face face)
    {
        var outline = look.Outline / (float)Steps;
        var drop = look.Drop / (float)Steps;
        using var font = new SKFont(face.Typeface, look.Size / (float)Steps)
        {
            Subpixel = true,
            Hinting = SKFontHinting.None,
            Embolden = face.IsTooThin,
            SkewX = face.IsColored ? 0 : -MathF.Tan(float.DegreesToRadians(look.Slant)),
        };
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Color = SKColors.White,
            Style = outline > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill,
            StrokeWidth = outline * 2,
            StrokeJoin = SKStrokeJoin.Round,
        };

        // Glyphs with their own colours, such as emoji, are images in the font and have no path.
        using var path = look.Glyph == Face.Missing ? MissingSign.Draw(font.Size) : face.IsColored ? null : font.GetGlyphPath(look.Glyph);
        var bounds = path?.Bounds ?? BoundsOf(look.Glyph, font);
        if (bounds.IsEmpty) return default;

        // Leave an empty pixel on each side, so that edges stay smooth when the text is rotated.
        var left = (int)MathF.Floor(bounds.Left - outline) - 1;
        var top = (int)MathF.Floor(bounds.Top - outline) - 1;
        var right = (int)MathF.Ceiling(bounds.Right + outline + 0.75f) + 1;
        var bottom = (int)MathF.Ceiling(bounds.Bottom + outline + drop) + 1;
        var phase = look.Phase / (float)Steps;
        var glyph = look.Glyph;
        var pixels = Raster.Draw(right - left, bottom - top, canvas =>
        {
            canvas.Translate(phase - left, -top);
            if (path is null)
            {
                using var text = SKTextBlob.Create(MemoryMarshal.AsBytes([glyph]), SKTextEncoding.GlyphId, font, default);
                canvas.DrawText(text, 0, 0, paint);
                return;
            }
            canvas.DrawPath(path, paint);
            // The shadow repeats the outline further and further down, in steps that leave no gaps.
            for (var down = drop; down > 0; down -= Math.Max(outline, 1))
            {
                using var restore = new SKAutoCanvasRestore(canvas);
                canvas.Translate(0, down);
                canvas.DrawPath(path, paint);
            }
        });
        return new(pixels, new(left, -bottom), new(right, -top));
    }

    static SKRect BoundsOf(ushort glyph, SKFont font)
    {
        Span<SKRect> bounds = [default];
        font.GetGlyphWidths([glyph], default, bounds);
        return bounds[0];
    }

    /// <summary>A drawn glyph that isn't on the texture pages yet. A space has no pixels.</summary>
    readonly record struct Drawn(SKBitmap? Pixels, Vector2 Min, Vector2 Max);
}
