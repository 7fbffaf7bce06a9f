using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>Pixels that the game made: red, green, blue and alpha, premultiplied, row by row from the top.</summary>
public sealed record PixelBuffer(int Width, int Height, byte[] Pixels);

/// <summary>A place on a texture page. The edges are texture coordinates from 0 to 1, y down.</summary>
public readonly record struct Region(int Page, float Left, float Top, float Right, float Bottom)
{
    /// <summary>What isn't on any page yet and isn't drawn.</summary>
    public static Region None => new(-1, 0, 0, 0, 0);

    /// <summary>Plain white, for shapes without a picture. Every shared page has it, so that they break up no draw call.</summary>
    public static Region White => new(TexturePages.Any, TexturePages.White, TexturePages.White, TexturePages.White, TexturePages.White);

    public bool IsDrawable => Page >= 0;

    /// <summary>
    /// How far pictures reach into the clear pixel around them on their page, as a part of the picture. Painted with that much,
    /// they are smooth where they stand askew or between pixels. From the middle of the pixel on, what lies beside it would be
    /// mixed in, and that may be the rest of something that left.
    /// </summary>
    internal Vector2 Edge
    {
        get
        {
            var pixel = Page < TexturePages.FirstOwn ? new Vector2(TexturePages.Pixel) : new Vector2(Left, Top);
            return pixel / 2 / new Vector2(Right - Left, Bottom - Top);
        }
    }

    /// <summary>A rectangle around this one's lower left corner, (0, 0), and upper right corner, (1, 1), or parts of it.</summary>
    public Region Part(Vector2 min, Vector2 max) => new(
        Page,
        float.Lerp(Left, Right, min.X),
        float.Lerp(Bottom, Top, max.Y),
        float.Lerp(Left, Right, max.X),
        float.Lerp(Bottom, Top, min.Y));
}

/// <summary>
/// The pages on the graphics card that hold all pictures and letters, packed together so that whatever is drawn after
/// each other can share a draw call. Used on the frame loop only.
/// </summary>
interface ITexturePages
{
    /// <summary>Puts a picture on a page. Its pixels aren't needed any more then.</summary>
    Region Add(SKBitmap picture);

    void Remove(Region region);

    /// <summary>Moves together what lies scattered, if a page gets free by that: little by little, so that no frame takes long. It answers whether something moved.</summary>
    /// <param name="all">Everything that is on the pages.</param>
    bool Gather(IEnumerable<IOnPage> all) => false;

    /// <summary>Has the graphics card forget the pages that are gone. To be called now and then; it answers whether there was much to forget.</summary>
    bool LetGo() => false;
}

/// <summary>What lies on a texture page, and may be moved to another one between two frames.</summary>
interface IOnPage
{
    Region Region { get; set; }
}
