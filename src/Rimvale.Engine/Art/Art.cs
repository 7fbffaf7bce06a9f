using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using System.Xml;
using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>
/// The game's pictures, by name: "kit/button-main" is content/art/kit/button-main.svg, unless a pack has a newer one. Worker threads draw
/// them in the size in which they are seen, and the frame loop hands a few of them a frame to the graphics card.
/// </summary>
public sealed class Art
{
    const string Root = "art/";

    /// <summary>The longest side of a picture on the texture pages.</summary>
    const int LongestSide = 4000;

    /// <summary>How many screens full of pixels all pictures may have together before those go that weren't seen for longest.</summary>
    const int MostScreens = 12;

    // In frames.
    const int TidyingEvery = 32;
    const int OtherSizeStays = 2 * 60;
    const int UnseenStays = 30 * 60;
    const int LoadedStays = 10 * 60;

    // Photos come from players, whose cameras know no limits.
    const int MostPhotoPixels = 100_000_000;
    const float LongestPhotoSide = 1024;

    /// <summary>How long new pictures and letters may hold a frame up each. Where frames take long anyway, it is a part of that, or they would come by and by.</summary>
    static readonly TimeSpan UploadTime = TimeSpan.FromMilliseconds(3);
    const int PartOfFrame = 6;
    static readonly TimeSpan RehearsalTime = TimeSpan.FromMilliseconds(2);

    // Drawn larger or smaller than one to one, pictures come in these sizes, so that a growing one isn't drawn anew each frame.
    static readonly float[] Zooms = [0.125f, 0.25f, 0.5f, 1, 1.25f, 1.5f, 2, 2.5f, 3, 4, 5, 6, 8, 12, 16];

    readonly Folder _content;
    readonly bool _throwsErrors;
    readonly List<ArtPack> _packs = [];
    readonly Dictionary<string, Picture> _pictures = [];
    readonly List<RasterizedPicture> _prints = [];
    readonly Predicate<RasterizedPicture> _leaves;
    readonly ConcurrentQueue<(RasterizedPicture Print, SKBitmap Bitmap)> _finished = [];
    // One core stays with the frame loop.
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
    bool _hasLetGo;

    /// <param name="content">The content folder.</param>
    /// <param name="pixelsPerPoint">How many real pixels a point will have on the screen that is about to open, if one is.</param>
    /// <param name="throwsErrors">Whether a name without a picture is an error that ends a test.</param>
    internal Art(Folder content, float? pixelsPerPoint = null, bool throwsErrors = false)
    {
        _content = content;
        _throwsErrors = throwsErrors;
        _leaves = Leaves;
        _hasScreen = pixelsPerPoint is not null;
        _pixelsPerPoint = _settledPixelsPerPoint = pixelsPerPoint ?? 1;
    }

    internal long Frame { get; private set; }

    /// <summary>Whether pictures or letters are on their way to the screen.</summary>
    public bool IsRasterizing => _awaited > 0 || IsRasterizingGlyphs;

    /// <summary>Whether letters are.</summary>
    public bool IsRasterizingGlyphs => Glyphs is { Awaited: > 0 };

    /// <summary>Whether there is nothing to see before all pictures and letters are there. Then they all may come in one frame, however long that takes.</summary>
    public bool UploadsInOneFrame { get; set; }

    /// <summary>Whether something is being played, so that no frame may take longer. The pages are brought in order another time.</summary>
    internal bool IsInPlay { get; set; }

    /// <summary>The letters, which share the pages with the pictures. There are none without a screen.</summary>
    internal GlyphImages? Glyphs { get; private set; }

    /// <summary>
    /// The picture of this name. When there is none, a test fails; a game logs it once, and what stands in can't be overlooked.
    /// </summary>
    public Picture this[string name]
    {
        get
        {
            if (!_pictures.TryGetValue(name, out var picture)) _pictures.Add(name, picture = Open(name));
            return picture;
        }
    }

    /// <summary>Whether there is a picture of this name.</summary>
    public bool Has(string name) => HasFile($"{name}.svg");

    /// <summary>Whether there is a file among the pictures, such as a scenery's "courts/harbour/scene.json".</summary>
    public bool HasFile(string file) => FindInPacks(file) is not null || _content.Has(Root + file);

    /// <summary>Reads a file among the pictures, or answers null when there is none.</summary>
    public byte[]? ReadFile(string file) => FindInPacks(file) ?? _content.ReadBytes(Root + file);

    /// <summary>Shows a pack's pictures from now on in place of those of the same names. What is on the screen stays as it is.</summary>
    public void Add(ArtPack pack)
    {
        _packs.Add(pack);
        Renew(pack);
    }

    /// <summary>Shows again what a pack's pictures took the place of. What is on the screen stays as it is.</summary>
    public void Remove(ArtPack pack)
    {
        _packs.Remove(pack);
        Renew(pack);
    }

    /// <summary>
    /// Gets everything in a folder ready to be drawn. What a scene loads while it is prepared stays as long as the scene does; all
    /// other pictures leave half a minute after they were last seen.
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

    /// <summary>Gets pictures ready to be drawn, as large as the scale makes them.</summary>
    public ArtLoad Load(IEnumerable<Picture> pictures, float scale = 1)
    {
        var load = new ArtLoad(this, [.. pictures], scale);
        foreach (var picture in load.Pictures)
        {
            picture.LoadedIn = Frame;
            if (_lastScene > _openScene) picture.NeededBy = _lastScene;
        }
        // The first question whether they are there gets them drawn.
        _ = load.IsDone;
        return load;
    }

    /// <summary>
    /// Has the pictures and letters drawn that a part of the interface shows, as large as it shows them, though nobody sees it yet. It takes its
    /// time, so that the game goes on, and the pictures stay as long as the open scene does.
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

    /// <summary>A picture of a PNG, JPEG or WebP file that lies anywhere, such as a player's photo.</summary>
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

    /// <summary>A picture of the bytes of a PNG, JPEG, WebP or SVG file. They may come from elsewhere.</summary>
    public Picture FromBytes(byte[] file, string name = "photo")
    {
        if (file is [(byte)'<', ..]) return FromDrawing(file, name);
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec is null) return Missing(name, "it is no picture");
        if ((long)codec.Info.Width * codec.Info.Height > MostPhotoPixels) return Missing(name, "it is too large");
        // Cameras write lying pictures and note that they stand.
        var isTurned = codec.EncodedOrigin >= SKEncodedOrigin.LeftTop;
        var size = isTurned ? new Vector2(codec.Info.Height, codec.Info.Width) : new(codec.Info.Width, codec.Info.Height);
        size *= Math.Min(1, LongestPhotoSide / Math.Max(size.X, size.Y));
        return new Picture(this, name, size, new PixelArtwork(size, () => SKImage.FromEncodedData(file)));
    }

    /// <summary>A picture of pixels that the game made.</summary>
    public Picture FromPixels(PixelBuffer pixels, string name = "pixels")
    {
        var size = new Vector2(pixels.Width, pixels.Height);
        var info = Raster.Info(pixels.Width, pixels.Height);
        return new Picture(this, name, size, new PixelArtwork(size, () => SKImage.FromPixelCopy(info, pixels.Pixels)));
    }

    /// <summary>Tells where pictures go, and how many real pixels a point of the screen has. Without this, nothing is drawn.</summary>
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

    /// <summary>A scene is being prepared that will take the place of the open one.</summary>
    /// <returns>Its number.</returns>
    internal int PrepareScene() => ++_lastScene;

    /// <summary>The scene of this number opened. What only earlier ones needed may go.</summary>
    internal void OpenScene(int number) => (_openScene, _openedInFrame) = (number, Frame);

    /// <summary>Hands finished pictures to the graphics card, as many as there is time for.</summary>
    internal void BeginFrame()
    {
        Frame++;
        // While a window is being dragged larger, each frame has another size.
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
            _prints.Add(rasterizedPicture);
            _pixels += rasterizedPicture.Pixels;
            if (Stopwatch.GetElapsedTime(start) > uploadTime) break;
        }
        if (Frame % TidyingEvery == 0) Tidy();
    }

    /// <summary>The pixels a point in which a picture is kept that is drawn with so many.</summary>
    internal float DensityFor(float pixelsPerPoint, Vector2 size)
    {
        var zoom = pixelsPerPoint / _pixelsPerPoint;
        // What is squeezed to nothing is likely to grow to its own size.
        if (zoom < Zooms[0] / 2) zoom = 1;
        var step = 0;
        // A hair too few pixels can't be seen.
        while (step < Zooms.Length - 1 && Zooms[step] < zoom * 0.97f) step++;
        return Math.Min(Zooms[step] * _settledPixelsPerPoint, LongestSide / Math.Max(size.X, size.Y));
    }

    /// <summary>Has a picture drawn in a size, if there is a screen to show it on.</summary>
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

    /// <summary>What came last counts.</summary>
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

    /// <summary>Players' files may be anything, and are no error of the game's.</summary>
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

    /// <summary>The nearest whole numbers: stretched by less than a pixel, a picture has sharp edges all around.</summary>
    static (int Width, int Height) PixelSize(Picture picture, float density) => (
        Math.Max(1, (int)MathF.Round(picture.Size.X * density)),
        Math.Max(1, (int)MathF.Round(picture.Size.Y * density)));

    /// <summary>Has what the scene needs drawn in the new size, also what isn't seen now, or it would be soft when it comes up.</summary>
    void Resize()
    {
        Glyphs!.BeginRound();
        foreach (var picture in _pictures.Values)
            if (picture.NeededBy >= _openScene && !picture.WasSeenSince(Frame - 2))
                picture.RegionFor(_pixelsPerPoint);
    }

    void Tidy()
    {
        // Those that weren't seen for longest are asked first.
        _prints.Sort(static (a, b) => a.LastFrame.CompareTo(b.LastFrame));
        var areLeaving = _prints.RemoveAll(_leaves) > 0;
        // Once, after the last of them left, and again when the graphics card has let go of them.
        if (_wereLeaving && !areLeaving || _hasLetGo) _workers.StartNew(SystemMemory.GiveBackTheRest);
        _wereLeaving = areLeaving;
        _hasLetGo = !IsInPlay && _pages!.LetGo();
        if (!IsInPlay && _pages!.Gather(_prints.Concat(Glyphs!.All))) Glyphs.Moved();
    }

    /// <summary>Whether a picture isn't needed any more in this size. If so, it is gone.</summary>
    bool Leaves(RasterizedPicture rasterizedPicture)
    {
        var unseen = Frame - rasterizedPicture.LastFrame;
        var isDue = unseen > (rasterizedPicture.Screen == _settledPixelsPerPoint ? OtherSizeStays : 2)
            && rasterizedPicture.Picture.WasSeenSince(rasterizedPicture.LastFrame + 1)
            || rasterizedPicture.Picture.NeededBy < _openScene && (
                unseen > UnseenStays
                || rasterizedPicture.LastFrame <= _openedInFrame && Frame > _openedInFrame + TidyingEvery
                || unseen > 2 && Frame > rasterizedPicture.Picture.LoadedIn + LoadedStays
                    && _pixels > MostScreens * View.Size.X * View.Size.Y * _settledPixelsPerPoint * _settledPixelsPerPoint);
        if (!isDue) return false;
        _pages!.Remove(rasterizedPicture.Region);
        _pixels -= rasterizedPicture.Pixels;
        rasterizedPicture.Picture.Remove(rasterizedPicture);
        return true;
    }
}

/// <summary>Pictures that are being made ready.</summary>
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
            // Asking for a picture is what gets it drawn, so all of them are asked.
            var isDone = true;
            foreach (var picture in _pictures) isDone &= _art.TryPrepare(picture, _scale);
            return isDone;
        }
    }
}
