using System.Buffers;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;
using Vector2 = System.Numerics.Vector2;

namespace Rimvale.Engine;

/// <summary>The pages themselves: square textures that grow in number as pictures need them.</summary>
sealed class TexturePages(GraphicsDevice device) : ITexturePages, IDisposable
{
    /// <summary>The page of what is on every page.</summary>
    public const int Any = int.MaxValue;

    /// <summary>Where a page is white, along both axes.</summary>
    public const float White = WhiteSize / 2f / Size;

    /// <summary>What a camera paints is a page of its own. Their numbers begin here.</summary>
    public const int FirstPainted = 1 << 16;

    /// <summary>Every graphics card of the last fifteen years can do this.</summary>
    const int Size = 4096;

    /// <summary>How large a pixel is on a page.</summary>
    public const float Pixel = 1f / Size;

    /// <summary>The clear pixels around each picture.</summary>
    public const int Border = 1;

    /// <summary>What fits on a page beside the white.</summary>
    const int Longest = Size - 16;

    const int WhiteSize = 4;

    readonly List<Page> _pages = [];
    readonly List<RenderTarget2D?> _painted = [];

    public Texture2D this[int page] =>
        page == Any ? (_pages.Count > 0 ? _pages[0] : AddPage()).Texture
        : page >= FirstPainted ? Painted(page)
        : _pages[page].Texture;

    public Region Add(PixelBuffer pixels)
    {
        var width = pixels.Width + 2 * Border;
        var height = pixels.Height + 2 * Border;
        if (Math.Max(width, height) > Longest)
            throw new ArgumentException($"{pixels.Width} × {pixels.Height} pixels are too many for a texture page.", nameof(pixels));

        var number = 0;
        (int Left, int Top)? room;
        while ((room = (number < _pages.Count ? _pages[number] : AddPage()).Shelves.Add(width, height)) is null) number++;
        var (left, top) = room.Value;
        Upload(_pages[number].Texture, pixels, new Rectangle(left, top, width, height));
        return new Region(
            number,
            (left + Border) / (float)Size,
            (top + Border) / (float)Size,
            (left + width - Border) / (float)Size,
            (top + height - Border) / (float)Size);
    }

    public void Remove(Region region)
    {
        if (region.IsDrawable)
            _pages[region.Page].Shelves.Remove((int)MathF.Round(region.Left * Size) - Border, (int)MathF.Round(region.Top * Size) - Border);
    }

    /// <summary>Makes a page that can be painted on, of this size and the border.</summary>
    public Region AddPainted(int width, int height)
    {
        var whole = new Vector2(width + 2 * Border, height + 2 * Border);
        var target = new RenderTarget2D(
            device, (int)whole.X, (int)whole.Y, mipMap: false, SurfaceFormat.Color, DepthFormat.Depth24Stencil8);
        var free = _painted.IndexOf(null);
        if (free < 0)
        {
            free = _painted.Count;
            _painted.Add(null);
        }
        _painted[free] = target;
        return new Region(FirstPainted + free, Border / whole.X, Border / whole.Y, 1 - Border / whole.X, 1 - Border / whole.Y);
    }

    public RenderTarget2D Painted(int page) => _painted[page - FirstPainted]!;

    public void RemovePainted(int page)
    {
        Painted(page).Dispose();
        _painted[page - FirstPainted] = null;
    }

    public void Dispose()
    {
        foreach (var page in _pages) page.Texture.Dispose();
        foreach (var target in _painted) target?.Dispose();
    }

    static void Upload(Texture2D texture, PixelBuffer pixels, Rectangle room)
    {
        var row = room.Width * 4;
        var bytes = row * room.Height;
        var bordered = ArrayPool<byte>.Shared.Rent(bytes);
        Array.Clear(bordered, 0, bytes);
        for (var y = 0; y < pixels.Height; y++)
            pixels.Pixels.AsSpan(y * pixels.Width * 4, pixels.Width * 4).CopyTo(bordered.AsSpan((y + Border) * row + Border * 4));
        texture.SetData(0, room, bordered, 0, bytes);
        ArrayPool<byte>.Shared.Return(bordered);
    }

    Page AddPage()
    {
        var page = new Page(new Texture2D(device, Size, Size), new Shelves(Size));
        page.Shelves.Add(WhiteSize, WhiteSize);
        var white = new byte[WhiteSize * WhiteSize * 4];
        Array.Fill(white, byte.MaxValue);
        page.Texture.SetData(0, new Rectangle(0, 0, WhiteSize, WhiteSize), white, 0, white.Length);
        _pages.Add(page);
        return page;
    }

    sealed record Page(Texture2D Texture, Shelves Shelves);
}
