using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>A corner of a painted shape.</summary>
/// <param name="Position">The position, relative to the visual's object.</param>
/// <param name="Part">The point of the picture at this corner, from (0, 0) at its lower left to (1, 1) at its upper right.</param>
/// <param name="Color">The colour at this corner. Between the corners, their colours are blended.</param>
public readonly record struct Corner(Vector2 Position, Vector2 Part, Color Color);

/// <summary>The shapes of a frame in drawing order, grouped into as few draw calls as possible.</summary>
public sealed class Painter
{
    /// <summary>The current page before a batch begins. No region is on it, so the next shape starts a new batch.</summary>
    const int NoPage = int.MinValue;

    List<Pass> _passes = [];
    List<Pass> _lastPasses = [];
    readonly List<Batch> _batches = [];
    Vertex[] _vertices = new Vertex[4096];
    int _count;
    int _page = NoPage;
    Brush _brush;
    Color _tint = Color.White;
    bool _isTinted;
    (float From, float To) _softEdge;
    bool _isSoft;

    /// <summary>The real pixels per world unit in the current pass.</summary>
    public float PixelsPerUnit { get; internal set; } = 1;

    /// <summary>The size of a picture's point in the units of the current pass. The world and the interface have different units.</summary>
    public float UnitsPerPoint { get; internal set; } = 1;

    internal ReadOnlySpan<Pass> Passes => CollectionsMarshal.AsSpan(_passes);

    internal ReadOnlySpan<Batch> Batches => CollectionsMarshal.AsSpan(_batches);

    internal Vertex[] Vertices => _vertices;

    internal int VertexCount => _count;

    /// <summary>The settings for the following shapes. Changing them starts a new draw call.</summary>
    internal Brush Brush
    {
        get => _brush;
        set
        {
            if (value == _brush) return;
            _brush = value;
            _page = NoPage;
        }
    }

    /// <summary>The colour that the following shapes are multiplied with.</summary>
    internal Color Tint
    {
        get => _tint;
        set
        {
            _tint = value;
            _isTinted = value != Color.White;
        }
    }

    /// <summary>The heights between which the following shapes fade out towards the top. If both are the same, nothing fades.</summary>
    internal (float From, float To) SoftEdge
    {
        set
        {
            _softEdge = value;
            _isSoft = value.From < value.To;
        }
    }

    /// <summary>Whether the following shapes add their light to what is below, instead of covering it.</summary>
    internal bool IsAdditive { get; set; }

    /// <summary>Whether pictures and glyphs are only prepared for later, and nothing is shown.</summary>
    internal bool IsRehearsal { get; init; }

    /// <summary>Whether the camera hasn't moved since the last frame.</summary>
    internal bool IsSteady { get; private set; }

    /// <summary>Whether neither the camera nor the visual that is being drawn has moved since the last frame.</summary>
    internal bool IsResting { get; set; }

    /// <summary>Draws a region of a texture page into a rectangle, which <paramref name="place"/> transforms to the world.</summary>
    public void Quad(Region region, Vector2 min, Vector2 max, in Matrix3x2 place, Color color)
    {
        if (region.Page != _page && !UsePage(region.Page)) return;
        var ink = Mix(color);
        // Rectangles that share a corner, like the parts of a stretched picture, must get exactly the same position for it. If the positions
        // differed by a rounding error, single pixels between the rectangles would stay empty.
        var (x, y) = (new Vector2(place.M11, place.M12), new Vector2(place.M21, place.M22));
        var (left, right) = (x * min.X, x * max.X);
        var (bottom, top) = (y * min.Y + place.Translation, y * max.Y + place.Translation);
        ref var vertex = ref AddQuad();
        vertex = new(left + bottom, ink, region.Left, region.Bottom);
        Unsafe.Add(ref vertex, 1) = new(left + top, ink, region.Left, region.Top);
        Unsafe.Add(ref vertex, 2) = new(right + top, ink, region.Right, region.Top);
        Unsafe.Add(ref vertex, 3) = new(right + bottom, ink, region.Right, region.Bottom);
        if (_isSoft) Soften();
    }

    /// <summary>Draws a region of a texture page between four corners, given in order around the shape.</summary>
    public void Quad(Region region, in Corner a, in Corner b, in Corner c, in Corner d, in Matrix3x2 place)
    {
        if (region.Page != _page && !UsePage(region.Page)) return;
        ref var vertex = ref AddQuad();
        vertex = Place(region, a, place);
        Unsafe.Add(ref vertex, 1) = Place(region, b, place);
        Unsafe.Add(ref vertex, 2) = Place(region, c, place);
        Unsafe.Add(ref vertex, 3) = Place(region, d, place);
        if (_isSoft) Soften();
    }

    /// <summary>Draws a region of a texture page between three corners.</summary>
    public void Triangle(Region region, in Corner a, in Corner b, in Corner c, in Matrix3x2 place) => Quad(region, a, b, c, c, place);

    /// <summary>
    /// Moves an unrotated transform by less than a pixel, so that the given point is on a whole pixel and small shapes are sharp. Moving
    /// objects aren't changed, or they would jump from pixel to pixel.
    /// </summary>
    internal Matrix3x2 Snap(Matrix3x2 place, Vector2 point = default)
    {
        if (!CanSnap(place)) return place;
        var toPixels = _passes[^1].ToPixels;
        var pixel = Vector2.Transform(Vector2.Transform(point, place), toPixels);
        place.Translation += (Nearest(pixel) - pixel) / new Vector2(toPixels.M11, toPixels.M22);
        return place;
    }

    /// <summary>
    /// Changes the size of an unrotated shape by less than a pixel, so that it covers whole pixels. Moving objects aren't changed.
    /// </summary>
    internal Vector2 SnapSize(Vector2 size, in Matrix3x2 place)
    {
        if (!CanSnap(place)) return size;
        var pixels = PixelsPerUnit * new Vector2(Math.Abs(place.M11), Math.Abs(place.M22));
        return Vector2.Max(Nearest(size * pixels), Vector2.One) / pixels;
    }

    /// <summary>
    /// Rounds to whole pixels. Halves always go up, despite small rounding errors, so that rows of shapes keep equal distances.
    /// </summary>
    static Vector2 Nearest(Vector2 pixels) => new(MathF.Floor(pixels.X + 0.51f), MathF.Floor(pixels.Y + 0.51f));

    bool CanSnap(in Matrix3x2 place)
    {
        var toPixels = _passes[^1].ToPixels;
        // An object that is scaled to 0 covers no pixels, and SnapSize would divide by 0.
        return IsResting && place is { M11: not 0, M22: not 0, M12: 0, M21: 0 } && toPixels is { M12: 0, M21: 0 };
    }

    /// <summary>Begins a new frame.</summary>
    internal void Begin()
    {
        (_passes, _lastPasses) = (_lastPasses, _passes);
        _passes.Clear();
        _batches.Clear();
        _count = 0;
        _page = NoPage;
    }

    /// <summary>Begins a new pass for the following shapes.</summary>
    internal void Begin(in Pass pass)
    {
        _passes.Add(pass);
        IsSteady = _lastPasses.Count >= _passes.Count && _lastPasses[_passes.Count - 1] == pass;
        PixelsPerUnit = pass.PixelsPerUnit;
        Brush = new Brush(_passes.Count - 1, pass.Bounds, MaskDepth: 0, Stencil.Paint);
        Tint = Color.White;
        SoftEdge = default;
        IsAdditive = false;
    }

    Vertex Place(Region region, in Corner corner, in Matrix3x2 place) => new(
        Vector2.Transform(corner.Position, place),
        Mix(corner.Color),
        region.Left + (region.Right - region.Left) * corner.Part.X,
        region.Bottom + (region.Top - region.Bottom) * corner.Part.Y);

    /// <summary>Returns the colour in the graphics card's format: tinted, premultiplied, and with alpha 0 if it only adds light.</summary>
    uint Mix(Color color)
    {
        if (_isTinted) color *= _tint;
        uint alpha = color.A;
        if (alpha == 255 && !IsAdditive) return color.R | (uint)color.G << 8 | (uint)color.B << 16 | 0xFF000000;
        return color.R * alpha / 255 | color.G * alpha / 255 << 8 | color.B * alpha / 255 << 16 | (IsAdditive ? 0 : alpha << 24);
    }

    /// <summary>
    /// Fades the last quad where it reaches into the soft edge. An unrotated quad is split there, so that the part below doesn't fade.
    /// </summary>
    void Soften()
    {
        var first = _count - 4;
        var (a, b, c, d) = (_vertices[first], _vertices[first + 1], _vertices[first + 2], _vertices[first + 3]);
        var (low, high) = (a.Position.Y, b.Position.Y);
        if (Math.Max(Math.Max(low, high), Math.Max(c.Position.Y, d.Position.Y)) <= _softEdge.From) return;
        const float Askew = 0.01f;
        if (Math.Abs(low - d.Position.Y) > Askew || Math.Abs(high - c.Position.Y) > Askew || low == high)
        {
            for (var i = first; i < _count; i++) _vertices[i] = Between(_vertices[i], _vertices[i], 0);
            return;
        }
        // The quad may be upside down.
        if (low > high) (a, b, c, d, low, high) = (b, a, d, c, high, low);
        _count = first;
        var from = Math.Clamp((_softEdge.From - low) / (high - low), 0, 1);
        var to = Math.Clamp((_softEdge.To - low) / (high - low), 0, 1);
        if (from > 0) AddPart(0, from);
        if (to > from) AddPart(from, to);

        void AddPart(float start, float end)
        {
            ref var vertex = ref AddQuad();
            vertex = Between(a, b, start);
            Unsafe.Add(ref vertex, 1) = Between(a, b, end);
            Unsafe.Add(ref vertex, 2) = Between(d, c, end);
            Unsafe.Add(ref vertex, 3) = Between(d, c, start);
        }
    }

    /// <summary>Returns a vertex between two others, faded according to its height in the soft edge.</summary>
    Vertex Between(in Vertex from, in Vertex to, float part)
    {
        var place = Vector2.Lerp(from.Position, to.Position, part);
        var seen = Math.Clamp((_softEdge.To - place.Y) / (_softEdge.To - _softEdge.From), 0, 1);
        return new(place, Blend(0, Blend(from.Color, to.Color, part), seen), float.Lerp(from.U, to.U, part),
            float.Lerp(from.V, to.V, part));
    }

    static uint Blend(uint from, uint to, float part)
    {
        var color = 0u;
        for (var shift = 0; shift < 32; shift += 8)
            color |= (uint)(float.Lerp(from >> shift & 255, to >> shift & 255, part) + 0.5f) << shift;
        return color;
    }

    ref Vertex AddQuad()
    {
        if (_count + 4 > _vertices.Length) Array.Resize(ref _vertices, _vertices.Length * 2);
        ref var vertex = ref _vertices[_count];
        _count += 4;
        return ref vertex;
    }

    /// <summary>Makes sure that the current batch uses this page. Returns false if there is nothing to draw.</summary>
    bool UsePage(int page)
    {
        // A camera's image can't contain itself.
        if (page < 0 || page == _passes[^1].Page) return false;
        if (_page != NoPage)
        {
            if (page == TexturePages.Any && _page < TexturePages.FirstOwn) return true;
            if (_page == TexturePages.Any && page < TexturePages.FirstOwn)
            {
                // The batch only has shapes without a picture so far. Every shared page can draw those, so change the batch to this page.
                _page = page;
                CollectionsMarshal.AsSpan(_batches)[^1].Page = page;
                return true;
            }
        }
        _page = page;
        _batches.Add(new Batch { Brush = _brush, Page = page, FirstVertex = _count });
        return true;
    }
}

/// <summary>A vertex in the graphics card's format.</summary>
[StructLayout(LayoutKind.Sequential)]
readonly struct Vertex(Vector2 position, uint color, float u, float v)
{
    public readonly Vector2 Position = position;
    public readonly uint Color = color;
    public readonly float U = u;
    public readonly float V = v;
}

/// <summary>Shapes that share a draw call. They end before the first vertex of the next batch.</summary>
struct Batch
{
    public Brush Brush;
    public int Page;
    public int FirstVertex;
}

/// <summary>The settings that shapes must have in common to share a draw call. They must also be on the same page.</summary>
/// <param name="Pass">The index of the pass, which decides the camera and the render target.</param>
/// <param name="Clip">The pixels that can be drawn to, measured from the upper left corner of the pass.</param>
/// <param name="MaskDepth">How many masks limit the shapes.</param>
/// <param name="Stencil">Whether the shapes are visible, or change a mask.</param>
readonly record struct Brush(int Pass, Microsoft.Xna.Framework.Rectangle Clip, int MaskDepth, Stencil Stencil);

enum Stencil : byte
{
    /// <summary>Draws where all masks allow it.</summary>
    Paint,

    /// <summary>Adds a mask inside the current ones, with the shape as its visible part.</summary>
    Open,

    /// <summary>Cuts the shape out of the innermost mask's visible part. A shape that covers all of it ends the mask.</summary>
    Close,
}
