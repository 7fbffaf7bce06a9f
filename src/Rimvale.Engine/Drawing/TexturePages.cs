using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;
using SkiaSharp;
using Vector2 = System.Numerics.Vector2;

namespace Rimvale.Engine;

/// <summary>
/// The texture pages of the graphics card. Most pictures share square pages, which are created and removed as needed. A large picture has a
/// page of its own, and so does a camera's image.
/// </summary>
sealed class TexturePages(GraphicsDevice device) : ITexturePages, IDisposable
{
    /// <summary>The page number of <see cref="Region.White"/>, which is on every shared page.</summary>
    public const int Any = int.MaxValue;

    /// <summary>The texture coordinate of a white pixel on every shared page, along both axes.</summary>
    public const float White = WhiteSize / 2f / Size;

    /// <summary>The first page number for pages with a single picture. Shared pages have lower numbers.</summary>
    public const int FirstOwn = 1 << 16;

    /// <summary>The side of a shared page, in pixels. A small page is soon empty again, so that its memory can be freed.</summary>
    const int Size = 2048;

    /// <summary>The size of a pixel on a shared page, in texture coordinates.</summary>
    public const float Pixel = 1f / Size;

    /// <summary>The width of the transparent border around each picture, in pixels.</summary>
    public const int Border = 1;

    /// <summary>The maximum number of pixels of a picture on a shared page. Larger ones would leave much of the page empty.</summary>
    const int MaxShared = Size * Size / 8;

    /// <summary>The maximum side of a texture, in pixels. All graphics cards of the last fifteen years support it.</summary>
    const int Longest = 4096;

    const int WhiteSize = 4;

    /// <summary>The maximum share of a page that densely packed pictures can cover.</summary>
    const float MaxPacked = 0.9f;

    /// <summary>The number of drawing jobs that <see cref="ReleaseDriverMemory"/> starts in each attempt.</summary>
    const int Places = 24;

    /// <summary>The width and height of the textures that the jobs of <see cref="ReleaseDriverMemory"/> draw to, in pixels.</summary>
    const int PlaceSize = 512;

    /// <summary>
    /// How many layers the first job of <see cref="ReleaseDriverMemory"/> draws, to keep the software renderer busy. Each further attempt
    /// doubles the number, up to <see cref="LongestWork"/>.
    /// </summary>
    const int LongWork = 96;
    const int LongestWork = 4 * LongWork;

    /// <summary><see cref="ReleaseDriverMemory"/> only acts if at least this many bytes of textures have been removed.</summary>
    const long Much = 16 << 20;

    static readonly bool IsSoftware = GraphicsAdapter.DefaultAdapter.Description.Contains("llvmpipe", StringComparison.Ordinal);

    // Removed pages leave a null entry, so that the others keep their numbers.
    readonly List<Page?> _shared = [];
    readonly List<Texture2D?> _own = [];

    // Empty pages, to which Gather is about to move pictures.
    readonly Stack<RenderTarget2D> _spare = [];

    // The bytes of removed textures that a software renderer may still keep in memory: now, and at the last call of ReleaseDriverMemory.
    long _gone;
    long _goneBefore;

    // The buffer for uploads, which are made in strips.
    readonly byte[] _strip = new byte[1 << 18];

    public Texture2D this[int page] =>
        page == Any ? (_shared.Find(static it => it is not null) ?? AddPage()).Texture
        : page >= FirstOwn ? _own[page - FirstOwn]!
        : _shared[page]!.Texture;

    /// <summary>The memory of all pages on the graphics card, in bytes.</summary>
    public long Bytes =>
        _shared.Sum(static it => it is null ? 0 : BytesOf(it.Texture)) + _own.Sum(static it => it is null ? 0 : BytesOf(it))
        + _spare.Sum(BytesOf);

    public Region Add(SKBitmap picture)
    {
        var width = picture.Width + 2 * Border;
        var height = picture.Height + 2 * Border;
        if (Math.Max(width, height) > Longest)
            throw new ArgumentException($"{picture.Width} × {picture.Height} pixels are too many for a texture page.", nameof(picture));

        if (width * height > MaxShared || Math.Max(width, height) > Size)
        {
            var texture = new Texture2D(device, width, height);
            Upload(texture, picture, 0, 0);
            return AddOwn(texture);
        }
        if (FindRoom(width, height) is not var (page, left, top))
        {
            page = AddPage();
            (left, top) = page.Shelves.Add(width, height)!.Value;
        }
        Upload(page.Texture, picture, left, top);
        page.Count++;
        return RegionOf(page, new(left, top, width, height));
    }

    public void Remove(Region region)
    {
        if (!region.IsDrawable) return;
        if (region.Page >= FirstOwn)
        {
            End(_own[region.Page - FirstOwn]!);
            _own[region.Page - FirstOwn] = null;
            return;
        }
        var page = _shared[region.Page]!;
        var place = PlaceOf(region);
        page.Shelves.Remove(place.X, place.Y);
        if (--page.Count > 0) return;
        End(page.Texture);
        _shared[region.Page] = null;
    }

    public bool Gather(IEnumerable<IOnPage> all)
    {
        var pages = all.Where(static it => it.Region is { IsDrawable: true, Page: < FirstOwn }).GroupBy(static it => it.Region.Page)
            .OrderBy(static page => page.Sum(static it => PixelsOf(PlaceOf(it.Region)))).ToArray();
        // Look for pages whose contents fit on one page less. Try the two emptiest pages first, then the three emptiest, and so on.
        for (var count = 2; count <= pages.Length; count++)
        {
            IOnPage[] things = [.. pages.Take(count).SelectMany(static page => page)];
            if (Pack(things, count - 1) is not var (shelves, moves)) continue;
            // A software renderer takes long to create a page, so create only one per call.
            if (_spare.Count < shelves.Length)
            {
                _spare.Push(MakePage());
                return false;
            }
            Move(things, shelves, moves);
            foreach (var page in pages.Take(count))
            {
                End(_shared[page.Key]!.Texture);
                _shared[page.Key] = null;
            }
            return true;
        }
        while (_spare.TryPop(out var page)) End(page);
        return false;
    }

    /// <summary>Finds space for everything on this many new pages. Returns null if it doesn't fit.</summary>
    static (ShelfPacker[] Shelves, (Rectangle From, int Page, Rectangle To)[] Moves)? Pack(IOnPage[] things, int pages)
    {
        var from = Array.ConvertAll(things, static it => PlaceOf(it.Region));
        if (from.Sum(PixelsOf) > pages * MaxPacked * Size * Size) return null;
        ShelfPacker[] shelves = [.. Enumerable.Range(0, pages).Select(static _ => NewShelves())];
        if (ShelfPacker.Pack(Array.ConvertAll(from, static it => (it.Width, it.Height)), shelves) is not { } places) return null;
        return (shelves, [.. from.Zip(places, static (it, to) => (it, to.Page, new Rectangle(to.Left, to.Top, it.Width, it.Height)))]);
    }

    void Move(IOnPage[] things, ShelfPacker[] shelves, (Rectangle From, int Page, Rectangle To)[] moves)
    {
        using var brush = new SpriteBatch(device);
        for (var number = 0; number < shelves.Length; number++)
        {
            var page = AddPage(shelves[number]);
            device.SetRenderTarget(page.Texture);
            brush.Begin(SpriteSortMode.Texture, BlendState.Opaque, SamplerState.PointClamp);
            for (var i = 0; i < things.Length; i++)
            {
                var (from, on, to) = moves[i];
                if (on != number) continue;
                brush.Draw(this[things[i].Region.Page], to, from, Microsoft.Xna.Framework.Color.White);
                things[i].Region = RegionOf(page, to);
                page.Count++;
            }
            brush.End();
        }
        device.SetRenderTarget(null);
    }

    /// <summary>
    /// Makes Mesa's software renderer release removed textures. It has slots for several drawing jobs, and each slot keeps the textures of
    /// its last job in memory until it is used again. After a match, that can be 90 MB. So this method starts many jobs at once: while the
    /// first one keeps the renderer busy, each of the others takes another slot. This makes the frame about 0.1 seconds longer, and more on
    /// a busy machine.
    /// </summary>
    public bool ReleaseDriverMemory()
    {
        // Do nothing yet if textures have been removed since the last call: MonoGame only deletes them a frame or two later.
        var isCalm = _gone == _goneBefore;
        _goneBefore = _gone;
        if (!IsSoftware || !isCalm || _gone < Much) return false;
        _gone = _goneBefore = 0;
        using var brush = new SpriteBatch(device);
        using var canvas = new RenderTarget2D(device, PlaceSize, PlaceSize);
        using var other = new RenderTarget2D(device, PlaceSize, PlaceSize);
        // The texture that all jobs draw. If they drew each other's targets, each job would wait for the one before, and reuse its slot.
        using var pixel = new Texture2D(device, 1, 1);
        using var first = new OcclusionQuery(device);
        var layers = LongWork;
        do
        {
            for (var i = 0; i < Places; i++)
            {
                device.SetRenderTarget(i % 2 == 0 ? canvas : other);
                brush.Begin();
                for (var layer = i == 0 ? layers : 1; layer > 0; layer--)
                    brush.Draw(pixel, canvas.Bounds, Microsoft.Xna.Framework.Color.White * 0.5f);
                brush.End();
                if (i > 0) continue;
                // Nothing is drawn during this query. It only serves to report when the first job is complete.
                first.Begin();
                first.End();
            }
            layers *= 2;
        }
        // If the first job is complete already, later jobs may have reused its slot. Try again with more work for the first one.
        while (first.IsComplete && layers <= LongestWork);
        // Wait for the last job, for a second at most. Otherwise the next frame would find all slots in use and get a new one, which would
        // keep its textures.
        using var last = new OcclusionQuery(device);
        last.Begin();
        last.End();
        for (var waited = 0; waited < 1000 && !last.IsComplete; waited++) Thread.Sleep(1);
        device.SetRenderTarget(null);
        return true;
    }

    /// <summary>Creates a page for a camera's image of this size, with a border.</summary>
    public Region AddPainted(int width, int height) => AddOwn(new RenderTarget2D(
        device, width + 2 * Border, height + 2 * Border, mipMap: false, SurfaceFormat.Color, DepthFormat.Depth24Stencil8));

    public RenderTarget2D Painted(int page) => (RenderTarget2D)this[page];

    public void Dispose()
    {
        foreach (var page in _shared) page?.Texture.Dispose();
        foreach (var texture in _own) texture?.Dispose();
        foreach (var page in _spare) page.Dispose();
    }

    Region RegionOf(Page page, Rectangle place) => new(
        _shared.IndexOf(page),
        (place.Left + Border) / (float)Size,
        (place.Top + Border) / (float)Size,
        (place.Right - Border) / (float)Size,
        (place.Bottom - Border) / (float)Size);

    /// <summary>Returns the pixels of a region, including its border.</summary>
    static Rectangle PlaceOf(Region region)
    {
        var (left, top) = ((int)MathF.Round(region.Left * Size) - Border, (int)MathF.Round(region.Top * Size) - Border);
        return new(left, top, (int)MathF.Round(region.Right * Size) + Border - left, (int)MathF.Round(region.Bottom * Size) + Border - top);
    }

    static int PixelsOf(Rectangle place) => place.Width * place.Height;

    void End(Texture2D texture)
    {
        _gone += BytesOf(texture);
        texture.Dispose();
    }

    static long BytesOf(Texture2D texture) => 4L * texture.Width * texture.Height;

    Region AddOwn(Texture2D texture)
    {
        var free = _own.IndexOf(null);
        if (free < 0)
        {
            free = _own.Count;
            _own.Add(null);
        }
        _own[free] = texture;
        var edge = new Vector2(Border / (float)texture.Width, Border / (float)texture.Height);
        return new Region(FirstOwn + free, edge.X, edge.Y, 1 - edge.X, 1 - edge.Y);
    }

    (Page Page, int Left, int Top)? FindRoom(int width, int height)
    {
        foreach (var page in _shared)
            if (page is not null && page.Shelves.Add(width, height) is var (left, top))
                return (page, left, top);
        return null;
    }

    static ShelfPacker NewShelves()
    {
        var shelfPacker = new ShelfPacker(Size);
        shelfPacker.Add(WhiteSize, WhiteSize);
        return shelfPacker;
    }

    /// <summary>Creates a page that can be drawn to, because pictures are moved between pages by drawing them.</summary>
    RenderTarget2D MakePage() =>
        new(device, Size, Size, mipMap: false, SurfaceFormat.Color, DepthFormat.None, 0, RenderTargetUsage.PreserveContents);

    Page AddPage(ShelfPacker? shelfPacker = null)
    {
        var page = new Page(_spare.TryPop(out var spare) ? spare : MakePage(), shelfPacker ?? NewShelves());
        var white = new byte[WhiteSize * WhiteSize * 4];
        Array.Fill(white, byte.MaxValue);
        page.Texture.SetData(0, new Rectangle(0, 0, WhiteSize, WhiteSize), white, 0, white.Length);
        var free = _shared.IndexOf(null);
        if (free < 0) _shared.Add(page);
        else _shared[free] = page;
        return page;
    }

    /// <summary>Uploads a picture with its transparent border, which clears pixels that removed pictures may have left there.</summary>
    void Upload(Texture2D texture, SKBitmap picture, int left, int top)
    {
        var pixels = picture.GetPixelSpan();
        var (width, height) = (picture.Width + 2 * Border, picture.Height + 2 * Border);
        var row = width * 4;
        for (var first = 0; first < height;)
        {
            var rows = Math.Min(height - first, _strip.Length / row);
            var strip = _strip.AsSpan(0, rows * row);
            for (var y = 0; y < rows; y++)
            {
                var line = strip.Slice(y * row, row);
                var from = first + y - Border;
                if (from < 0 || from >= picture.Height)
                {
                    line.Clear();
                    continue;
                }
                line[..(Border * 4)].Clear();
                line[^(Border * 4)..].Clear();
                pixels.Slice(from * picture.RowBytes, picture.Width * 4).CopyTo(line[(Border * 4)..]);
            }
            texture.SetData(0, new Rectangle(left, top + first, width, rows), _strip, 0, strip.Length);
            first += rows;
        }
    }

    sealed record Page(RenderTarget2D Texture, ShelfPacker Shelves)
    {
        /// <summary>The number of pictures and glyphs on the page.</summary>
        public int Count { get; set; }
    }
}
