using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>An effect that is applied to a picture when it is rasterized.</summary>
public readonly record struct Look
{
    internal enum Kind : byte { Grey, Tones, Silhouette, Outline, Glow }

    internal Kind What { get; private init; }

    internal Color Color { get; private init; }

    internal Color Light { get; private init; }

    /// <summary>How far the effect extends beyond the picture on each side, in points.</summary>
    public float Width { get; private init; }

    /// <summary>Removes the colours.</summary>
    public static Look Grey => new() { What = Kind.Grey };

    /// <summary>
    /// Replaces the colours with shades between two colours: <paramref name="dark"/> for black and <paramref name="light"/> for white.
    /// </summary>
    public static Look Tones(Color dark, Color light) => new() { What = Kind.Tones, Color = dark, Light = light };

    /// <summary>Fills the picture's shape with one colour.</summary>
    public static Look Silhouette(Color color) => new() { What = Kind.Silhouette, Color = color };

    /// <summary>Adds an outline with this width, in points.</summary>
    public static Look Outline(Color color, float width) => new() { What = Kind.Outline, Color = color, Width = width };

    /// <summary>Adds a glow around the picture that fades out over this width, in points.</summary>
    public static Look Glow(Color color, float width) => new() { What = Kind.Glow, Color = color, Width = width };
}

/// <summary>An artwork with a <see cref="Look"/> applied to it.</summary>
sealed class LookArtwork(Artwork original, SKSize size, Look look) : Artwork
{
    /// <summary>Weights red, green and blue by how bright they appear to the eye.</summary>
    static readonly float[] GreyMatrix =
    [
        0.299f, 0.587f, 0.114f, 0, 0,
        0.299f, 0.587f, 0.114f, 0, 0,
        0.299f, 0.587f, 0.114f, 0, 0,
        0, 0, 0, 1, 0,
    ];

    public override void Draw(SKCanvas canvas)
    {
        var scale = canvas.TotalMatrix.ScaleX;
        using var surface = SKSurface.Create(Raster.Info((int)MathF.Ceiling(size.Width * scale), (int)MathF.Ceiling(size.Height * scale)));
        surface.Canvas.Scale(scale);
        original.Draw(surface.Canvas);
        using var image = surface.Snapshot();

        // From here on, the unit is a real pixel.
        var width = look.Width * scale;
        canvas.ResetMatrix();
        canvas.Translate(width, width);
        using var shape = SKColorFilter.CreateBlendMode(look.Color.ToSkia(), SKBlendMode.SrcIn);
        using var paint = new SKPaint { ColorFilter = shape };
        switch (look.What)
        {
            case Look.Kind.Grey:
                using (var grey = SKColorFilter.CreateColorMatrix(GreyMatrix))
                {
                    paint.ColorFilter = grey;
                    canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default, paint);
                }
                return;
            case Look.Kind.Tones:
                using (var tones = SKColorFilter.CreateColorMatrix(TonesMatrix()))
                {
                    paint.ColorFilter = tones;
                    canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default, paint);
                }
                return;
            case Look.Kind.Silhouette:
                canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default, paint);
                return;
            case Look.Kind.Outline:
                // Draw the shape several times, moved around a circle, so that it looks as if a round brush had followed the edge.
                var steps = Math.Clamp((int)(width * MathF.Tau), 12, 64);
                for (var i = 0; i < steps; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / steps);
                    canvas.DrawImage(image, cos * width, sin * width, new SKSamplingOptions(SKFilterMode.Linear), paint);
                }
                break;
            case Look.Kind.Glow:
                using (var wider = SKImageFilter.CreateDilate(width / 4, width / 4))
                using (var blur = SKImageFilter.CreateBlur(width / 4, width / 4, wider))
                {
                    paint.ImageFilter = blur;
                    // Draw the glow twice, because once is too faint.
                    canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default, paint);
                    canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default, paint);
                }
                break;
        }
        canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default);
    }

    /// <summary>Returns a matrix that replaces each colour with a shade between dark and light, according to its brightness.</summary>
    float[] TonesMatrix()
    {
        var (dark, light) = (look.Color, look.Light);
        return [.. Row(dark.R, light.R), .. Row(dark.G, light.G), .. Row(dark.B, light.B), 0, 0, 0, 1, 0];

        static float[] Row(byte dark, byte light)
        {
            var span = (light - dark) / 255f;
            return [0.35f * span, 0.5f * span, 0.15f * span, 0, dark / 255f];
        }
    }
}
