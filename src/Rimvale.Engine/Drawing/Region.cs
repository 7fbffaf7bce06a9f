namespace Rimvale.Engine;

/// <summary>Pixels on their way to the graphics card: red, green, blue and alpha, premultiplied, row by row from the top.</summary>
public sealed record PixelBuffer(int Width, int Height, byte[] Pixels);

/// <summary>A place on a texture page. The edges are texture coordinates from 0 to 1, y down.</summary>
public readonly record struct Region(int Page, float Left, float Top, float Right, float Bottom)
{
    /// <summary>What isn't on any page yet and isn't drawn.</summary>
    public static Region None => new(-1, 0, 0, 0, 0);

    /// <summary>Plain white, for shapes without a picture. Every page has it, so that they break up no draw call.</summary>
    public static Region White => new(TexturePages.Any, TexturePages.White, TexturePages.White, TexturePages.White, TexturePages.White);

    public bool IsDrawable => Page >= 0;

    /// <summary>
    /// How wide the clear edge is that pictures have around them on their page, as a part of the picture. Painted with it, they
    /// are smooth where they stand askew or between pixels.
    /// </summary>
    internal Vector2 Edge
    {
        get
        {
            var pixel = Page < TexturePages.FirstPainted ? new Vector2(TexturePages.Pixel) : new Vector2(Left, Top);
            return pixel / new Vector2(Right - Left, Bottom - Top);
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
    Region Add(PixelBuffer pixels);

    void Remove(Region region);
}
