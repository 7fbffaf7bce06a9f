using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using System.Xml;
using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>
/// The game's pictures, by name: "kit/button-main" is content/art/kit/button-main.svg, unless a pack has a newer one. Worker threads
/// rasterize them in the size in which they are shown, and the frame loop uploads a few of them per frame to the graphics card.
/// </summary>
public sealed class Art
{
    const string Root = "art/";

    /// <summary>The maximum length of the longer side of a rasterized picture, in pixels.</summary>
    const int LongestSide = 4000;

    /// <summary>
    /// The memory limit for all rasterized pictures together, as a number of full screens. Above it, the pictures that have been unused for
    /// longest are removed, but none that the open scene needs.
    /// </summary>
    const int MaxScreens = 12;

    /// <summary>The number of frames between two removals of unneeded pictures from memory.</summary>
    const int TidyingEvery = 32;

    /// <summary>
    /// How many frames a rasterized picture stays in memory after its last use, at most, if the picture has since been shown in another
    /// size.
    /// </summary>
    const int OtherSizeStays = 2 * 60;

    /// <summary>How many frames a picture that the open scene doesn't need stays in memory after its last use, at most.</summary>
    const int UnseenStays = 30 * 60;

    /// <summary>
    /// A picture that was loaded less than this many frames ago stays in memory even if <see cref="MaxScreens"/> is exceeded.
    /// </summary>
    const int LoadedStays = 10 * 60;

    // Limits for photos, because downloaded ones can have any size.
    const int MaxPhotoPixels = 100_000_000;
    const float LongestPhotoSide = 1024;

    /// <summary>
    /// The maximum time per frame for uploading pictures to the graphics card. Uploading glyphs can take the same time again. If frames
    /// take long anyway, the limit rises to the frame time divided by <see cref="PartOfFrame"/>, so that the uploads need fewer frames.
    /// </summary>
    static readonly TimeSpan UploadTime = TimeSpan.FromMilliseconds(3);
    const int PartOfFrame = 6;
    static readonly TimeSpan RehearsalTime = TimeSpan.FromMilliseconds(2);

    // The scales at which pictures are rasterized. Without fixed steps, a growing picture would be rasterized again in each frame.
    static readonly float[] Zooms = [0.125f, 0.25f, 0.5f, 1, 1.25f, 1.5f, 2, 2.5f, 3, 4, 5, 6, 8, 12, 16];

    readonly Folder _content;
    readonly bool _throwsErrors;
    readonly List<ArtPack> _packs = [];
    readonly Dictionary<string, Picture> _pictures = [];
    readonly List<RasterizedPicture> _rasterized = [];
    readonly Predicate<RasterizedPicture> _leaves;
    readonly ConcurrentQueue<(RasterizedPicture Picture, SKBitmap Bitmap)> _finished = [];
    // The worker threads. One core is left to the frame loop.
    readonly TaskFactory _workers = new(
        new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default, Math.Max(1, Environment.ProcessorCount - 1)).ConcurrentScheduler);
    ITexturePages? _pages;
    bool _hasScreen;
    float _pixelsPerPoint = 1;
    float _settledPixelsPerPoint = 1;
    int _framesSinceResize;
    long _pixels;
    int _awaited;
    int _lastScene;
    int _openScene;
    long _openedInFrame;
    long _frameBegan = Stopwatch.GetTimestamp();
    bool _wereLeaving;
    bool _hasReleased;

    /// <param name="content">The content folder.</param>
    /// <param name="pixelsPerPoint">The real pixels per point of the screen that is about to open, or null without a screen.</param>
    /// <param name="throwsErrors">Whether a missing picture throws an exception, so that a test fails.</param>
    internal Art(Folder content, float? pixelsPerPoint = null, bool throwsErrors = false)
    {
        _content = content;
        _throwsErrors = throwsErrors;
        _leaves = RemoveIfUnused;
        _hasScreen = pixelsPerPoint is not null;
        _pixelsPerPoint = _settledPixelsPerPoint = pixelsPerPoint ?? 1;
    }

    internal long Frame { get; private set; }

    /// <summary>Whether pictures or glyphs are still being rasterized or uploaded.</summary>
    public bool IsRasterizing => _awaited > 0 || IsRasterizingGlyphs;

    /// <summary>Whether glyphs are still being rasterized or uploaded.</summary>
    public bool IsRasterizingGlyphs => Glyphs is { Awaited: > 0 };

    /// <summary>
    /// Whether all finished pictures and glyphs are uploaded in one frame, however long that takes. For times when nothing is shown before
    /// they are complete.
    /// </summary>
    public bool UploadsInOneFrame { get; set; }

    /// <summary>
    /// Whether a physics world is active, as in a match. Pictures aren't moved between texture pages then, because moving them makes a
    /// frame longer.
    /// </summary>
    internal bool IsInPlay { get; set; }

    /// <summary>The rasterized glyphs, which share the texture pages with the pictures. Null without a screen.</summary>
    internal GlyphImages? Glyphs { get; private set; }

    /// <summary>
    /// The picture with this name. If it is missing, a test fails; the game logs an error once and shows a conspicuous placeholder.
    /// </summary>
    public Picture this[string name]
    {
        get
        {
            if (!_pictures.TryGetValue(name, out var picture)) _pictures.Add(name, picture = Open(name));
            return picture;
        }
    }

    /// <summary>Whether there is a picture with this name.</summary>
    public bool Has(string name) => HasFile($"{name}.svg");

    /// <summary>Whether a pack or the art folder contains this file, such as a scenery's "courts/harbour/scene.json".</summary>
    public bool HasFile(string file) => FindInPacks(file) is not null || _content.Has(Root + file);

    /// <summary>Reads a file from a pack or the art folder. Returns null if neither has it.</summary>
    public byte[]? ReadFile(string file) => FindInPacks(file) ?? _content.ReadBytes(Root + file);

    /// <summary>
    /// Adds a pack, whose pictures replace those with the same names. Pictures that are already on the screen stay as they are.
    /// </summary>
    public void Add(ArtPack pack)
    {
        _packs.Add(pack);
        Renew(pack);
    }

    /// <summary>
    /// Removes a pack, so that the pictures that it replaced are used again. Pictures that are already on the screen stay as they are.
    /// </summary>
    public void Remove(ArtPack pack)
    {
        _packs.Remove(pack);
        Renew(pack);
    }

    /// <summary>
    /// Prepares all pictures in a folder for drawing. Those that a scene loads while it is prepared stay in memory as long as the scene
    /// does. All others are removed half a minute after they were last used, or earlier if another scene opens or there are too many.
    /// </summary>
    public ArtLoad Load(string folder)
    {
        var pictures = _content.List(Root + folder, "*.svg").Select(static file => file[Root.Length..])
            .Union(_packs.SelectMany(static pack => pack.Names).Where(file =>
                file.StartsWith($"{folder}/", StringComparison.Ordinal) && IsPicture(file)))
            .Select(file => this[file[..^".svg".Length]])
            .ToArray();
        if (pictures.Length == 0) Tell($"There is no art in \"{folder}\".");
        return Load(pictures);
    }

    /// <summary>Prepares pictures for drawing at this scale.</summary>
    public ArtLoad Load(IEnumerable<Picture> pictures, float scale = 1)
    {
        var load = new ArtLoad(this, [.. pictures], scale);
        foreach (var picture in load.Pictures)
        {
            picture.LoadedIn = Frame;
            if (_lastScene > _openScene) picture.NeededBy = _lastScene;
        }
        // The first check starts the rasterizing.
        _ = load.IsDone;
        return load;
    }

    /// <summary>
    /// Rasterizes the pictures and glyphs of a part of the interface that is still hidden, in the size in which it will show them. The work
    /// is spread over several frames, and the pictures stay in memory as long as the open scene does.
    /// </summary>
    public IEnumerator<Wait> Rehearse(SceneObject part)
    {
        if (_pages is null) yield break;
        var painter = new Painter { IsRehearsal = true };
        var visuals = new List<Visual>();
        part.CollectBelow(visuals);
        var start = Stopwatch.GetTimestamp();
        foreach (var visual in visuals)
        {
            if (Stopwatch.GetElapsedTime(start) > RehearsalTime)
            {
                yield return Wait.NextFrame;
                start = Stopwatch.GetTimestamp();
            }
            if (visual is not (Sprite or Label) || !visual.IsAlive() || !visual.IsActiveInHierarchy) continue;
            painter.Begin();
            painter.Begin(Pass.OnScreen(visual.Host.View, Matrix3x2.CreateTranslation(View.Size / 2)));
            visual.Area = visual.Object.Find<Area>();
            visual.Paint(painter);
            if (visual is Sprite { Picture: { } picture }) picture.NeededBy = Math.Max(picture.NeededBy, _openScene);
        }
    }

    /// <summary>Creates a picture from a PNG, JPEG, WebP or SVG file anywhere on the disk.</summary>
    public Picture FromFile(string path)
    {
        try
        {
            return FromBytes(File.ReadAllBytes(path), path);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return Missing(path, error.Message);
        }
    }

    /// <summary>Creates a picture from the bytes of a PNG, JPEG, WebP or SVG file. The file may come from outside the game.</summary>
    public Picture FromBytes(byte[] file, string name = "photo")
    {
        if (file is [(byte)'<', ..]) return FromDrawing(file, name);
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec is null) return Missing(name, "it isn't a picture");
        if ((long)codec.Info.Width * codec.Info.Height > MaxPhotoPixels) return Missing(name, "it is too large");
        // Cameras save portrait photos as landscape ones, with a note that they must be rotated.
        var isTurned = codec.EncodedOrigin >= SKEncodedOrigin.LeftTop;
        var size = isTurned ? new Vector2(codec.Info.Height, codec.Info.Width) : new(codec.Info.Width, codec.Info.Height);
        size *= Math.Min(1, LongestPhotoSide / Math.Max(size.X, size.Y));
        return new Picture(this, name, size, new PixelArtwork(size, () => SKImage.FromEncodedData(file)));
    }

    /// <summary>Creates a picture from pixels that the game has generated.</summary>
    public Picture FromPixels(PixelBuffer pixels, string name = "pixels")
    {
        var size = new Vector2(pixels.Width, pixels.Height);
        var info = Raster.Info(pixels.Width, pixels.Height);
        return new Picture(this, name, size, new PixelArtwork(size, () => SKImage.FromPixelCopy(info, pixels.Pixels)));
    }

    /// <summary>
    /// Sets the texture pages for the pictures, and the real pixels per point of the screen. Until this is called, nothing can be drawn.
    /// </summary>
    internal void ShowOn(ITexturePages pages, float pixelsPerPoint)
    {
        if (_pages != pages)
        {
            _pages = pages;
            _hasScreen = true;
            _settledPixelsPerPoint = pixelsPerPoint;
            Glyphs = new GlyphImages(pages, _workers);
        }
        if (pixelsPerPoint == _pixelsPerPoint) return;
        _pixelsPerPoint = pixelsPerPoint;
        _framesSinceResize = 0;
    }

    /// <summary>Called when a scene is being prepared that will replace the open one.</summary>
    /// <returns>The scene's number.</returns>
    internal int PrepareScene() => ++_lastScene;

    /// <summary>
    /// Called when the scene with this number has opened. Pictures that only earlier scenes needed can be removed from now on.
    /// </summary>
    internal void OpenScene(int number) => (_openScene, _openedInFrame) = (number, Frame);

    /// <summary>Uploads finished pictures and glyphs to the graphics card, as many as the time limit allows.</summary>
    internal void BeginFrame()
    {
        Frame++;
        // While the player resizes the window, its size changes in each frame, so wait until it is stable.
        var isResized = _framesSinceResize++ == 10 && _settledPixelsPerPoint != _pixelsPerPoint;
        if (isResized) _settledPixelsPerPoint = _pixelsPerPoint;
        if (_pages is null) return;
        var start = Stopwatch.GetTimestamp();
        var uploadTime = Stopwatch.GetElapsedTime(_frameBegan, start) / PartOfFrame;
        if (uploadTime < UploadTime) uploadTime = UploadTime;
        if (UploadsInOneFrame) uploadTime = TimeSpan.MaxValue;
        _frameBegan = start;
        Glyphs!.BeginFrame(uploadTime);
        if (isResized) Resize();

        start = Stopwatch.GetTimestamp();
        while (_finished.TryDequeue(out var finished))
        {
            var (rasterizedPicture, bitmap) = finished;
            _awaited--;
            rasterizedPicture.Region = _pages.Add(bitmap);
            rasterizedPicture.Pixels = bitmap.Width * bitmap.Height;
            bitmap.Dispose();
            rasterizedPicture.LastFrame = Frame;
            _rasterized.Add(rasterizedPicture);
            _pixels += rasterizedPicture.Pixels;
            if (Stopwatch.GetElapsedTime(start) > uploadTime) break;
        }
        if (Frame % TidyingEvery == 0) Tidy();
    }

    /// <summary>
    /// Returns the pixels per point at which to rasterize a picture of this size that is drawn with <paramref name="pixelsPerPoint"/>.
    /// </summary>
    internal float DensityFor(float pixelsPerPoint, Vector2 size)
    {
        var zoom = pixelsPerPoint / _pixelsPerPoint;
        // A picture that is scaled to almost nothing will probably grow to its own size, so prepare it for that.
        if (zoom < Zooms[0] / 2) zoom = 1;
        var step = 0;
        // Accept a resolution that is up to 3% too low: the difference can't be seen.
        while (step < Zooms.Length - 1 && Zooms[step] < zoom * 0.97f) step++;
        return Math.Min(Zooms[step] * _settledPixelsPerPoint, LongestSide / Math.Max(size.X, size.Y));
    }

    /// <summary>Starts to rasterize a picture in the given size, if there is a screen to show it on.</summary>
    internal void Order(RasterizedPicture rasterizedPicture)
    {
        if (!_hasScreen) return;
        rasterizedPicture.IsOrdered = true;
        rasterizedPicture.Screen = _settledPixelsPerPoint;
        _awaited++;
        _workers.StartNew(() => _finished.Enqueue((rasterizedPicture, Draw(rasterizedPicture.Picture, rasterizedPicture.Density))));
    }

    internal bool TryPrepare(Picture picture, float scale) => !_hasScreen || picture.RegionFor(_pixelsPerPoint * scale).IsDrawable;

    static bool IsPicture(string file) => file.EndsWith(".svg", StringComparison.Ordinal);

    /// <summary>Returns a file from the packs, or null. The pack that was added last takes precedence.</summary>
    byte[]? FindInPacks(string file)
    {
        for (var i = _packs.Count - 1; i >= 0; i--)
            if (_packs[i].Find(file) is { } found)
                return found;
        return null;
    }

    Func<Stream> FindSource(string file)
    {
        if (FindInPacks(file) is { } bytes) return () => new MemoryStream(bytes);
        var path = _content.PathOf(Root + file);
        return () => File.OpenRead(path);
    }

    void Renew(ArtPack pack)
    {
        foreach (var file in pack.Names)
            if (IsPicture(file))
                _pictures.Remove(file[..^".svg".Length]);
    }

    Picture FromDrawing(byte[] file, string name)
    {
        try
        {
            ArtPack.Check(name, file);
            return Open(name, () => new MemoryStream(file));
        }
        catch (Exception error) when (error is InvalidDataException or FormatException or ArgumentException)
        {
            return Missing(name, error.Message);
        }
    }

    Picture Open(string name)
    {
        try
        {
            return Open(name, FindSource($"{name}.svg"));
        }
        catch (Exception error)
            when (error is IOException or UnauthorizedAccessException or XmlException or FormatException or ArgumentException)
        {
            Tell(Complaint(name, error.Message), error);
            return StandIn(name);
        }
    }

    Picture Open(string name, Func<Stream> open)
    {
        using var file = open();
        using var reader = XmlReader.Create(file, new XmlReaderSettings { DtdProcessing = DtdProcessing.Ignore });
        reader.MoveToContent();
        if (Numbers("viewBox") is not [0, 0, > 0 and var width, > 0 and var height])
            throw new FormatException("its viewBox must start at 0 0 and have a size");
        var size = new Vector2(width, height);
        return new Picture(this, name, size, new SvgArtwork(open))
        {
            Pivot = Numbers("data-pivot") is [var x, var y] ? new(x, height - y) : size / 2,
            Slice = Numbers("data-slice") is [var left, var top, var right, var bottom] ? new(left, top, right, bottom) : default,
        };

        float[] Numbers(string attribute) =>
            [.. (reader.GetAttribute(attribute) ?? "").Split([' ', ','], StringSplitOptions.RemoveEmptyEntries)
                .Select(static number => float.Parse(number, CultureInfo.InvariantCulture))];
    }

    /// <summary>
    /// Returns the placeholder for a file from outside the game. The error is only logged, even in tests, because such a file can contain
    /// anything.
    /// </summary>
    Picture Missing(string name, string reason)
    {
        Log.Error(Complaint(name, reason));
        return StandIn(name);
    }

    void Tell(string error, Exception? cause = null)
    {
        if (_throwsErrors) throw new InvalidOperationException(error, cause);
        Log.Error(error);
    }

    static string Complaint(string name, string reason) => $"The picture \"{name}\" can't be shown: {reason}";

    Picture StandIn(string name) => new(this, name, MissingArtwork.Size, new MissingArtwork());

    static SKBitmap Draw(Picture picture, float density)
    {
        var (width, height) = PixelSize(picture, density);
        try
        {
            return Raster.Draw(width, height, canvas =>
            {
                canvas.Scale(width / picture.Size.X, height / picture.Size.Y);
                picture.Artwork.Draw(canvas);
            });
        }
        catch (Exception error)
        {
            Log.Error($"The picture \"{picture.Name}\" can't be drawn: {error.Message}");
            return Raster.Draw(width, height, canvas =>
            {
                canvas.Scale(width / MissingArtwork.Size.X, height / MissingArtwork.Size.Y);
                new MissingArtwork().Draw(canvas);
            });
        }
    }

    /// <summary>
    /// Returns the size in whole pixels. The picture is stretched by less than a pixel to fit it, so that all its edges are sharp.
    /// </summary>
    static (int Width, int Height) PixelSize(Picture picture, float density) => (
        Math.Max(1, (int)MathF.Round(picture.Size.X * density)),
        Math.Max(1, (int)MathF.Round(picture.Size.Y * density)));

    /// <summary>
    /// Called when the window has a new size. Rasterizes the scene's hidden pictures again, or they would be blurred when they appear.
    /// Visible ones are rasterized again when they are drawn.
    /// </summary>
    void Resize()
    {
        Glyphs!.BeginRound();
        foreach (var picture in _pictures.Values)
            if (picture.NeededBy >= _openScene && !picture.WasSeenSince(Frame - 2))
                picture.RegionFor(_pixelsPerPoint);
    }

    void Tidy()
    {
        // Begin with the pictures that have been unused for the longest time.
        _rasterized.Sort(static (a, b) => a.LastFrame.CompareTo(b.LastFrame));
        var areLeaving = _rasterized.RemoveAll(_leaves) > 0;
        // Return the freed memory to the system once no more pictures are being removed, and again after the graphics driver has released
        // their textures.
        if (_wereLeaving && !areLeaving || _hasReleased) _workers.StartNew(SystemMemory.GiveBackTheRest);
        _wereLeaving = areLeaving;
        _hasReleased = !IsInPlay && _pages!.ReleaseDriverMemory();
        if (!IsInPlay && _pages!.Gather(_rasterized.Concat(Glyphs!.All))) Glyphs.Invalidate();
    }

    /// <summary>Removes a rasterized picture if it isn't needed any more in this size. Returns whether it was removed.</summary>
    bool RemoveIfUnused(RasterizedPicture rasterizedPicture)
    {
        var unseen = Frame - rasterizedPicture.LastFrame;
        var isDue = unseen > (rasterizedPicture.Screen == _settledPixelsPerPoint ? OtherSizeStays : 2)
            && rasterizedPicture.Picture.WasSeenSince(rasterizedPicture.LastFrame + 1)
            || rasterizedPicture.Picture.NeededBy < _openScene && (
                unseen > UnseenStays
                || rasterizedPicture.LastFrame <= _openedInFrame && Frame > _openedInFrame + TidyingEvery
                || unseen > 2 && Frame > rasterizedPicture.Picture.LoadedIn + LoadedStays
                    && _pixels > MaxScreens * View.Size.X * View.Size.Y * _settledPixelsPerPoint * _settledPixelsPerPoint);
        if (!isDue) return false;
        _pages!.Remove(rasterizedPicture.Region);
        _pixels -= rasterizedPicture.Pixels;
        rasterizedPicture.Picture.Remove(rasterizedPicture);
        return true;
    }
}

/// <summary>Pictures that are being prepared for drawing.</summary>
public sealed class ArtLoad : IPending
{
    readonly Art _art;
    readonly Picture[] _pictures;
    readonly float _scale;

    internal ArtLoad(Art art, Picture[] pictures, float scale)
    {
        _art = art;
        _pictures = pictures;
        _scale = scale;
    }

    public IReadOnlyList<Picture> Pictures => _pictures;

    public bool IsDone
    {
        get
        {
            // TryPrepare also starts the rasterizing, so call it for all pictures.
            var isDone = true;
            foreach (var picture in _pictures) isDone &= _art.TryPrepare(picture, _scale);
            return isDone;
        }
    }
}
