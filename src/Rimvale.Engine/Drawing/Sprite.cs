namespace Rimvale.Engine;

/// <summary>
/// A picture in the scene. It fills the <see cref="Area"/> of its object; without one, it is drawn around the object's position. If the
/// picture has borders (<see cref="Slice"/>), they aren't stretched.
/// </summary>
public sealed class Sprite : Visual
{
    // The corners of a rectangle, as angles around its middle: 45°, 135° and so on.
    const float FirstCorner = 45;
    const float NextCorner = 90;

    static readonly (Vector2 Min, Vector2 Max) Everything = (new(float.NegativeInfinity), new(float.PositiveInfinity));

    Vector2? _size;
    Plain _plain;
    Picture? _seen;
    long _seenInFrame;

    /// <summary>The picture to show. Until a new one has been rasterized, the previous one stays visible.</summary>
    public Picture? Picture { get; set; }

    /// <summary>
    /// The size in the object's units. By default, it is the size of the picture, or of the object's area if there is one.
    /// </summary>
    public Vector2 Size
    {
        get => Object.Find<Area>()?.Size ?? _size ?? NaturalSize;
        set => _size = value;
    }

    /// <summary>The picture's own size in units of the object.</summary>
    public Vector2 NaturalSize =>
        (Picture?.Size ?? Vector2.Zero) * (Object.FindAbove<Canvas>() is null ? Host.Options.UnitsPerPoint : 1);

    /// <summary>
    /// The point of the picture that is at the object's position, from (0, 0) at its lower left to (1, 1) at its upper right. If null, the
    /// picture's own pivot is used. Not used if the object has an <see cref="Area"/>.
    /// </summary>
    public Vector2? Pivot { get; set; }

    /// <summary>Whether left and right are swapped.</summary>
    public bool IsMirrored { get; set; }

    /// <summary>Whether top and bottom are swapped.</summary>
    public bool IsUpsideDown { get; set; }

    /// <summary>Whether the picture is repeated in its own size, starting at the lower left corner, instead of being stretched.</summary>
    public bool IsTiled { get; set; }

    /// <summary>How much of the picture is visible, from 0 to 1, as in a progress bar.</summary>
    public float Fill { get; set; } = 1;

    public FillDirection FillDirection { get; set; }

    /// <summary>The angle at which a circular fill starts, in degrees.</summary>
    public float FillStart { get; set; } = 90;

    protected internal override void Paint(Painter painter)
    {
        if (Picture is null || Fill <= 0) return;
        var frame = Host.Art.Frame;
        if (Paint(painter, Picture)) _seen = Picture;
        else if (_seen is null || frame > _seenInFrame + 1 || !Paint(painter, _seen)) return;
        _seenInFrame = frame;
    }

    /// <summary>Draws a picture. Returns false if it hasn't been rasterized yet.</summary>
    bool Paint(Painter painter, Picture picture)
    {
        var isPlain = Area is null && _size is null && Pivot is null && Fill >= 1 && !IsMirrored && !IsUpsideDown;
        return isPlain ? PaintPlain(painter, picture) : PaintAnyhow(painter, picture);
    }

    /// <summary>
    /// Draws a whole picture in its own size. Most sprites need no more, so the rectangle is cached, and only its position changes between
    /// frames.
    /// </summary>
    bool PaintPlain(Painter painter, Picture picture)
    {
        ref readonly var place = ref Object.WorldMatrix;
        var region = RegionFor(painter, picture, place, Vector2.One);
        if (!region.IsDrawable) return false;
        if (!_plain.Is(region, picture, painter.UnitsPerPoint)) _plain = new Plain(region, picture, painter.UnitsPerPoint);
        painter.Quad(_plain.Whole, _plain.Min, _plain.Max, place, Color);
        return true;
    }

    bool PaintAnyhow(Painter painter, Picture picture)
    {
        var place = Object.WorldMatrix;
        if (IsMirrored || IsUpsideDown) place = Turn(Area?.Center ?? Vector2.Zero) * place;
        var natural = picture.Size * painter.UnitsPerPoint;
        var size = Area?.Size ?? _size ?? natural;
        var min = Area?.Min ?? -(Pivot ?? picture.Pivot / picture.Size) * size;
        var isSliced = !IsTiled && size != natural && picture.Slice != default;
        var region = RegionFor(painter, picture, place, IsTiled || isSliced ? Vector2.One : size / natural);
        if (!region.IsDrawable) return false;
        // Parts of the interface are small and rarely move, so align them with whole pixels.
        if (Area is not null)
        {
            place = painter.Snap(place, min);
            size = painter.SnapSize(size, place);
        }

        if (Fill < 1 && FillDirection >= FillDirection.Clockwise) PaintSector(painter, region, min, size, place);
        else if (IsTiled) PaintTiles(painter, region, min, size, natural, place);
        else if (isSliced) PaintSlices(painter, picture, region, min, size, place);
        else PaintWhole(painter, region, min, size, Filled(min, size), place);
        return true;
    }

    static Region RegionFor(Painter painter, Picture picture, in Matrix3x2 place, Vector2 stretch)
    {
        var width = new Vector2(place.M11, place.M12).LengthSquared() * stretch.X * stretch.X;
        var height = new Vector2(place.M21, place.M22).LengthSquared() * stretch.Y * stretch.Y;
        return picture.RegionFor(painter.PixelsPerUnit * painter.UnitsPerPoint * MathF.Sqrt(width > height ? width : height));
    }

    Matrix3x2 Turn(Vector2 around) => Matrix3x2.CreateScale(IsMirrored ? -1 : 1, IsUpsideDown ? -1 : 1, around);

    /// <summary>
    /// Returns the rectangle in which <see cref="Fill"/> leaves the picture visible. It is infinite on sides without a limit, and for
    /// circular fills.
    /// </summary>
    (Vector2 Min, Vector2 Max) Filled(Vector2 min, Vector2 size)
    {
        var (all, part) = (Everything, Math.Min(Fill, 1));
        if (part == 1) return all;
        return FillDirection switch
        {
            FillDirection.Right => (all.Min, all.Max with { X = min.X + size.X * part }),
            FillDirection.Left => (all.Min with { X = min.X + size.X * (1 - part) }, all.Max),
            FillDirection.Up => (all.Min, all.Max with { Y = min.Y + size.Y * part }),
            FillDirection.Down => (all.Min with { Y = min.Y + size.Y * (1 - part) }, all.Max),
            _ => all,
        };
    }

    void PaintWhole(Painter painter, Region region, Vector2 min, Vector2 size, (Vector2 Min, Vector2 Max) filled, in Matrix3x2 place)
    {
        var edge = region.Edge;
        var whole = region.Part(-edge, Vector2.One + edge);
        PaintPart(painter, whole, min - edge * size, min + size + edge * size, filled, place);
    }

    void PaintPart(Painter painter, Region region, Vector2 min, Vector2 max, (Vector2 Min, Vector2 Max) filled, in Matrix3x2 place)
    {
        var (partMin, partMax) = (Vector2.Max(min, filled.Min), Vector2.Min(max, filled.Max));
        if (partMin.X >= partMax.X || partMin.Y >= partMax.Y) return;
        if (partMin != min || partMax != max) region = region.Part((partMin - min) / (max - min), (partMax - min) / (max - min));
        painter.Quad(region, partMin, partMax, place, Color);
    }

    void PaintTiles(Painter painter, Region region, Vector2 min, Vector2 size, Vector2 tile, in Matrix3x2 place)
    {
        // The last tiles in each direction are cut off at the sprite's size.
        var filled = Filled(min, size);
        filled.Max = Vector2.Min(filled.Max, min + size);
        // Leave out the transparent edge, and the last pixels, which may be partly transparent. Otherwise gaps would show between the
        // tiles.
        var inner = region.Part(region.Edge * new Vector2(1, 3), Vector2.One - region.Edge * new Vector2(3, 1));
        for (var y = 0f; y < size.Y; y += tile.Y)
            for (var x = 0f; x < size.X; x += tile.X)
                PaintPart(painter, inner, min + new Vector2(x, y), min + new Vector2(x, y) + tile, filled, place);
    }

    void PaintSlices(Painter painter, Picture it, Region region, Vector2 min, Vector2 size, in Matrix3x2 place)
    {
        var (picture, slice, edge) = (it.Size, it.Slice, region.Edge);
        Span<float> x = stackalloc float[4], partX = stackalloc float[4], y = stackalloc float[4], partY = stackalloc float[4];
        Cut(slice.Left, slice.Right, picture.X, edge.X, size.X, painter.UnitsPerPoint, x, partX);
        Cut(slice.Bottom, slice.Top, picture.Y, edge.Y, size.Y, painter.UnitsPerPoint, y, partY);
        var filled = Filled(min, size);
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
                PaintPart(
                    painter,
                    region.Part(new(partX[column], partY[row]), new(partX[column + 1], partY[row + 1])),
                    min + new Vector2(x[column], y[row]),
                    min + new Vector2(x[column + 1], y[row + 1]),
                    filled,
                    place);
    }

    /// <summary>
    /// Divides the width or the height of a picture with borders into border, middle and border. Writes the four edges to
    /// <paramref name="places"/>, as positions in the sprite, and to <paramref name="parts"/>, as fractions of the picture.
    /// </summary>
    static void Cut(
        float before, float after, float picture, float edge, float size, float unitsPerPoint, Span<float> places, Span<float> parts)
    {
        // If the borders together are longer than the sprite, they shrink to fit.
        var scale = Math.Min(unitsPerPoint, size / Math.Max(before + after, float.Epsilon));
        var softness = edge * picture * scale;
        (places[0], places[1], places[2], places[3]) = (-softness, before * scale, size - after * scale, size + softness);
        (parts[0], parts[1], parts[2], parts[3]) = (-edge, before / picture, 1 - after / picture, 1 + edge);
    }

    /// <summary>Draws a circular fill: the part of the picture that a clock hand around its middle has passed.</summary>
    void PaintSector(Painter painter, Region region, Vector2 min, Vector2 size, in Matrix3x2 place)
    {
        var turn = FillDirection == FillDirection.Clockwise ? -1 : 1;
        var end = Fill * 360;
        var reach = Vector2.One + region.Edge * 2;
        var from = Edge(0);
        for (var passed = 0f; passed < end;)
        {
            // Go on to the next corner of the rectangle. Always move at least a little, or rounding errors could make this loop endless.
            var corners = (turn * FillStart + passed - FirstCorner) / NextCorner;
            var toCorner = (MathF.Floor(corners) + 1 - corners) * NextCorner;
            passed = Math.Min(end, passed + Math.Max(toCorner, 0.01f));
            var to = Edge(passed);
            painter.Triangle(region, At(Vector2.Zero), At(from), At(to), place);
            from = to;
        }

        Vector2 Edge(float passed)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(FillStart + turn * passed));
            return new Vector2(cos, sin) / Math.Max(Math.Abs(cos), Math.Abs(sin));
        }

        Corner At(Vector2 edge)
        {
            var part = (edge * reach + Vector2.One) / 2;
            return new Corner(min + part * size, part, Color);
        }
    }

    /// <summary>The cached rectangle of a picture that is drawn whole and in its own size, with its smooth edge.</summary>
    readonly struct Plain
    {
        public readonly Region Whole;
        public readonly Vector2 Min;
        public readonly Vector2 Max;
        readonly Region _region;
        readonly Picture _picture;
        readonly float _unitsPerPoint;

        public Plain(Region region, Picture picture, float unitsPerPoint)
        {
            (_region, _picture, _unitsPerPoint) = (region, picture, unitsPerPoint);
            Whole = region.Part(-region.Edge, Vector2.One + region.Edge);
            var edge = region.Edge * picture.Size;
            Min = (-picture.Pivot - edge) * unitsPerPoint;
            Max = (picture.Size - picture.Pivot + edge) * unitsPerPoint;
        }

        /// <summary>Whether the rectangle was computed from these values.</summary>
        public bool Is(in Region region, Picture picture, float unitsPerPoint) =>
            picture == _picture && unitsPerPoint == _unitsPerPoint
            // Compare all edges. The picture may have been removed and rasterized again in another size, with the same upper left corner.
            && region.Left == _region.Left && region.Top == _region.Top && region.Page == _region.Page
            && region.Right == _region.Right && region.Bottom == _region.Bottom;
    }
}

public enum FillDirection { Right, Left, Up, Down, Clockwise, CounterClockwise }
