using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>A corner of a painted shape.</summary>
/// <param name="Position">Where it is, in units of the visual.</param>
/// <param name="Part">The part of the picture that lies there, from (0, 0) in its lower left corner to (1, 1).</param>
/// <param name="Color">The colour there, which runs into those of the other corners.</param>
public readonly record struct Corner(Vector2 Position, Vector2 Part, Color Color);

/// <summary>Takes the shapes of one picture in their order and hands them to the graphics card in as few draw calls as it can.</summary>
public sealed class Painter
{
    /// <summary>No region has this page, so the next shape begins a new batch.</summary>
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

    /// <summary>How many real pixels a unit of the world covers in this picture.</summary>
    public float PixelsPerUnit { get; internal set; } = 1;

    /// <summary>How large a point of a picture is where it is painted now: the world and the interface have units of their own.</summary>
    public float UnitsPerPoint { get; internal set; } = 1;

    internal ReadOnlySpan<Pass> Passes => CollectionsMarshal.AsSpan(_passes);

    internal ReadOnlySpan<Batch> Batches => CollectionsMarshal.AsSpan(_batches);

    internal Vertex[] Vertices => _vertices;

    internal int VertexCount => _count;

    /// <summary>What shapes are painted with from now on. They share a draw call as long as it is the same.</summary>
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

    /// <summary>The colour that shapes are seen through from now on.</summary>
    internal Color Tint
    {
        get => _tint;
        set
        {
            _tint = value;
            _isTinted = value != Color.White;
        }
    }

    /// <summary>Between which heights shapes fade from now on. They don't where both are the same.</summary>
    internal (float From, float To) SoftEdge
    {
        set
        {
            _softEdge = value;
            _isSoft = value.From < value.To;
        }
    }

    /// <summary>Whether shapes add their light from now on, instead of covering what lies below.</summary>
    internal bool IsAdditive { get; set; }

    /// <summary>Whether nobody sees this, and what is painted shall only get ready.</summary>
    internal bool IsRehearsal { get; init; }

    /// <summary>Whether the camera rests.</summary>
    internal bool IsSteady { get; private set; }

    /// <summary>Whether what is painted now rests too.</summary>
    internal bool IsResting { get; set; }

    /// <summary>Draws a part of a texture page into a rectangle that stands at a place in the world.</summary>
    public void Quad(Region region, Vector2 min, Vector2 max, in Matrix3x2 place, Color color)
    {
        if (region.Page != _page && !Take(region.Page)) return;
        var ink = Mix(color);
        var corner = Vector2.Transform(min, place);
        var right = new Vector2(place.M11, place.M12) * (max.X - min.X);
        var up = new Vector2(place.M21, place.M22) * (max.Y - min.Y);
        ref var vertex = ref AddQuad();
        vertex = new(corner, ink, region.Left, region.Bottom);
        Unsafe.Add(ref vertex, 1) = new(corner + up, ink, region.Left, region.Top);
        Unsafe.Add(ref vertex, 2) = new(corner + up + right, ink, region.Right, region.Top);
        Unsafe.Add(ref vertex, 3) = new(corner + right, ink, region.Right, region.Bottom);
        if (_isSoft) Soften();
    }

    /// <summary>Draws a part of a texture page between four corners, given around the shape.</summary>
    public void Quad(Region region, in Corner a, in Corner b, in Corner c, in Corner d, in Matrix3x2 place)
    {
        if (region.Page != _page && !Take(region.Page)) return;
        ref var vertex = ref AddQuad();
        vertex = Place(region, a, place);
        Unsafe.Add(ref vertex, 1) = Place(region, b, place);
        Unsafe.Add(ref vertex, 2) = Place(region, c, place);
        Unsafe.Add(ref vertex, 3) = Place(region, d, place);
        if (_isSoft) Soften();
    }

    /// <summary>Draws a part of a texture page between three corners.</summary>
    public void Triangle(Region region, in Corner a, in Corner b, in Corner c, in Matrix3x2 place) => Quad(region, a, b, c, c, place);

    /// <summary>
    /// Moves an upright place by less than a pixel, so that one of its points lies on a whole one and small things are sharp. What
    /// moves is left alone, or it would jump from pixel to pixel.
    /// </summary>
    internal Matrix3x2 Snap(Matrix3x2 place, Vector2 point = default)
    {
        if (!CanSnap(place)) return place;
        var toPixels = _passes[^1].ToPixels;
        var pixel = Vector2.Transform(Vector2.Transform(point, place), toPixels);
        place.Translation += (Nearest(pixel) - pixel) / new Vector2(toPixels.M11, toPixels.M22);
        return place;
    }

    /// <summary>Changes a size at such a place by less than a pixel, so that it covers whole ones.</summary>
    internal Vector2 SnapSize(Vector2 size, in Matrix3x2 place)
    {
        if (!CanSnap(place)) return size;
        var pixels = PixelsPerUnit * new Vector2(Math.Abs(place.M11), Math.Abs(place.M22));
        return Vector2.Max(Nearest(size * pixels), Vector2.One) / pixels;
    }

    /// <summary>Halves go up, whatever rounding made of them, so that rows of things keep equal distances.</summary>
    static Vector2 Nearest(Vector2 pixels) => new(MathF.Floor(pixels.X + 0.51f), MathF.Floor(pixels.Y + 0.51f));

    bool CanSnap(in Matrix3x2 place)
    {
        var toPixels = _passes[^1].ToPixels;
        // An object that is scaled to 0 covers no pixels, and its size would become infinite.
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

    /// <summary>Paints on this from now on.</summary>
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

    /// <summary>The colour as the graphics card wants it: tinted, premultiplied, and with alpha 0 if it only adds light.</summary>
    uint Mix(Color color)
    {
        if (_isTinted) color *= _tint;
        uint alpha = color.A;
        if (alpha == 255 && !IsAdditive) return color.R | (uint)color.G << 8 | (uint)color.B << 16 | 0xFF000000;
        return color.R * alpha / 255 | color.G * alpha / 255 << 8 | color.B * alpha / 255 << 16 | (IsAdditive ? 0 : alpha << 24);
    }

    /// <summary>Fades the last shape where it reaches into the soft edge. An upright one is cut there, so that it is even below.</summary>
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
        // It may stand on its head.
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

    /// <summary>A corner on the way from one to another, as faded as it is there.</summary>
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

    /// <summary>Sees to it that the present batch has this page. False when there is nothing to draw.</summary>
    bool Take(int page)
    {
        // A camera can't see the picture that it is painting.
        if (page < 0 || page == _passes[^1].Page) return false;
        if (_page != NoPage)
        {
            if (page == TexturePages.Any && _page < TexturePages.FirstOwn) return true;
            if (_page == TexturePages.Any && page < TexturePages.FirstOwn)
            {
                // All was plain so far, and that can be had from any page.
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

/// <summary>What a corner is to the graphics card.</summary>
[StructLayout(LayoutKind.Sequential)]
readonly struct Vertex(Vector2 position, uint color, float u, float v)
{
    public readonly Vector2 Position = position;
    public readonly uint Color = color;
    public readonly float U = u;
    public readonly float V = v;
}

/// <summary>Shapes that need no more than one draw call. They reach up to the first vertex of the next batch.</summary>
struct Batch
{
    public Brush Brush;
    public int Page;
    public int FirstVertex;
}

/// <summary>All that shapes must have in common besides their page to share a draw call.</summary>
/// <param name="Pass">The number of the pass, and with it the camera and what it paints on.</param>
/// <param name="Clip">The pixels that may change, counted from the upper left corner of the pass.</param>
/// <param name="MaskDepth">How many masks they are seen through.</param>
/// <param name="Stencil">Whether they are seen, or shape a mask.</param>
readonly record struct Brush(int Pass, Microsoft.Xna.Framework.Rectangle Clip, int MaskDepth, Stencil Stencil);

enum Stencil : byte
{
    /// <summary>Paint where all masks let through.</summary>
    Paint,

    /// <summary>Let through one mask more.</summary>
    Open,

    /// <summary>Take back what the innermost mask lets through.</summary>
    Close,
}
