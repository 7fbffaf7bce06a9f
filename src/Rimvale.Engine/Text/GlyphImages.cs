using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>What the image of a glyph looks like. Lengths are in quarters of a real pixel, so that close sizes share images.</summary>
/// <param name="Phase">How far right of a whole pixel the glyph stands.</param>
/// <param name="Outline">How far the outline stands out; 0 for the letter itself.</param>
readonly record struct GlyphLook(int Face, ushort Glyph, short Slant, int Size, int Phase, int Outline, int Drop);

/// <summary>A glyph on the texture pages, and where it lies around its origin, in real pixels with y up.</summary>
sealed class GlyphImage : IOnPage
{
    public Region Region { get; set; } = Region.None;

    public Vector2 Min { get; set; }

    public Vector2 Max { get; set; }

    public int Pixels { get; set; }

    /// <summary>Whether it is still being drawn.</summary>
    public bool IsComing { get; set; }

    /// <summary>The last round in which a text asked for it.</summary>
    public int Round { get; set; }
}

/// <summary>
/// Draws glyphs at the exact size in which they are seen and keeps them on the texture pages. When they take too much room, a
/// new round begins: every text that is still seen asks for its glyphs again, and what nobody asked for goes.
/// A screen full of new texts would hold up its first frame, so what is more than a few words comes from worker threads a moment later.
/// </summary>
sealed class GlyphImages(ITexturePages pages, TaskFactory workers)
{
    /// <summary>So many new glyphs are drawn at once, and seen in the same frame.</summary>
    const int MostAFrame = 60;

    /// <summary>Parts of a pixel in <see cref="GlyphLook"/>.</summary>
    public const int Steps = 4;

    const int MostPixels = 2_000_000;

    readonly Dictionary<GlyphLook, GlyphImage> _images = [];
    readonly ConcurrentQueue<(GlyphLook Look, GlyphImage Image, Drawn Drawn)> _finished = [];
    int _drawn;
    int _pixels;
    int _pixelsAfterSweep;
    bool _isSweepDue;

    /// <summary>What a text got in an earlier round may be gone by now.</summary>
    public int Round { get; private set; }

    /// <summary>How many glyphs are still on their way.</summary>
    public int Awaited { get; private set; }

    /// <summary>To be called once a frame, before anything is painted.</summary>
    /// <param name="uploadTime">How long it may take new glyphs to the texture pages.</param>
    public void BeginFrame(TimeSpan uploadTime)
    {
        _drawn = 0;
        var start = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(start) < uploadTime && _finished.TryDequeue(out var finished))
        {
            Awaited--;
            // Nobody may have wanted it any more.
            if (_images.GetValueOrDefault(finished.Look) == finished.Image) Place(finished.Image, finished.Drawn);
            else finished.Drawn.Pixels?.Dispose();
        }

        if (_isSweepDue)
        {
            // The whole last frame was painted in this round, so what is still in use has been asked for.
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
        else if (_pixels > Math.Max(MostPixels, _pixelsAfterSweep * 3 / 2))
        {
            BeginRound();
        }
    }

    /// <summary>All that is on the pages.</summary>
    public IEnumerable<IOnPage> All => _images.Values;

    /// <summary>Glyphs may lie elsewhere now, so that texts ask for them again.</summary>
    public void Moved() => Round++;

    /// <summary>Has what nobody sees any more leave soon.</summary>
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
            if (_drawn++ < MostAFrame) Place(image, Draw(look, face));
            else Order(image, look, face);
        }
        image.Round = Round;
        return image;
    }

    void Order(GlyphImage image, GlyphLook look, Face face)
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

        // Colours come with the font's own pictures, which have no path.
        using var path = look.Glyph == Face.Missing ? MissingSign.Draw(font.Size) : face.IsColored ? null : font.GetGlyphPath(look.Glyph);
        var bounds = path?.Bounds ?? BoundsOf(look.Glyph, font);
        if (bounds.IsEmpty) return default;

        // With an empty pixel all around, so that edges stay smooth when the text is turned.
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
            // The shadow is the outline again, further and further down, so that no gap shows in between.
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

    /// <summary>A glyph that isn't on the pages yet. A blank has no pixels.</summary>
    readonly record struct Drawn(SKBitmap? Pixels, Vector2 Min, Vector2 Max);
}
