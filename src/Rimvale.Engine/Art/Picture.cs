namespace Rimvale.Engine;

/// <summary>The widths of a picture's borders, in points. The borders keep their size when the picture is stretched.</summary>
public readonly record struct Slice(float Left, float Top, float Right, float Bottom);

/// <summary>
/// A picture of the game. Its size is in points: the game's view has 1920 × 1080 of them, however many pixels it has. The picture is
/// rasterized automatically, in the size in which it is shown.
/// </summary>
public sealed class Picture
{
    /// <summary>
    /// For how many frames a larger rasterized version is used in place of a smaller one, before the smaller one is rasterized.
    /// </summary>
    const int Patience = 6;

    readonly Art _art;
    readonly List<RasterizedPicture> _rasterized = [];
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

    /// <summary>
    /// The point of the picture that is at the object's position and that it rotates around, measured from the lower left corner.
    /// </summary>
    public Vector2 Pivot { get; internal init; }

    public Slice Slice { get; internal init; }

    /// <summary>Whether this is the placeholder for a picture that is missing or can't be read.</summary>
    public bool IsMissing => Artwork is MissingArtwork;

    internal Artwork Artwork { get; }

    /// <summary>The number of the last scene that needs this picture. The picture stays in memory until a later scene opens.</summary>
    internal int NeededBy { get; set; } = -1;

    /// <summary>
    /// The last frame in which the picture was loaded. A loaded picture will probably be shown soon, so it stays for a while, even if
    /// memory is short.
    /// </summary>
    internal long LoadedIn { get; set; } = int.MinValue;

    /// <summary>
    /// Returns this picture with an effect. If the effect extends beyond the picture, the result is larger, but drawn in the same place.
    /// </summary>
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
    /// Returns where the picture is on the texture pages, to be drawn with this many real pixels per point. If it isn't rasterized in that
    /// size yet, a worker thread will do so. Meanwhile this returns the most similar size, or <see cref="Region.None"/> without one.
    /// </summary>
    internal Region RegionFor(float pixelsPerPoint)
    {
        // A shortcut, because hundreds of sprites may show the same picture in the same size.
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

    /// <summary>Whether the picture was used in any size in the given frame or a later one.</summary>
    internal bool WasSeenSince(long frame)
    {
        foreach (var rasterizedPicture in _rasterized)
            if (rasterizedPicture.Region.IsDrawable && rasterizedPicture.LastFrame >= frame)
                return true;
        return false;
    }

    internal void Remove(RasterizedPicture rasterizedPicture)
    {
        _rasterized.Remove(rasterizedPicture);
        if (_last == rasterizedPicture) _last = null;
        if (_rasterized.Exists(static it => it.IsOrdered)) return;
        _rasterized.Clear();
        Artwork.Forget();
    }

    RasterizedPicture? Find(float density)
    {
        var (best, wanted, hasLarger) = ((RasterizedPicture?)null, (RasterizedPicture?)null, false);
        foreach (var rasterizedPicture in _rasterized)
        {
            if (rasterizedPicture.Density == density) wanted = rasterizedPicture;
            hasLarger |= rasterizedPicture.IsOrdered && rasterizedPicture.Density > density;
            if (rasterizedPicture.Region.IsDrawable
                && (best is null || Math.Abs(rasterizedPicture.Density - density) < Math.Abs(best.Density - density)))
                best = rasterizedPicture;
        }
        if (wanted is null) _rasterized.Add(wanted = new RasterizedPicture(this, density));
        if (wanted.IsOrdered) return best;

        if (wanted.LastFrame != _art.Frame) wanted.TimesWanted++;
        wanted.LastFrame = _art.Frame;
        // If there is a larger version, use it for a few frames before rasterizing this size: it looks good enough, and a picture that is
        // growing or shrinking will soon need another size.
        if (!hasLarger || wanted.TimesWanted > Patience) _art.Order(wanted);
        return best;
    }
}

/// <summary>A picture at one resolution: on the texture pages, or still to be rasterized.</summary>
sealed class RasterizedPicture(Picture picture, float density) : IOnPage
{
    public Picture Picture => picture;

    /// <summary>Real pixels per point of the picture.</summary>
    public float Density => density;

    public Region Region { get; set; } = Region.None;

    public int Pixels { get; set; }

    /// <summary>The real pixels per point of the screen when this picture was rasterized.</summary>
    public float Screen { get; set; }

    /// <summary>Whether the rasterizing has been started. It may be complete.</summary>
    public bool IsOrdered { get; set; }

    /// <summary>In how many frames this size was needed before the rasterizing was started.</summary>
    public int TimesWanted { get; set; }

    /// <summary>The last frame in which the picture was drawn or needed at this resolution.</summary>
    public long LastFrame { get; set; }
}
