namespace Rimvale.Engine;

/// <summary>
/// The base class of lines and trails: a band along points, whose width and colours can change on the way. Its edges are smoothed over one
/// real pixel.
/// </summary>
public abstract class Ribbon : Visual
{
    /// <summary>The angle between the straight pieces of a round join or end, in radians.</summary>
    const float RoundStep = 0.3f;

    /// <summary>The number of straight pieces that approximate <see cref="Widths"/>.</summary>
    const int WidthSteps = 24;

    readonly List<Vector2> _path = [];

    public float Width { get; set; } = 1;

    /// <summary>The width at the end, if it differs from <see cref="Width"/>.</summary>
    public float? EndWidth { get; set; }

    /// <summary>The factor for the width along the ribbon, which starts at position 0 of the curve and ends at 1.</summary>
    public Curve? Widths { get; set; }

    /// <summary>The colour along the ribbon, which starts at position 0 of the gradient and ends at 1.</summary>
    public Gradient? Colors { get; set; }

    /// <summary>A picture that is drawn along the ribbon, with its left side at the start.</summary>
    public Picture? Picture { get; set; }

    /// <summary>The length after which the picture is repeated. With 0, a single picture covers the whole ribbon.</summary>
    public float PictureLength { get; set; }

    /// <summary>
    /// How far the pictures are moved towards the start of the ribbon, as a multiple of a picture's length. Decrease this steadily to make
    /// them flow towards the end.
    /// </summary>
    public float PictureOffset { get; set; }

    /// <summary>Whether the ribbon ends in half circles. With a picture, its ends are always straight.</summary>
    public bool HasRoundEnds { get; set; } = true;

    private protected void Paint(Painter painter, ReadOnlySpan<Vector2> points, bool isClosed, in Matrix3x2 place)
    {
        _path.Clear();
        var length = 0f;
        foreach (var point in points) Continue(point);
        if (isClosed && points.Length > 2) Continue(points[0]);
        var scale = new Vector2(place.M21, place.M22).Length();
        if (_path.Count < 2 || scale <= 0) return;

        var region = Picture is null ? Region.White : Picture.RegionFor(painter.PixelsPerUnit * scale * Width / Picture.Size.Y);
        if (!region.IsDrawable) return;
        var band = new Band(this, painter, place, region, length, softness: 0.5f / (painter.PixelsPerUnit * scale));
        band.Paint(_path, isClosed && points.Length > 2);

        void Continue(Vector2 point)
        {
            // Skip a point that is the same as the one before, because there is no direction between them.
            var step = _path.Count > 0 ? Vector2.Distance(_path[^1], point) : 0;
            if (step < 1e-6f && _path.Count > 0) return;
            length += step;
            _path.Add(point);
        }
    }

    /// <summary>A cross section of the ribbon.</summary>
    /// <param name="Left">The position of the left edge, looking along the ribbon.</param>
    /// <param name="Right">The position of the right edge.</param>
    /// <param name="LeftOut">The direction that points outward at the left edge.</param>
    /// <param name="RightOut">The direction that points outward at the right edge.</param>
    /// <param name="At">The distance from the start of the ribbon.</param>
    /// <param name="Color">The colour between the edges.</param>
    readonly record struct Cut(Vector2 Left, Vector2 Right, Vector2 LeftOut, Vector2 RightOut, float At, Color Color);

    /// <summary>A ribbon that is being drawn: it goes along the path and paints from each cross section to the next.</summary>
    ref struct Band(Ribbon ribbon, Painter painter, Matrix3x2 place, Region region, float length, float softness)
    {
        readonly float _pictureLength = ribbon.PictureLength > 0 ? ribbon.PictureLength : length;
        Cut? _last;

        public void Paint(List<Vector2> path, bool isClosed)
        {
            var at = 0f;
            for (var i = 0; i + 1 < path.Count; i++)
            {
                var (from, to) = (path[i], path[i + 1]);
                var step = Vector2.Distance(from, to);
                var direction = (to - from) / step;
                if (i > 0)
                    Turn(from, Vector2.Normalize(from - path[i - 1]), direction, at, Math.Min(step, Vector2.Distance(from, path[i - 1])));
                else if (isClosed) Across(from, direction, at);
                else End(from, direction, at, isFirst: true);

                for (var next = NextChange(at); next < at + step; next = NextChange(next))
                    Across(from + direction * (next - at), direction, next);
                at += step;
            }

            var (last, end) = (path[^2], path[^1]);
            var lastDirection = Vector2.Normalize(end - last);
            if (isClosed) Turn(end, lastDirection, Vector2.Normalize(path[1] - path[0]), at, Vector2.Distance(last, end));
            else End(end, lastDirection, at, isFirst: false);
        }

        /// <summary>
        /// Returns the next distance from the start at which a cross section is needed: for a colour, a new picture, or a step of the
        /// width.
        /// </summary>
        readonly float NextChange(float at)
        {
            // Search a little further on, or rounding would find the same distance again.
            at += length * 1e-5f;
            var next = float.PositiveInfinity;
            if (ribbon.Colors is { } colors) next = colors.NextAfter(at / length) * length;
            if (ribbon.Widths is not null) next = Math.Min(next, (MathF.Floor(at / length * WidthSteps) + 1) / WidthSteps * length);
            if (ribbon.Picture is not null)
                next = Math.Min(next,
                    (MathF.Floor(at / _pictureLength + ribbon.PictureOffset) + 1 - ribbon.PictureOffset) * _pictureLength);
            return next;
        }

        void Across(Vector2 middle, Vector2 direction, float at)
        {
            var left = Left(direction);
            var half = HalfWidth(at, out var color);
            Add(new Cut(middle + left * half, middle - left * half, left, -left, at, color));
        }

        void End(Vector2 point, Vector2 direction, float at, bool isFirst)
        {
            if (ribbon.Picture is not null)
            {
                Across(point, direction, at);
                return;
            }

            var half = HalfWidth(at, out var color);
            var left = Left(direction);
            var outward = isFirst ? -direction : direction;
            var steps = ribbon.HasRoundEnds ? (int)MathF.Ceiling(MathF.PI / 2 / RoundStep) : 1;
            for (var i = 0; i <= steps; i++)
            {
                var (sin, cos) = MathF.SinCos(MathF.PI / 2 * (isFirst ? steps - i : i) / steps);
                if (ribbon.HasRoundEnds)
                {
                    var middle = point + outward * half * sin;
                    Add(new Cut(
                        middle + left * half * cos, middle - left * half * cos,
                        outward * sin + left * cos, outward * sin - left * cos, at, color));
                }
                else
                {
                    // Fade the ribbon's straight end over one real pixel, like its sides.
                    var middle = point + outward * softness * (sin * 2 - 1);
                    Add(new Cut(middle + left * half, middle - left * half, left, -left, at, sin > 0.5f ? color with { A = 0 } : color));
                }
            }
        }

        /// <summary>
        /// Adds the cross sections of a corner. On its inside the edges meet in one point, on its outside an arc joins them.
        /// </summary>
        void Turn(Vector2 point, Vector2 before, Vector2 after, float at, float room)
        {
            var half = HalfWidth(at, out var color);
            var angle = MathF.Atan2(before.X * after.Y - before.Y * after.X, Vector2.Dot(before, after));
            var side = angle < 0 ? -1 : 1;
            var middle = Rotate(Left(before), angle / 2) * side;
            // Limit how far from the path the inner edges meet. In a sharp corner, they would meet beyond the neighbouring points of the
            // path.
            var reach = Math.Min(half / Math.Max(MathF.Cos(angle / 2), 0.01f), MathF.Sqrt(half * half + room * room));
            var inner = point + middle * reach;
            if (Math.Abs(angle) < RoundStep / 2)
            {
                // In a smooth path, most corners are so flat that one cross section is enough.
                var (left, outside) = (middle * side, point - middle * reach);
                Add(side > 0 ? new Cut(inner, outside, left, -left, at, color) : new Cut(outside, inner, left, -left, at, color));
                return;
            }
            var steps = (int)(Math.Abs(angle) / RoundStep) + 1;
            for (var i = 0; i <= steps; i++)
            {
                var outward = Rotate(Left(before), angle * i / steps) * -side;
                var outer = point + outward * half;
                Add(side > 0
                    ? new Cut(inner, outer, middle, outward, at, color)
                    : new Cut(outer, inner, outward, middle, at, color));
            }
        }

        /// <summary>
        /// Returns half the width at this distance. Where the ribbon is thinner than a pixel, its colour is made more transparent instead,
        /// or the ribbon would break up.
        /// </summary>
        readonly float HalfWidth(float at, out Color color)
        {
            var part = at / length;
            color = ribbon.Colors is null ? ribbon.Color : ribbon.Colors.At(part) * ribbon.Color;
            var half = float.Lerp(ribbon.Width, ribbon.EndWidth ?? ribbon.Width, part) * (ribbon.Widths?.At(part) ?? 1) / 2;
            if (half >= softness) return half;
            color = color.WithAlpha(color.A / 255f * Math.Max(half, 0) / softness);
            return softness;
        }

        void Add(Cut cut)
        {
            if (_last is { } last)
            {
                if (ribbon.Picture is null) PaintSoft(last, cut);
                else PaintPicture(last, cut);
            }
            _last = cut;
        }

        readonly void PaintSoft(in Cut a, in Cut b)
        {
            var (aLeft, bLeft) = (a.Left - a.LeftOut * softness, b.Left - b.LeftOut * softness);
            var (aRight, bRight) = (a.Right - a.RightOut * softness, b.Right - b.RightOut * softness);
            painter.Quad(region, Inside(a, aLeft), Inside(b, bLeft), Inside(b, bRight), Inside(a, aRight), place);
            painter.Quad(region, Inside(a, aLeft), Inside(b, bLeft), Outside(b, b.Left, b.LeftOut), Outside(a, a.Left, a.LeftOut), place);
            painter.Quad(region, Inside(a, aRight), Inside(b, bRight), Outside(b, b.Right, b.RightOut),
                Outside(a, a.Right, a.RightOut), place);
        }

        readonly void PaintPicture(in Cut a, in Cut b)
        {
            if (a.At == b.At && a.Left == b.Left && a.Right == b.Right) return;
            var from = a.At / _pictureLength + ribbon.PictureOffset;
            var to = b.At / _pictureLength + ribbon.PictureOffset;
            var first = MathF.Floor((from + to) / 2);
            (from, to) = (from - first, to - first);
            // Smooth the sides, but not the ends, where the next picture follows.
            var (end, edge) = (region.Edge.X, region.Edge.Y);
            (from, to) = (float.Lerp(end, 1 - end, from), float.Lerp(end, 1 - end, to));
            painter.Quad(region, At(a, true, from), At(b, true, to), At(b, false, to), At(a, false, from), place);

            Corner At(in Cut cut, bool isLeft, float along)
            {
                var softness = edge * Vector2.Distance(cut.Left, cut.Right);
                return isLeft
                    ? new Corner(cut.Left + cut.LeftOut * softness, new(along, 1 + edge), cut.Color)
                    : new Corner(cut.Right + cut.RightOut * softness, new(along, -edge), cut.Color);
            }
        }

        static Corner Inside(in Cut cut, Vector2 position) => new(position, default, cut.Color);

        readonly Corner Outside(in Cut cut, Vector2 edge, Vector2 outward) =>
            new(edge + outward * softness, default, cut.Color with { A = 0 });

        static Vector2 Left(Vector2 direction) => new(-direction.Y, direction.X);

        static Vector2 Rotate(Vector2 it, float angle)
        {
            var (sin, cos) = MathF.SinCos(angle);
            return new(it.X * cos - it.Y * sin, it.X * sin + it.Y * cos);
        }
    }
}
