namespace Rimvale.Engine;

/// <summary>How far the edges reach into a picture that don't stretch with it, in points.</summary>
public readonly record struct Slice(float Left, float Top, float Right, float Bottom);

/// <summary>
/// A picture of the game. Its measures are in points: a screen is 1920 × 1080 of them, however many pixels it has. The pixels
/// come by themselves, as many as are seen.
/// </summary>
public sealed class Picture
{
    /// <summary>For how many frames a picture is seen smaller than it is there, before it is drawn anew.</summary>
    const int Patience = 6;

    readonly Art _art;
    readonly List<RasterizedPicture> _prints = [];
    readonly Dictionary<Look, Picture> _looks = [];
    RasterizedPicture? _last;
    float _lastPixelsPerPoint;

    internal Picture(Art art, string name, Vector2 size, Artwork artwork)
    {
        _art = art;
        Name = name;
        Size = size;
        Pivot = size / 2;
        Artwork = artwork;
    }

    public string Name { get; }

    public Vector2 Size { get; }

    /// <summary>The point that stands where the object is and that it turns around, from the lower left corner.</summary>
    public Vector2 Pivot { get; internal init; }

    public Slice Slice { get; internal init; }

    /// <summary>Whether this stands in for a picture that isn't there or can't be read.</summary>
    public bool IsMissing => Artwork is MissingArtwork;

    internal Artwork Artwork { get; }

    /// <summary>The number of the last scene that had this made ready while it was prepared.</summary>
    internal int NeededBy { get; set; } = -1;

    /// <summary>The frame in which somebody last had it made ready. They will show it soon, so it stays for a while, however full it gets.</summary>
    internal long LoadedIn { get; set; } = int.MinValue;

    /// <summary>This picture with another look. It is as much larger as the look reaches beyond it, and stands in the same place.</summary>
    public Picture With(Look look)
    {
        if (_looks.TryGetValue(look, out var picture)) return picture;
        var margin = new Vector2(look.Width);
        picture = new Picture(_art, Name, Size + margin * 2, new LookArtwork(Artwork, new(Size.X, Size.Y), look))
        {
            Pivot = Pivot + margin,
            Slice = Slice == default ? default : new(
                Slice.Left + look.Width, Slice.Top + look.Width, Slice.Right + look.Width, Slice.Bottom + look.Width),
        };
        _looks.Add(look, picture);
        return picture;
    }

    public override string ToString() => Name;

    /// <summary>
    /// Where the picture is on the texture pages, for drawing it with so many real pixels a point. When there is none in
    /// that size yet, one is made off the frame loop, and the next best stands in for it.
    /// </summary>
    internal Region RegionFor(float pixelsPerPoint)
    {
        // Hundreds of sprites may show the same picture in the same size.
        if (_last is not null && _last.LastFrame == _art.Frame && Math.Abs(pixelsPerPoint - _lastPixelsPerPoint) <= pixelsPerPoint * 1e-3f)
            return _last.Region;
        if (Artwork is PaintedArtwork painted) return painted.Region;
        _lastPixelsPerPoint = pixelsPerPoint;
        var density = _art.DensityFor(pixelsPerPoint, Size);
        if (_last is not { Region.IsDrawable: true } || _last.Density != density) _last = Find(density);
        if (_last is null) return Region.None;
        _last.LastFrame = _art.Frame;
        return _last.Region;
    }

    /// <summary>Whether it was seen in any size in this frame or a later one.</summary>
    internal bool WasSeenSince(long frame)
    {
        foreach (var rasterizedPicture in _prints)
            if (rasterizedPicture.Region.IsDrawable && rasterizedPicture.LastFrame >= frame)
                return true;
        return false;
    }

    internal void Remove(RasterizedPicture rasterizedPicture)
    {
        _prints.Remove(rasterizedPicture);
        if (_last == rasterizedPicture) _last = null;
        if (_prints.Exists(static it => it.IsOrdered)) return;
        _prints.Clear();
        Artwork.Forget();
    }

    RasterizedPicture? Find(float density)
    {
        var (best, wanted, hasLarger) = ((RasterizedPicture?)null, (RasterizedPicture?)null, false);
        foreach (var rasterizedPicture in _prints)
        {
            if (rasterizedPicture.Density == density) wanted = rasterizedPicture;
            hasLarger |= rasterizedPicture.IsOrdered && rasterizedPicture.Density > density;
            if (rasterizedPicture.Region.IsDrawable
                && (best is null || Math.Abs(rasterizedPicture.Density - density) < Math.Abs(best.Density - density)))
                best = rasterizedPicture;
        }
        if (wanted is null) _prints.Add(wanted = new RasterizedPicture(this, density));
        if (wanted.IsOrdered) return best;

        if (wanted.LastFrame != _art.Frame) wanted.TimesWanted++;
        wanted.LastFrame = _art.Frame;
        // A larger one stands in well, and what grows and shrinks is soon another size.
        if (!hasLarger || wanted.TimesWanted > Patience) _art.Order(wanted);
        return best;
    }
}

/// <summary>A picture in one size of pixels, on its way to the texture pages or there.</summary>
sealed class RasterizedPicture(Picture picture, float density) : IOnPage
{
    public Picture Picture => picture;

    /// <summary>Real pixels a point.</summary>
    public float Density => density;

    public Region Region { get; set; } = Region.None;

    public int Pixels { get; set; }

    /// <summary>How many real pixels a point of the screen had when it was drawn.</summary>
    public float Screen { get; set; }

    /// <summary>Whether it is being drawn, or was.</summary>
    public bool IsOrdered { get; set; }

    /// <summary>In how many frames it would have been seen before that.</summary>
    public int TimesWanted { get; set; }

    /// <summary>The last frame in which it was seen.</summary>
    public long LastFrame { get; set; }
}
