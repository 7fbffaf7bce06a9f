/*
 * Lets tests check what would be visible without a graphics card. Paint has the render list fill
 * the painter with batches of vertices, and At then works out a single point by going through
 * these batches in order, blending colours and counting masks as a stencil buffer would. At and
 * Vertices read what was painted last, so Paint or PaintOnce must come first and again after a
 * change to the scene.
 */
using SkiaSharp;

namespace Rimvale.Engine.Tests;

/// <summary>
/// A simulated screen. Like a graphics card, it computes the colours of single points from the painted triangles. Pictures are white,
/// unless <see cref="ShowsParts"/> is set.
/// </summary>
sealed class FakeScreen : ITexturePages
{
    readonly Host _host;
    readonly RenderList _renderList;
    readonly Painter _painter = new();

    public FakeScreen(Host host)
    {
        _host = host;
        _renderList = new RenderList(host);
        host.Art.ShowOn(this, host.View.PixelsPerPoint);
    }

    /// <summary>Whether the colours of a picture show positions in it: red increases to the right, and green upwards.</summary>
    public bool ShowsParts { get; init; }

    public int DrawCalls => _painter.Batches.Length;

    public ReadOnlySpan<Vertex> Vertices => _painter.Vertices.AsSpan(0, _painter.VertexCount);

    /// <summary>
    /// Puts every picture on page 0, so pages never split a draw call. The bitmap is ignored, since
    /// Look computes colours without it.
    /// </summary>
    public Region Add(SKBitmap picture) => new(0, 0, 0, 1, 1);

    public void Remove(Region region) { }

    /// <summary>
    /// The pixels are left at zero, because their colours never reach At.
    /// </summary>
    public Picture Picture(int width, int height) => _host.Art.FromPixels(new PixelBuffer(width, height, new byte[width * height * 4]));

    /// <summary>Draws frames until all pictures have been rasterized.</summary>
    public void Paint()
    {
        do PaintOnce();
        while (_host.Art.IsRasterizing);
    }

    /// <summary>Draws a frame with the pictures that have been rasterized so far.</summary>
    public void PaintOnce()
    {
        _host.Art.BeginFrame();
        _renderList.Paint(_painter);
    }

    /// <summary>Returns the colour at a point of the screen, measured from its middle.</summary>
    public Color At(float x, float y)
    {
        // The y axis points up for the caller but down in pixels, hence the minus.
        var pixel = new Vector2(_host.View.WindowWidth, _host.View.WindowHeight) / 2 + new Vector2(x, -y) * _host.View.PixelsPerPoint;
        // The screen starts out as opaque black.
        var seen = new Vector4(0, 0, 0, 1);
        // Counts the masks open at this point. A quad takes part only if the count equals the
        // depth its brush expects.
        var masks = 0;
        for (var i = 0; i < _painter.Batches.Length; i++)
        {
            var brush = _painter.Batches[i].Brush;
            var pass = _painter.Passes[brush.Pass];
            if (pass.Page != Pass.Screen || !brush.Clip.Contains(pixel.X, pixel.Y)) continue;
            Matrix3x2.Invert(pass.ToPixels, out var toWorld);
            var point = Vector2.Transform(pixel, toWorld);
            // A batch stores only its first vertex, so it ends where the next one starts, or at
            // VertexCount for the last one.
            var end = i + 1 < _painter.Batches.Length ? _painter.Batches[i + 1].FirstVertex : _painter.VertexCount;
            for (var vertex = _painter.Batches[i].FirstVertex; vertex < end; vertex += 4)
            {
                // Four vertices form two triangles. The second is tried only if the first misses,
                // so a point on the shared diagonal isn't blended twice.
                var color = Look(vertex, vertex + 1, vertex + 2, point) ?? Look(vertex, vertex + 2, vertex + 3, point);
                if (color is not { } source || masks != brush.MaskDepth) continue;
                switch (brush.Stencil)
                {
                    // Colours are premultiplied by alpha. A source with colour but alpha 0 leaves
                    // what is behind it intact and so adds light.
                    case Stencil.Paint: seen = source + seen * (1 - source.W); break;
                    case Stencil.Open: masks++; break;
                    case Stencil.Close: masks--; break;
                }
            }
        }
        return new(Byte(seen.X), Byte(seen.Y), Byte(seen.Z));

        static byte Byte(float part) => (byte)MathF.Round(Math.Clamp(part, 0, 1) * 255);
    }

    Vector4? Look(int a, int b, int c, Vector2 point)
    {
        var (first, second, third) = (_painter.Vertices[a], _painter.Vertices[b], _painter.Vertices[c]);
        var whole = Cross(second.Position - first.Position, third.Position - first.Position);
        // A triangle without area covers nothing, and would cause a division by zero below.
        if (whole == 0) return null;
        // These are the weights of the second and third corners. Dividing by the signed area makes
        // the result independent of the triangle's winding.
        var inSecond = Cross(point - first.Position, third.Position - first.Position) / whole;
        var inThird = Cross(second.Position - first.Position, point - first.Position) / whole;
        if (inSecond < 0 || inThird < 0 || inSecond + inThird > 1) return null;

        var color = Mix(Unpack(first.Color), Unpack(second.Color), Unpack(third.Color));
        var u = Mix(new(first.U), new(second.U), new(third.U)).X;
        var v = Mix(new(first.V), new(second.V), new(third.V)).X;
        // Boxes have the U coordinate White instead of a position in a picture, so they keep their
        // plain colour.
        var isWhite = !ShowsParts || (first.U == TexturePages.White && second.U == TexturePages.White);
        return isWhite ? color : color * new Vector4(u, 1 - v, 0, 1);

        Vector4 Mix(Vector4 one, Vector4 two, Vector4 three) => one * (1 - inSecond - inThird) + two * inSecond + three * inThird;

        // Red is in the lowest byte and alpha in the highest.
        static Vector4 Unpack(uint color) => new Vector4(color & 255, color >> 8 & 255, color >> 16 & 255, color >> 24) / 255;

        static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
    }
}
