using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>Pixels that the game has generated: red, green, blue and alpha, premultiplied, row by row from the top.</summary>
public sealed record PixelBuffer(int Width, int Height, byte[] Pixels);

/// <summary>A rectangle on a texture page. Its edges are texture coordinates from 0 to 1, and y points down.</summary>
public readonly record struct Region(int Page, float Left, float Top, float Right, float Bottom)
{
    /// <summary>The region of something that isn't on any page yet. It isn't drawn.</summary>
    public static Region None => new(-1, 0, 0, 0, 0);

    /// <summary>
    /// Plain white, for shapes without a picture. Every shared page has it, so that such shapes need no draw call of their own.
    /// </summary>
    public static Region White => new(TexturePages.Any, TexturePages.White, TexturePages.White, TexturePages.White, TexturePages.White);

    public bool IsDrawable => Page >= 0;

    /// <summary>
    /// How much of the transparent pixel around a picture is drawn too, relative to the picture's size. It makes the edges smooth when the
    /// picture is rotated or between pixels. It is half a pixel: with more, neighbouring pixels would show, which may be left over from a
    /// removed picture.
    /// </summary>
    internal Vector2 Edge
    {
        get
        {
            var pixel = Page < TexturePages.FirstOwn ? new Vector2(TexturePages.Pixel) : new Vector2(Left, Top);
            return pixel / 2 / new Vector2(Right - Left, Bottom - Top);
        }
    }

    /// <summary>
    /// Returns a part of this region. (0, 0) is its lower left and (1, 1) its upper right corner; values beyond them extend it.
    /// </summary>
    public Region Part(Vector2 min, Vector2 max) => new(
        Page,
        float.Lerp(Left, Right, min.X),
        float.Lerp(Bottom, Top, max.Y),
        float.Lerp(Left, Right, max.X),
        float.Lerp(Bottom, Top, min.Y));
}

/// <summary>
/// The textures on the graphics card that contain all pictures and glyphs. They are packed together, so that shapes that are drawn one
/// after another can share a draw call. Only the frame loop uses them.
/// </summary>
interface ITexturePages
{
    /// <summary>Copies a picture to a page. Its bitmap isn't needed any more afterwards.</summary>
    Region Add(SKBitmap picture);

    void Remove(Region region);

    /// <summary>
    /// Packs the contents of several pages more densely, if that makes a page superfluous. The work is spread over several calls, so that
    /// no frame takes long. Returns whether anything was moved.
    /// </summary>
    /// <param name="all">Everything that is on the pages.</param>
    bool Gather(IEnumerable<IOnPage> all) => false;

    /// <summary>
    /// Makes the graphics driver release removed pages that it still keeps in memory. Call this regularly. Returns whether there was much
    /// to release.
    /// </summary>
    bool ReleaseDriverMemory() => false;
}

/// <summary>Something on a texture page. It may be moved to another page between two frames.</summary>
interface IOnPage
{
    Region Region { get; set; }
}
