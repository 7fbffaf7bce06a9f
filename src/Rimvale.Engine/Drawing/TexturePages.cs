using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;
using SkiaSharp;
using Vector2 = System.Numerics.Vector2;

namespace Rimvale.Engine;

/// <summary>
/// The pages themselves. Most pictures share square textures, which come and go with what is on them; a large picture has a
/// texture of its own, and so does what a camera paints.
/// </summary>
sealed class TexturePages(GraphicsDevice device) : ITexturePages, IDisposable
{
    /// <summary>The page of what is on every shared page.</summary>
    public const int Any = int.MaxValue;

    /// <summary>Where a shared page is white, along both axes.</summary>
    public const float White = WhiteSize / 2f / Size;

    /// <summary>The numbers of the pages that hold one picture only begin here.</summary>
    public const int FirstOwn = 1 << 16;

    /// <summary>Small enough that a page is soon full, and soon empty again.</summary>
    const int Size = 2048;

    /// <summary>How large a pixel is on a shared page.</summary>
    public const float Pixel = 1f / Size;

    /// <summary>The clear pixels around each picture.</summary>
    public const int Border = 1;

    /// <summary>Pictures with more pixels would leave much of a shared page empty.</summary>
    const int MostShared = Size * Size / 8;

    /// <summary>Every graphics card of the last fifteen years can do this.</summary>
    const int Longest = 4096;

    const int WhiteSize = 4;

    // Pages that aren't needed any more leave a gap, for the others keep their numbers.
    readonly List<Page?> _shared = [];
    readonly List<Texture2D?> _own = [];

    // What is uploaded passes through here, a strip at a time.
    readonly byte[] _strip = new byte[1 << 18];

    public Texture2D this[int page] =>
        page == Any ? (_shared.Find(static it => it is not null) ?? AddPage()).Texture
        : page >= FirstOwn ? _own[page - FirstOwn]!
        : _shared[page]!.Texture;

    /// <summary>The memory that all pages take on the graphics card.</summary>
    public long Bytes => _shared.Sum(static it => it is null ? 0 : BytesOf(it.Texture)) + _own.Sum(static it => it is null ? 0 : BytesOf(it));

    public Region Add(SKBitmap picture)
    {
        var width = picture.Width + 2 * Border;
        var height = picture.Height + 2 * Border;
        if (Math.Max(width, height) > Longest)
            throw new ArgumentException($"{picture.Width} × {picture.Height} pixels are too many for a texture page.", nameof(picture));

        if (width * height > MostShared || Math.Max(width, height) > Size)
        {
            var texture = new Texture2D(device, width, height);
            Upload(texture, picture, 0, 0);
            return AddOwn(texture);
        }
        var page = FindPage(width, height, out var left, out var top);
        Upload(page.Texture, picture, left, top);
        page.Count++;
        return new Region(
            _shared.IndexOf(page),
            (left + Border) / (float)Size,
            (top + Border) / (float)Size,
            (left + width - Border) / (float)Size,
            (top + height - Border) / (float)Size);
    }

    public void Remove(Region region)
    {
        if (!region.IsDrawable) return;
        if (region.Page >= FirstOwn)
        {
            _own[region.Page - FirstOwn]!.Dispose();
            _own[region.Page - FirstOwn] = null;
            return;
        }
        var page = _shared[region.Page]!;
        page.Shelves.Remove((int)MathF.Round(region.Left * Size) - Border, (int)MathF.Round(region.Top * Size) - Border);
        if (--page.Count > 0) return;
        page.Texture.Dispose();
        _shared[region.Page] = null;
    }

    /// <summary>Makes a page that can be painted on, of this size and the border.</summary>
    public Region AddPainted(int width, int height) => AddOwn(new RenderTarget2D(
        device, width + 2 * Border, height + 2 * Border, mipMap: false, SurfaceFormat.Color, DepthFormat.Depth24Stencil8));

    public RenderTarget2D Painted(int page) => (RenderTarget2D)this[page];

    public void Dispose()
    {
        foreach (var page in _shared) page?.Texture.Dispose();
        foreach (var texture in _own) texture?.Dispose();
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

    Page FindPage(int width, int height, out int left, out int top)
    {
        foreach (var page in _shared)
            if (page?.Shelves.Add(width, height) is { } room)
            {
                (left, top) = room;
                return page;
            }
        var added = AddPage();
        (left, top) = added.Shelves.Add(width, height)!.Value;
        return added;
    }

    Page AddPage()
    {
        var page = new Page(new Texture2D(device, Size, Size), new Shelves(Size));
        page.Shelves.Add(WhiteSize, WhiteSize);
        var white = new byte[WhiteSize * WhiteSize * 4];
        Array.Fill(white, byte.MaxValue);
        page.Texture.SetData(0, new Rectangle(0, 0, WhiteSize, WhiteSize), white, 0, white.Length);
        var free = _shared.IndexOf(null);
        if (free < 0) _shared.Add(page);
        else _shared[free] = page;
        return page;
    }

    /// <summary>Writes a picture and its border, which others may have used before.</summary>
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

    sealed record Page(Texture2D Texture, Shelves Shelves)
    {
        /// <summary>How many pictures are on it.</summary>
        public int Count { get; set; }
    }
}
